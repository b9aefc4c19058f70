import type { cms47 } from './cms47';

export type GeneralSettings = ReturnType<typeof cms47>;

/** What authors choose from when they set up commands, and the looks of a tap. */
export class GeneralConfig {
  private static _instance?: GeneralConfig;
  private _make?: () => GeneralSettings;
  private _data?: GeneralSettings;

  static get instance(): GeneralConfig {
    GeneralConfig._instance ??= new GeneralConfig();
    return GeneralConfig._instance;
  }

  /** The settings are made when they're first asked for: few works need them, and it takes a phone a while. */
  initData(make: () => GeneralSettings): void {
    this._make = make;
    this._data = undefined;
  }

  /** The looks of a tap; a work names one by its `type`. Absent before the start. */
  getEffectConfig(): GeneralSettings['click_effect'] | undefined {
    this._data ??= this._make?.();
    return this._data?.click_effect;
  }
}
