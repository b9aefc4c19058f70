import { ScriptCode, TELLING_CODES, WAITING_CODES } from '../../../../codec/ScriptCode';
import { HTTPURL } from '../../config/HTTPURL';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { SALInterface } from '../../sal/SALInterface';
import { isOnWorkPage } from '../../sal/workPage';
import { isLogin } from '../../utils/misc';
import { request } from '../../utils/request';
import { isDone } from '../../utils/requestStatus';
import { CoreObserver } from '../CoreObserver';
import type { BaseCore } from '../core/BaseCore';
import type { ShowText } from '../core/cmdEvent/ShowText';
import { DataBase } from './DataBase';
import { deviceMarks } from './deviceMarks';
import { ProjectMgr } from './ProjectMgr';
import { UserMgr } from './UserMgr';

interface ReadMark {
  isRead: boolean;
}

/** The marks of a chapter by node, as they're sent and received. */
type Marks = Record<string, ReadMark | null | undefined>;

/** Marks of ordinary reading that are uploaded together. */
const MARKS_PER_UPLOAD = 10;
/** In milliseconds. */
const UPLOAD_PERIOD = 30000;
const MESSAGE_TIME = 1000;

/**
 * Remembers which nodes were read, with the help of the platform or, in a package, of the device, and runs skip-read:
 * fast-forward through read nodes up to the first one that is new or waits for the reader.
 */
export class SkipReadData {
  private static _instance?: SkipReadData;
  /** The marks of the chapter that is read, in the order of its nodes. */
  readonly sidList = new DataBase<ReadMark>('sidList');
  /** The marks of the chapters visited so far, as texts. */
  readonly allList = new DataBase<string>('allList');
  currentChapterId = '';
  private _core?: BaseCore;
  /** Whose marks they are. */
  private _readerId = UserMgr.userId;
  private _isFirstInit = true;
  /** Nothing is uploaded before the platform, or the device, has told what it knows. */
  private _isDownloaded = false;
  private _lastUpload?: string;
  /** Read since the last upload, one by one. */
  private _newSids: string[] = [];
  private _isOver = false;
  private _timer?: number;

  static get instance(): SkipReadData {
    SkipReadData._instance ??= new SkipReadData();
    return SkipReadData._instance;
  }

  /** The next work has marks of its own under the same ids. */
  dispose(): void {
    this.uploadData();
    this._isOver = true;
    SALInterface.SAL_clearInterval(this._timer);
    if (SkipReadData._instance === this) SkipReadData._instance = undefined;
  }

  /** Takes over the nodes of another chapter, or of the same one in a new core. */
  initData(sids: readonly string[], chapterId: string, core: BaseCore): void {
    if (!this._isFirstInit) this.uploadData();
    if (this._readerId !== UserMgr.userId) this._changeReader();
    this.currentChapterId = chapterId;
    this._core = core;
    this.sidList.init();
    for (const sid of sids) this.sidList.setValue(sid, { isRead: false });
    if (!this._isFirstInit) this.compareData(this._visitedMarks());
    else if (isOnWorkPage() && isLogin()) this.downloadData();
    this._isFirstInit = false;
    if (ProjectMgr.isAlone && !this.allList.getValue(chapterId)) this._askDevice(chapterId);
  }

  readSid(sid: string): void {
    const mark = this.sidList.getValue(sid);
    if (!mark) return;
    if (!mark.isRead && NqCommon.isSkipRead) this.closeSkipRead(true);
    const isNew = !mark.isRead;
    mark.isRead = true;
    // The end of a fast-forward uploads its marks.
    if (!isNew || NqCommon.isQuickSkip || NqCommon.isSkipRead) return;
    this._newSids.push(sid);
    if (this._newSids.length >= MARKS_PER_UPLOAD) this.uploadData();
    else if (ProjectMgr.isAlone) deviceMarks.add({ chapterId: this.currentChapterId, sids: this._newSids });
  }

  /** Asked before a node runs: ends skip-read where the reader is to go on alone. */
  cheakSid(sid?: string | null): void {
    if (!sid) {
      noticeSkipButton(false);
      return;
    }
    const entry = this._core?.getCmd(sid)?.cmd_squecen;
    if (!entry) return;
    const code = entry.cmd_event?.code;
    if (code === ScriptCode.COMMENT) return;
    if (WAITING_CODES.has(code)) {
      noticeSkipButton(false);
      this.closeSkipRead();
      return;
    }
    const main = this._core?.getCmd(sid)?.core?.[0] as Partial<ShowText> | undefined;
    // Not all others leave a mark when they have passed.
    const isTold = TELLING_CODES.has(code) && !main?.isNullShow;
    const mark = this.sidList.getValue(sid);
    if (!mark) return;
    if (!mark.isRead && NqCommon.isSkipRead && isTold) this.closeSkipRead(true);
    if (!NqCommon.isSkipRead) noticeSkipButton(mark.isRead);
  }

