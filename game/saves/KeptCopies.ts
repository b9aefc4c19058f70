import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { keepText, readKept, storedText } from '../runtime/keepText';
import { once } from '../runtime/once';
import { TroubleNotice } from '../runtime/TroubleNotice';
import type { DGameVariables } from './DGameVariables';
import { commonOf, isSame, joined, keptText, keptValuesOf, sharedOf, valuesOf } from './valueText';

/** Changes that follow each other faster than this are kept as one, milliseconds. */
const SAVE_DELAY = 160;
const CLOUD_KIND = 'normal';
/** For so long the cloud is taken to have what it had: the reader's other devices write there, too. Milliseconds. */
const CLOUD_STAYS = 10 * 60_000;

export const keptUnder = (savekey: string) => `${savekey}varsEx`;

const data = () => GloableData.getInstance();
const keyNow = () => keptUnder(data().savekey);
const hasCloud = () => data().reader.isKnown && !rt.localProjectPath;

/**
 * The copies of the values that outlive a playthrough: one on the device, and one in the cloud for readers who are
 * known. Each may have what the other lacks, since either can be out of reach: they're joined, and nothing gets lost.
 */
export class KeptCopies {
  /** What is awaited before changes can go to the cloud as they are. */
  private _awaits: 'device' | 'cloud' | undefined;
  private _saving: number | null = null;
  /** The copy with which the present values began. */
  private _last = keptValuesOf('');
  /** What the device had when it was last looked at. */
  private _onDevice = '';
  /** When the copies were last together. */
  private _joinedAt = Number.POSITIVE_INFINITY;
  /** Counts the readers who have come: what arrives for an earlier one, or an earlier time of the same, is too late. */
  private _visits = 0;
  private readonly _notice = new TroubleNotice('记录保存失败，下次可能会丢失。');

  constructor(private readonly _values: Pick<DGameVariables, 'all' | 'take'>) {}

  // Changes

  save(): void {
    host.SAL_clearTimeout(this._saving);
    this._saving = host.SAL_setTimeout(() => this.flush(), SAVE_DELAY);
  }

  flush(): void {
    if (this._saving === null) return;
    if (this._awaits === 'device') {
      this.save();
      return;
    }
    host.SAL_clearTimeout(this._saving);
    this._saving = null;
    this._joinDevice();
    const { isLogin, platform } = data().userData;
    const values = this._values.all;
    const now = host.SAL_wallTime();
    const seconds = Math.ceil(now / 1000);
    const shared = hasCloud() || this._last.shared ? sharedOf(this._last) : undefined;
    this._keep(keptText(values, seconds, platform, shared));
    // An answer that is on its way brings both copies together.
    if (!isLogin || !hasCloud() || this._awaits) return;
    if (now < this._joinedAt + CLOUD_STAYS) this._send(keptText(values, seconds, platform));
    else this._ask();
  }

  /** The work may be open in another page, which has changes of its own. */
  private _joinDevice(): void {
    const text = storedText(keyNow());
    if (!text || text === this._onDevice) return;
    const [theirs, before] = [text, this._onDevice].map(each => valuesOf(keptValuesOf(each)));
    this._values.take(joined(this._values.all, theirs, before));
  }

  /** A full store stays as it was. Where there is a cloud, that has the values. */
  private _keep(text: string): void {
    this._notice.note(keepText(keyNow(), text) || hasCloud());
    this._onDevice = storedText(keyNow());
  }

  private _send(text: string): void {
    const isInTime = this._untilNextVisit();
    rt.cloudProxy.upSaveExData(CLOUD_KIND, text, ({ status }) => {
      if (Number(status) !== 1 || !isInTime()) return;
      this._agreeOn(text);
      if (isSame(this._values.all, valuesOf(this._last))) this._keep(text);
    });
  }

  /** Another start has values of its own, too. */
  private _untilNextVisit(): () => boolean {
    const { tv } = rt;
    const visit = this._visits;
    const key = keyNow();
    return () => visit === this._visits && key === keyNow() && (!rt.tv || rt.tv === tv);
  }

  /** Both have this now. */
  private _agreeOn(text: string): void {
    const copy = keptValuesOf(text);
    this._last = { ...copy, shared: copy.varsEx || '0|' };
  }

  // Readers

  /** Somebody else reads. */
  forget(): void {
    this._visits++;
    this._awaits = 'device';
  }

  load(done?: () => void, failed?: () => void): void {
    this.forget();
    const isInTime = this._untilNextVisit();
    readKept([keyNow()], text => {
      if (!isInTime()) return;
      this._awaits = undefined;
      this._onDevice = text;
      this._last = keptValuesOf(text);
      this._values.take(joined(this._values.all, valuesOf(this._last)));
      if (hasCloud()) this._ask(done, failed);
      else if (!rt.localProjectPath) done?.();
    });
  }

  private _ask(done?: () => void, failed?: () => void): void {
    const isInTime = this._untilNextVisit();
    this._awaits = 'cloud';
    this._joinedAt = Number.NEGATIVE_INFINITY;
    const answered = once((text?: string) => {
      if (!isInTime()) return;
      this._awaits = undefined;
      if (text === undefined) failed?.();
      else {
        this._join(text);
        done?.();
      }
    });
    rt.cloudProxy.downSaveExData(
      CLOUD_KIND,
      // A cloud without a copy may say so in any way but a text.
      ({ status, data }: { status: number; data?: unknown }) =>
        answered(Number(status) === 1 ? (typeof data === 'string' ? data : '') : undefined),
      () => answered(),
    );
  }

  private _join(text: string): void {
    const cloud = keptValuesOf(text);
    const theirs = valuesOf(cloud);
    const before = this._values.all;
    this._values.take(joined(before, theirs, commonOf(this._last, cloud)));
    this._agreeOn(text);
    this._joinedAt = host.SAL_wallTime();
    if (!isSame(this._values.all, theirs)) {
      // At once, for the player may have been left.
      this.save();
      this.flush();
    } else if (!isSame(before, theirs)) this._keep(text);
  }
}
