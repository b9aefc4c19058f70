import type { ScriptOwner } from '../../../interface/CultivateInterface';
import type { UIBaseView } from '../../../middleWidget/UIBaseView';
import { move } from '../../../tool/movement';
import { BaseEvent } from '../BaseEvent';

/** A number, or a text with variables as "#i{key}"; editors leave empty texts for nothing. */
export type Numeric = number | string | null | undefined;

export interface AnimationArguments {
  alias: string;
  /** Milliseconds. */
  time?: Numeric;
  /** Starts fast and ends softly; otherwise it's as fast all the way. */
  isSoft?: boolean;
}

/** A point of a widget as fractions of its width and height. */
export interface CenterPoint {
  x: Numeric;
  y: Numeric;
}

export type Properties = Record<string, number>;

/** Moves a widget from where it is to where it shall be; the script doesn't wait for it. */
export abstract class AnimationEvent<A extends AnimationArguments> extends BaseEvent<A> {
  override exe(owner: ScriptOwner): void {
    const widget = this.widgetIn(owner, this.attribuate.alias);
    if (widget) this.animate(widget);
    if (this.isOpenLog) this.sendMessage(widget);
    this.exeFinish();
  }

  protected abstract animate(widget: UIBaseView): void;

  protected abstract sendMessage(widget?: UIBaseView): void;

  protected run(widget: UIBaseView, to: Properties, attributes: Properties = to): void {
    const { isSoft } = this.attribuate;
    if (Object.keys(to).length > 0) move(widget, { to, attributes, duration: this.duration, isSoft });
  }

  protected get duration(): number {
    return this.numberOf(this.attribuate.time) ?? 0;
  }

  protected isText(value: unknown): value is string {
    return typeof value === 'string' && value.includes('#i');
  }

  /** Absent for what isn't given and for what is no number. */
  protected numberOf(value: Numeric): number | undefined {
    if (value == null || value === '') return undefined;
    const number = Number(this.isText(value) ? this.dataMgr.replaceI(value) : value);
    return Number.isNaN(number) ? undefined : number;
  }
}