  /** Whether the node was read, so that skip-read may start there. */
  checkJump(sid: string): boolean {
    return this.sidList.getValue(sid)?.isRead ?? false;
  }

  /**
   * Ends skip-read and every other fast-forward. Skip-read ends where the reader is to act, or before something new.
   */
  closeSkipRead(isNew = false): void {
    const isSkipping = NqCommon.isSkipRead;
    NqCommon.isSkipRead = false;
    if (isSkipping) tellOfSkip(isNew ? '已快进到还没有读过的地方' : '已快进到最近的一个操作');
    PublicWatch.instance.observe.notice(PublicWatch.SKIP_READ_MEET_OPTION);
  }

  // The platform's copy

  /** Sends the chapter's marks when there are new ones. */
  uploadData(): void {
    this._newSids = [];
    if (!this._isDownloaded) return;
    const marks = this.save();
    if (marks === this.allList.getValue(this.currentChapterId)) return;
    this.allList.setValue(this.currentChapterId, marks);
    if (marks === this._lastUpload) return;
    this._lastUpload = marks;
    const readRate = this.simpSave();
    if (readRate === 'null') return;
    if (ProjectMgr.isAlone) {
      deviceMarks.write(this.currentChapterId, readRate);
      return;
    }
    const form = { ...this._reader, chapterId: this.currentChapterId, readRate };
    request(HTTPURL.UPLOAD_READ_PROGRESS, 'post', 'json', () => this.startIntervalUpload(), form);
  }

  /** Fetches the marks of all chapters. */
  downloadData(): void {
    const readerId = this._readerId;
    request(
      HTTPURL.DOWNLOAD_READ_PROGRESS,
      'post',
      'json',
      (status, answer) => {
        // Taken for an empty record, a failure would cost the reader his marks at the next upload.
        if (isDone(status) && readerId === this._readerId) this._receive(answer?.data);
      },
      this._reader,
    );
  }

  /** Takes over the marks of those nodes that the chapter still has. */
  compareData(marks?: Marks | null): void {
    if (!marks) return;
    for (const sid of this.sidList.getKeys()) {
      const mark = Object.hasOwn(marks, sid) && marks[sid];
      if (mark) this.sidList.setValue(sid, { isRead: Boolean(mark.isRead) });
    }
  }

  startIntervalUpload(): void {
    if (this._isOver) return;
    SALInterface.SAL_clearInterval(this._timer);
    this._timer = SALInterface.SAL_setInterval(() => this.uploadData(), UPLOAD_PERIOD);
  }

  /** All marks of the chapter as a text. */
  save(): string {
    return this._textOf(() => true);
  }

  /** The marks of the nodes that were read. */
  simpSave(): string {
    return this._textOf(({ isRead }) => isRead);
  }

  private get _reader(): { gindex: string; uid: string } {
    return { gindex: ProjectMgr.wIndex, uid: this._readerId };
  }

  /** Whoever has logged in has read other nodes, which the platform has to tell first. */
  private _changeReader(): void {
    this._readerId = UserMgr.userId;
    this.allList.init();
    this._lastUpload = undefined;
    this._isDownloaded = false;
    this._isFirstInit = true;
  }

  private _askDevice(chapterId: string): void {
    this._isDownloaded = false;
    deviceMarks.read(chapterId, marks => {
      if (chapterId === this.currentChapterId) this._receive(marks ? { [chapterId]: marks } : null);
    });
  }

  private _receive(chapters?: Record<string, string> | null): void {
    if (this._isOver) return;
    if (chapters && Object.keys(chapters).length > 0) {
      for (const [chapterId, marks] of Object.entries(chapters)) this.allList.setValue(chapterId, marks);
      this.compareData(this._visitedMarks());
      this._lastUpload = this.allList.getValue(this.currentChapterId) ?? undefined;
    }
    this.startIntervalUpload();
    this._isDownloaded = true;
  }

  /** What is known of the chapter from an earlier visit; a text that can't be read counts as nothing. */
  private _visitedMarks(): Marks | null {
    try {
      return JSON.parse(this.allList.getValue(this.currentChapterId) ?? 'null');
    } catch {
      return null;
    }
  }

  /** Built by hand: a record would sort ids that look like numbers. */
  private _textOf(isKept: (mark: ReadMark) => boolean): string {
    const members: string[] = [];
    this.sidList.getData().forEach((sid, mark) => {
      if (isKept(mark)) members.push(`${JSON.stringify(sid)}:{"isRead":${mark.isRead}}`);
    });
    return members.length > 0 ? `{${members.join()}}` : 'null';
  }
}

/** What became of skip-read. */
export function tellOfSkip(message: string): void {
  CoreObserver.instance.toast(message, MESSAGE_TIME, 'center');
}

/** Offers skip-read, or takes the offer back. */
function noticeSkipButton(isRead: boolean): void {
  PublicWatch.instance.observe.notice(PublicWatch.SHOW_SKIP_BUTTON, isRead);
}
