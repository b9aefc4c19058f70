import { GloableData } from '../runtime/GloableData';
import { rt, type ServerTime } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { PlayReport } from './PlayReport';

/** A reader who hasn't touched the screen for so many seconds isn't playing. */
const ACTIVE_SECONDS = 30;
/** How often the seconds are kept on the device. */
const KEEP_EVERY = 5;
/** Seconds between reports: often at first. */
const REPORTS: readonly (readonly [until: number, every: number])[] = [
  [120, 10],
  [600, 60],
  [Number.POSITIVE_INFINITY, 120],
];

/** Traffic is reported in portions of more than this. */
const PORTION = 10 * 1024 * 1024;

const PLATFORMS: Record<string, number | undefined> = { web: 0, ios: 1, android: 2 };

interface Traffic {
  bytes: number;
  files: number;
}

/** Counts how long and how much somebody plays, and reports it. */
export class CountServer {
  /** Seconds of play since the allowance began anew. */
  cumulativeEffectiveTime = 0;
  private readonly _report: PlayReport;
  private _activeSeconds = ACTIVE_SECONDS;
  private _timer: number | null = null;
  private _isOver = false;
  private readonly _traffic: Traffic = { bytes: 0, files: 0 };
  /** Of voice mods, by their ids. */
  private readonly _modTraffic = new Map<string, Traffic>();

  constructor(private readonly _gindex: string) {
    this._report = new PlayReport(_gindex, () => this._activeSeconds > 0);
  }

  /** The reader touches the screen. */
  upEffectiveClick(): void {
    this._activeSeconds = ACTIVE_SECONDS;
  }

  /** Begins to count, for readers who are known. Whoever comes while it counts is reported of from the next time on. */
  gamePlayTime(): void {
    if (this._timer !== null) return;
    const data = GloableData.getInstance();
    if (!(Number(data.userData.uid) > 0)) {
      if (!data.isMobile()) return;
      this.getUidByToken();
    }
    this._report.fetchKey(() => {
      if (this._isOver || this._timer !== null) return;
      this._report.sendEntry();
      if (this._report.hasOldCounts) this._report.sendPlayed();
      this._count();
    });
  }

  private _count(): void {
    const hourNow = () => new Date(host.SAL_wallTime()).getHours();
    let hour = hourNow();
    let seconds = 0;
    let untilKept = KEEP_EVERY;
    let untilReport = REPORTS[0][1];
    this._timer = host.SAL_setInterval(() => {
      seconds++;
      if (hourNow() !== hour) {
        hour = hourNow();
        this._report.fetchKey();
      }
      this._activeSeconds = Math.max(0, this._activeSeconds - 1);
      if (!this._activeSeconds) return;
      this._report.runTime++;
      this.cumulativeEffectiveTime++;
      if (--untilKept === 0) {
        untilKept = KEEP_EVERY;
        this._report.keep(KEEP_EVERY);
      }
      if (--untilReport > 0) return;
      this._report.sendPlayed();
      untilReport = REPORTS.find(([until]) => seconds < until)![1];
    }, 1000);
  }

  /** The player has been left. */
  dispose(): void {
    this._isOver = true;
    host.SAL_clearInterval(this._timer);
  }

  private get _reader() {
    const { uid, channel_id, platform = '' } = GloableData.getInstance().userData;
    return { channel_id: channel_id || 0, uid: uid || 0, platform: PLATFORMS[platform.toLowerCase()] };
  }

  private _log(fields: Record<string, unknown>): void {
    const failed = () => host.SAL_log('流量统计失败');
    rt.serverAjax.sendGetAjaxJSON(rt.webConfig.OWEB_LOG, undefined, failed, fields);
  }

  /** Reports that the player runs. */
  gameDuration(): void {
    const { userData, gameInfo } = GloableData.getInstance();
    this._log({
      status: 0,
      op: 5001,
      token: userData.token,
      gindex: this._gindex,
      guid: rt.guid,
      name: encodeURI(gameInfo.gName ?? ''),
      group_id: 0,
      definition: rt.quality === '31' ? 1 : 2,
      engine: 2,
      ...this._reader,
    });
  }

  /** Counts what is fetched; voice mods have counts of their own. */
  submitAllFlow(bytes: number | string, files: number | string, groupId?: string, wmodId?: string): void {
    if (wmodId) {
      const traffic = this._modTraffic.get(wmodId) ?? { bytes: 0, files: 0 };
      this._modTraffic.set(wmodId, traffic);
      if (this._add(traffic, bytes, files, groupId, wmodId)) return;
    }
    this._add(this._traffic, bytes, files);
  }

  /** True when a portion was complete, and has been reported. */
  private _add(
    traffic: Traffic,
    bytes: number | string,
    files: number | string,
    groupId = '0',
    wmodId = '0',
  ): boolean {
    traffic.bytes += int(bytes) || 0;
    traffic.files += int(files) || 0;
    if (traffic.bytes <= PORTION) return false;
    const { bytes: fb, files: fc } = traffic;
    const group = { group_id: groupId, wmod_id: wmodId };
    this._log({ op: 201, guid: rt.guid, fb, fc, token: '', ref: '', ...group, ...this._reader });
    Object.assign(traffic, { bytes: 0, files: 0 });
    return true;
  }

  getServerTime(success: (time: ServerTime) => void, failed: (code: -1) => void): void {
    rt.serverAjax.getServerTime((status, answer) => {
      if (status === 200 && Number(answer?.status) === 1 && answer?.data) success(answer.data);
      else {
        host.SAL_log('get server time failed!');
        failed(-1);
      }
    });
  }

  /** Finds out who reads, where the app only knows that somebody does. */
  getUidByToken(success?: () => void, failed?: () => void): void {
    const { token } = GloableData.getInstance().userData;
    if (!token) {
      host.SAL_log("can't get token");
      failed?.();
      return;
    }
    rt.serverAjax.getUidByToken((status, answer) => {
      const last = answer?.data?.at(-1);
      if (status === 200 && Number(answer?.status) === 1 && last) {
        rt.account.takeTokenOwner(token, int(last.uid));
        success?.();
      } else {
        host.SAL_log('get uid failed!');
        failed?.();
      }
    });
  }
}
