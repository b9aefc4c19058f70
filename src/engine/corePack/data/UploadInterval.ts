import { CoreType } from '../../config/CoreType';
import { HTTPURL } from '../../config/HTTPURL';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { wallTime } from '../../sal/wallTime';
import { isOnWorkPage } from '../../sal/workPage';
import { upper } from '../../upper';
import { isLogin } from '../../utils/misc';
import { request } from '../../utils/request';
import { ProjectMgr } from './ProjectMgr';
import { UploadExData } from './UploadExData';
import { UserMgr } from './UserMgr';

/** Every timer ticks once a second, the poll for reports more rarely; in milliseconds. */
const TICK = 1000;
const REPORT_PERIOD = 10000;
/** The first interval save comes soon after the start; in milliseconds. */
const FIRST_SAVE = 3000;
/** Ticks that an activity counts as reading. */
const HOURGLASS = 8;
/** Ticks that an activity counts for the interval save, and counted ticks from one save to the next. */
const SAVE_ALLOWANCE = 30;
const SAVE_PERIOD = 180;

/**
 * Measures reading: time counts for some seconds after each line that the reader finishes, and is reported while it
 * runs. Fast-forward is reported apart, and a hidden app doesn't read. Active time also drives the interval save.
 * Its timers start with its first use.
 */
export class UploadInterval {
  private static _instance?: UploadInterval;
  /** Ticks until the reader counts as idle. */
  hourGlass = HOURGLASS;
  /** What was read since the last report, in milliseconds. */
  allReadTime = 0;
  /** When the stretch began that is measured now. */
  readStart?: number;
  /** The app is hidden. */
  needPause = false;
  private _wait = SAVE_ALLOWANCE;
  private _activeTicks = 0;
  private _isQuick = false;
  private _quickStartTime = 0;
  private _hourGlassTimer?: number;
  private _reportTimer?: number;
  private readonly _saveTimer: number;

  constructor() {
    PublicWatch.instance.watchVisibleChangeListener(this._changeVisible);
    NqCommon.observer.watch('quickSkipStatus', this._changeQuick);
    this._saveTimer = SALInterface.SAL_setInterval(() => this._countForSave(), TICK);
  }

  static get instance(): UploadInterval {
    UploadInterval._instance ??= new UploadInterval();
    return UploadInterval._instance;
  }

  /** The story is on the screen: on the work's own page counting begins at once. */
  startHourGlass(isFirst = true): void {
    if (!isOnWorkPage()) return;
    this.uploadProjectInfo(isFirst);
    this.recordInit();
    this.startAffective();
    this.startUpload();
    SALInterface.SAL_setTimeout(() => upper.coreMgrFun.intervalSave(), FIRST_SAVE);
  }

  /** The reader has done something. */
  refreshHourGlass(): void {
    this.hourGlass = HOURGLASS;
    this.startAffective();
    this.startUpload();
    this._wait = SAVE_ALLOWANCE;
  }

  recordInit(): void {
    this.readStart = wallTime();
  }

  /** Reports what was read since the last report. */
  uploadProjectInfo(isFirst = false): void {
    if (!isOnWorkPage() && !ProjectMgr.isAlone) return;
    if (this._isActive) this._measure();
    // The first report only says that somebody has opened the work: no chapter may stand yet.
    const isOpening = isFirst && !upper.coreMgrFun.getCurrentCore();
    if (this._isQuick || !(isReading() || isOpening)) return;
    if (!isLogin() && !ProjectMgr.isAlone) return;
    send(isFirst ? 1 : this.allReadTime);
    if (!isFirst) this.allReadTime = 0;
  }

  startAffective(): void {
    if (this._isActive) return;
    this.recordInit();
    this.hourGlass = HOURGLASS - 1;
    this._hourGlassTimer = SALInterface.SAL_setInterval(() => this._tick(), TICK);
  }

  closeAffective(): void {
    SALInterface.SAL_clearInterval(this._hourGlassTimer);
    this._hourGlassTimer = undefined;
  }

  startUpload(): void {
    this._reportTimer ??= SALInterface.SAL_setInterval(() => this._report(), REPORT_PERIOD);
  }

  clearUpload(): void {
    SALInterface.SAL_clearInterval(this._reportTimer);
    this._reportTimer = undefined;
  }

  /** Ends all timers; the next use starts anew. */
  destroy(): void {
    this._pause();
    SALInterface.SAL_clearInterval(this._saveTimer);
    PublicWatch.instance.removeVisibleChangeListener(this._changeVisible);
    NqCommon.observer.removeWatch('quickSkipStatus', this._changeQuick);
    if (UploadInterval._instance === this) UploadInterval._instance = undefined;
  }

  private _tick(): void {
    if (this.hourGlass > 0) {
      this.hourGlass--;
      return;
    }
    this._measure();
    this.closeAffective();
  }

  /** Whether the hourglass runs. */
  private get _isActive(): boolean {
    return this._hourGlassTimer !== undefined;
  }

  /** Ends a stretch and begins the next one; fast-forward and articles don't count. */
  private _measure(): void {
    const begun = this.readStart;
    this.recordInit();
    if (begun !== undefined && !this._isQuick && isReading()) this.allReadTime += this.readStart! - begun;
  }

  /** Reports once more after the reader has become idle, and then stops. */
  private _report(): void {
    if (this.hourGlass > 0 || this.allReadTime > 0) this.uploadProjectInfo();
    if (this.hourGlass <= 0) this.clearUpload();
  }

  private _pause(): void {
    this.closeAffective();
    this.clearUpload();
  }

  private _countForSave(): void {
    this._wait--;
    if (this.needPause || this._wait <= 0) return;
    if (++this._activeTicks < SAVE_PERIOD) return;
    this._activeTicks = 0;
    upper.coreMgrFun.intervalSave();
  }

  private readonly _changeVisible = (hidden: boolean): void => {
    if (hidden) {
      this.uploadProjectInfo();
      this._pause();
    } else this.refreshHourGlass();
    this.needPause = hidden;
  };

  /** Comes at each assignment of the flag, also when it stays the same. */
  private readonly _changeQuick = (on: boolean): void => {
    if (on === this._isQuick || (on && !isReading())) return;
    if (on) this._startQuick();
    else this._endQuick();
    this._isQuick = on;
    this._pause();
  };

  private _startQuick(): void {
    SALInterface.SAL_log('快进开始～');
    this._quickStartTime = wallTime();
    this.uploadProjectInfo();
  }

  private _endQuick(): void {
    SALInterface.SAL_log('快进结束！');
    // It may have run into an article, where nothing is reported.
    if (isReading()) UploadExData.instance.uploadQuickInfo(wallTime() - this._quickStartTime);
    this.recordInit();
  }
}

/** Articles are scrolled, so that finished lines don't tell how long somebody reads. */
function isReading(): boolean {
  const core = upper.coreMgrFun.getCurrentCore();
  return Boolean(core) && core!.coreType !== CoreType.ARTICLE_CORE;
}

function send(readTime: number): void {
  const report = UploadExData.instance;
  report.plusReadTime(readTime);
  report.uploadReadInfo();
  request(HTTPURL.ADD_READ_GAME, 'post', 'json', null, {
    readTime,
    token: UserMgr.token,
    gindex: ProjectMgr.wIndex,
    version: ProjectMgr.wVer,
  });
}
