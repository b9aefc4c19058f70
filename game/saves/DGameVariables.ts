import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { keepText } from '../runtime/keepText';
import { type KeptValues, keptText, keptValuesOf, newerOf, placeOf } from './valueText';

/** The story's own values, and those that outlive a playthrough. */
const STORY = 0;
const KEPT = 1;

/** Changes that follow each other faster than this are kept as one, milliseconds. */
const SAVE_DELAY = 160;
const CLOUD_KIND = 'normal';

/** Whole numbers that a story remembers, by number. Those never set are 0. */
export class DGameVariables {
  private readonly _values = new Map<number, number>();
  private _saving: number | null = null;
  /** The device had nothing to begin with: until the cloud has answered, what is here may be little of it all. */
  private _mayLackMost = false;
  /** What the story has set while the cloud's copy was on its way; it may never come. */
  private _changedMeanwhile: Map<number, number> | null = null;

  constructor(readonly varType: 0 | 1 = STORY) {}

  getVar(id: number | string): number {
    return this._values.get(placeOf(id)) || 0;
  }

  setVar(id: number | string, value: number | string): void {
    const place = placeOf(id);
    if (place < 0) return;
    const whole = typeof value === 'number' ? Math.trunc(value) : Number.parseInt(String(value), 10);
    this._values.set(place, whole);
    this._changedMeanwhile?.set(place, whole);
  }

  clearData(): void {
    this._values.clear();
  }

  /** Appends how many values are set, and each one's number and value. */
  saveData(list: (number | string)[]): void {
    const set = [...this._values].filter(([, value]) => value).sort(([a], [b]) => a - b);
    list.push(set.length, ...set.flat());
  }

  loadData([count, ...parts]: readonly string[]): void {
    rt.isLoadExData = true;
    this.clearData();
    const pairs = Math.min(Number.parseInt(count, 10) || 0, parts.length / 2);
    for (let at = 0; at < pairs; at++) this.setVar(parts[at * 2], parts[at * 2 + 1] ?? 0);
  }

  // Values that outlive a playthrough, on the device and in the cloud

  private get _key(): string {
    return `${GloableData.getInstance().savekey}varsEx`;
  }

  saveExData(): void {
    if (this.varType !== KEPT) return;
    host.SAL_clearTimeout(this._saving);
    this._saving = host.SAL_setTimeout(() => this.flushExData(), SAVE_DELAY);
  }

  /** Keeps at once what still waits to be kept: another reader's values may be about to come. */
  flushExData(): void {
    if (this._saving === null) return;
    host.SAL_clearTimeout(this._saving);
    this._saving = null;
    const { userData } = GloableData.getInstance();
    const list: (number | string)[] = [];
    this.saveData(list);
    const isWaiting = this._changedMeanwhile !== null;
    // Without a time it gives way to what the cloud may still have.
    const time = isWaiting && this._mayLackMost ? '' : Math.ceil(host.SAL_wallTime() / 1000);
    const text = keptText(`${list.join('|')}|`, time, userData.platform);
    if (userData.isLogin && !isWaiting) rt.cloudProxy.upSaveExData(CLOUD_KIND, text);
    keepText(this._key, text);
  }

  /** Takes up the device's copy at once, and the cloud's when it comes and is newer; `done` runs then. */
  loadExData(done?: () => void): void {
    rt.isLoadExData = true;
    const key = this._key;
    host.SALlocalStorage.getItem(key, text => {
      if (key !== this._key) return;
      const local = text ?? '';
      this._mayLackMost = !this.getExTimePlat(local).time;
      this.restoreExData(local, '');
      if (!rt.localProjectPath) this._loadFromCloud(local, key, done);
    });
  }

  private _loadFromCloud(local: string, key: string, done?: () => void): void {
    const { tv } = rt;
    const changed = new Map<number, number>();
    this._changedMeanwhile = changed;
    rt.cloudProxy.downSaveExData(CLOUD_KIND, answer => {
      // The answer may be for another reader, or come behind a newer one.
      if (key !== this._key || this._changedMeanwhile !== changed) return;
      // Another start has values of its own by now.
      if (rt.tv && rt.tv !== tv) return;
      this._changedMeanwhile = null;
      if (Number(answer.status) === 1) this.restoreExData(local, answer.data ?? '');
      for (const [id, value] of changed) this.setVar(id, value);
      if (changed.size) {
        // Now the cloud can have them, too: at once, for the player may have been left.
        this.saveExData();
        this.flushExData();
      }
      if (Number(answer.status) !== 1) return;
      done?.();
    });
  }

  /** Replaces all values by the newer of two copies; without any they stay. */
  restoreExData(local: string, cloud: string): void {
    const { varsEx } = newerOf(this.getExTimePlat(local), this.getExTimePlat(cloud));
    if (varsEx) this.loadData(varsEx.split('|'));
  }

  getExTimePlat(text: string): KeptValues {
    return keptValuesOf(text);
  }
}
