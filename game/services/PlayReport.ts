import { MD5 } from '../../codec/md5';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { keepText, storedText } from '../runtime/keepText';
import type { Fields } from './ServerAjax';

/** Seconds that aren't reported yet, by the works' numbers; all works of an app share it. */
const COUNTS = 'gameRuntime';
/** An older form of the same, "number_seconds" joined by "|". */
const OLD_COUNTS = 'runtime';
/** Ends the key under which older players noted that a reader of a work has something to report. */
const OLD_MARKER = 'time';

/** Signs of a text that is no record of counts. */
const BROKEN = /[/|_]|null/;

interface Status {
  status: number;
}

/** The codes of a platform in reports. */
function codesOf(platform: string): { platform: number; online_plat: number } {
  if (platform.includes('android')) return { platform: 5, online_plat: 8 };
  if (platform.includes('ios')) return { platform: 6, online_plat: 7 };
  return { platform: 3, online_plat: platform.includes('web') ? 9 : 10 };
}

/** Tells the platform how long its works are played; what can't be told is kept for the next time. */
export class PlayReport {
  /** Seconds since the last report. */
  runTime = 0;
  /** Signs the reports of one reader; there from the first answer on, and new every hour. */
  private _key = { text: '', uid: 0 };

  constructor(
    private readonly _gindex: string,
    private readonly _isPlaying: () => boolean,
  ) {}

  private get _platform(): string {
    return (GloableData.getInstance().userData.platform ?? '').toLowerCase();
  }

  /** Fetches the key; `done` runs when it's there. */
  fetchKey(done?: () => void): void {
    const { uid } = GloableData.getInstance().userData;
    const fields = { uid, data: new Date(host.SAL_wallTime()).getDate(), check: this._platform };
    rt.serverAjax.sendGetAjaxJSON<Status & { data: string }>(
      rt.webConfig.UP_GAME_GET_KEY,
      ({ status, data }) => {
        if (Number(status) !== 1) return;
        this._key = { text: data, uid };
        if (storedText(`${uid}${this._gindex}${OLD_MARKER}`)) this.sendPlayed();
        done?.();
      },
      () => host.SAL_log('获取秘钥失败'),
      fields,
    );
  }

  private _send(counts: string, answered: (isDone: boolean | undefined) => void): void {
    const { userData } = GloableData.getInstance();
    const data = `{"run":${counts}}`;
    const ts = Math.round(host.SAL_wallTime() / 1000);
    const check = MD5(`${data}${userData.uid}${ts}${this._key.text}`, 32);
    const { channel_id = 0, uid } = userData;
    const fields: Fields = { data, uid, ts, check, ...codesOf(this._platform), channel_id };
    rt.serverAjax.sendPostJSON<Status>(
      rt.webConfig.UP_GAME_RUN_TIME,
      ({ status }) => answered(Number(status) === 1),
      () => answered(undefined),
      fields,
    );
  }

  private _counts(seconds: number): string {
    return JSON.stringify({ [this._gindex]: seconds });
  }

  /** The reader has come. */
  sendEntry(): void {
    this._send(this._counts(1), isDone => {
      const outcome = isDone ? '第一次上报成功' : '第一次上报失败';
      host.SAL_log(`进入游戏，${isDone === undefined ? '第一次上报 接口报错' : outcome}`);
    });
  }

  sendPlayed(): void {
    const { uid } = GloableData.getInstance().userData;
    if (!(Number(uid) > 0) || !this._isPlaying()) return;
    if (this._key.uid !== uid) {
      // Somebody else reads: what he has played goes out with the next report.
      this.fetchKey();
      return;
    }
    const old = storedText(OLD_COUNTS);
    const kept = old ? countsOfOld(old) : storedText(COUNTS);
    const pending = BROKEN.test(kept) ? '' : kept;
    const counts = pending || this._counts(this.runTime);
    if (old) host.SAL_removeStorage(OLD_COUNTS);
    this._send(counts, isDone => {
      if (isDone) host.SAL_removeStorage(COUNTS);
      else keepText(COUNTS, counts);
      if (isDone !== undefined) this.runTime = 0;
    });
  }

  get hasOldCounts(): boolean {
    return storedText(OLD_COUNTS).includes('|');
  }

  /** Keeps the seconds in case that the player is closed; it's done every few seconds, which count from the first time. */
  keep(seconds: number): void {
    const text = storedText(COUNTS);
    const counts = (!BROKEN.test(text) && recordIn(text)) || {};
    if (!counts[this._gindex]) this.runTime = seconds;
    keepText(COUNTS, JSON.stringify({ ...counts, [this._gindex]: this.runTime }));
  }
}

function recordIn(text: string): Record<string, number> | undefined {
  try {
    return text ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}

function countsOfOld(text: string): string {
  const pieces = text.split('|').filter(piece => piece.length > 1);
  return JSON.stringify(Object.fromEntries(pieces.map(piece => piece.split('_', 2))));
}
