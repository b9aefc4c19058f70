import type { Confirm } from '../engine/corePack/CoreObserver';
import type { BaseCore } from '../engine/corePack/core/BaseCore';
import { DataStore } from '../engine/corePack/data/DataStore';
import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { EndTimeUtil } from '../engine/corePack/ending/Mgr/EndTimeUtil';
import { ChapterInfoList } from '../engine/corePack/file/ChapterInfoList';
import { askAfterFailure } from '../engine/corePack/file/loadFailure';
import type { StoredRecord } from '../engine/corePack/SaveLoad/SaveRecord';
import { StoryChange } from '../engine/corePack/StoryChange';
import { GloablData } from '../engine/decodeChapterData/GloablData';
import { PublicWatch } from '../engine/root/PublicWatch';
import { NqCommon } from '../engine/sal/NqCommon';
import { SALInterface } from '../engine/sal/SALInterface';
import { SYSInterface } from '../engine/sal/SYSInterface';
import { wallTime } from '../engine/sal/wallTime';
import { upper } from '../engine/upper';
import { ChoseData } from './ChoseData';
import { type BranchPoint, PlotTree } from './PlotTree';
import { NONE, type RecordMessage } from './plotNode';
import { VideoRecordMode, VideoRecordStatusEnum } from './recordStates';
import { VideoPlotTreeToNode } from './VideoPlotTreeToNode';
import { FrameType, NOTHING, VideoSocket } from './VideoSocket';

/** What can't be had is asked for again after so many milliseconds; then its branch is left out. */
const RETRY = 5000;
const MOST_TRIES = 5;
/** So many films that are missing are named in a message. */
const MOST_NAMES = 8;

/**
 * Plays a work through every branch by itself while a recorder films it, one film for each segment of the plot. The
 * editor starts and pauses it.
 */
export class VideoMgr {
  private static _instance?: VideoMgr;

  status: VideoRecordStatusEnum = VideoRecordStatusEnum.RECORDEND;
  mode: VideoRecordMode = VideoRecordMode.RECORDALL;
  /** A recording has been started. Before, the story waits at its first node. */
  isActive = false;
  /** The branches end here: the story isn't to go on, not even out of a child chapter. */
  isWayOver = false;
  /** When the recording began, as the recorder wants it. */
  activeTime = '';
  /** What is filmed: x, y, width and height, as the editor gave them. */
  vieport: unknown[] = [];
  readonly choseData = new ChoseData();
  private readonly _plotTree = new PlotTree();
  private _ws?: VideoSocket;
  private _isInit = false;
  /** The editor's last word was to record. */
  private _isWanted = false;
  private _isGoingBack = false;
  private _tries = 0;

  static get instance(): VideoMgr {
    VideoMgr._instance ??= new VideoMgr();
    return VideoMgr._instance;
  }

  /** Looks for the recorder. The editor is heard once it's there. */
  init(): void {
    this._ws = new VideoSocket();
    this._ws.setOpenCallback(() => this.rigistEvent());
    this._ws.open();
  }

  rigistEvent(): void {
    const { observe } = PublicWatch.instance;
    observe.watch(PublicWatch.START_RECORD, (message?: RecordMessage) => this._start(message ?? {}));
    observe.watch(PublicWatch.PAUSE_RECORD, () => {
      this._letGo();
      this.recordStop();
    });
    observe.watch(PublicWatch.END_RECORD, () => {
      this._letGo();
      this.recordEnd();
    });
  }

  // What the story asks

  /** Which branch it takes; -1: its way ends here. */
  getSeleceIndex(point: BranchPoint): number {
    if (this._plotTree.isNewFork(point)) this.choseData.keep(upper.coreMgrFun.getCurrentCore()!);
    const index = this._plotTree.getDiffSelectIndex(point);
    this.isWayOver = index === NONE;
    return index;
  }

  getStartSid(): string {
    return this._plotTree.getCurNodeStartSid();
  }

  getEndSid(): string {
    return this._plotTree.getCurNodeEndSid();
  }

  getCurNodeSid(): string | number | undefined {
    return this._plotTree.getCurNodeSid();
  }

  hasNextNode(): number {
    return this._plotTree.hasNextNode();
  }

  // Films

  /** Goes on once the film of the present segment runs. */
  recordStart(done: () => void): void {
    if (this.status === VideoRecordStatusEnum.RECORDING) {
      done();
      return;
    }
    this.status = VideoRecordStatusEnum.RECORDING;
    this._tries = 0;
    this._plotTree.film();
    const name = this._plotTree.currentVideoName;
    console.log(`开始录制 ${name}`);
    this._ws?.send(FrameType.START, name, done);
  }

  /** Goes on once the film is over; at the end of a way, with the next one. */
  recordEnd(done?: () => void, isFinish = false): void {
    if (this.status === VideoRecordStatusEnum.RECORDEND) {
      done?.();
      return;
    }
    this.status = VideoRecordStatusEnum.RECORDEND;
    const name = this._plotTree.currentVideoName;
    console.log(`结束录制 ${name}`);
    this._ws?.send(FrameType.END, name, () => {
      const isLast = this.hasNextNode() === 0;
      if (isLast && this.mode === VideoRecordMode.RECORD_ONE_NODE) this.alertEnd();
      else if (isLast && !isFinish) this.restoreData();
      else done?.();
    });
  }

  /** Holds the film, if one is open. */
  recordStop(): void {
    if (this.status === VideoRecordStatusEnum.RECORDING) this.status = VideoRecordStatusEnum.RECORDSTOP;
    this._ws?.send(FrameType.PAUSE, NOTHING);
  }

  alertEnd(): void {
    const nothing = () => {};
    const { observe } = PublicWatch.instance;
    const text = `视频录制完成${this._missing}`;
    observe.notice(PublicWatch.SHOW_ALERT, '消息提示', text, '确认', nothing, nothing);
  }

  // Back to where a branch is left

  /** An ending has been filmed. */
  restoreData(): void {
    const record = this.choseData.getRestoreData(this._plotTree.getNeedDelectDiff());
    if (record && !this._plotTree.finish) {
      this.restore(record);
      return;
    }
    console.log('全部录制完毕 结束录制');
    this._ws?.close();
    this.alertEnd();
  }

  /** Goes on from a moment of the story, as loading a save there would. */
  restore(record: StoredRecord, done?: () => void): void {
    const stage = upper.coreMgrFun;
    this.isWayOver = false;
    this._isGoingBack = true;
    NqCommon.isQuickSkip = false;
    stage.restoreClearView();
    SYSInterface.sys_reset();
    upper.saveLoad.restoreToData(record, stage.getGameView()).then(
      core => {
        this._isGoingBack = false;
        stage.setCurrentCore(core);
        if (this.isWayOver) core.chapterFinish();
        else if (done) done();
        else this.takeUp(core);
      },
      ([reason]) => askAfterFailure('章节加载失败,', reason, () => this.restore(record, done)),
    );
  }

  /** What is on show already waits for a reader, who won't come. */
  takeUp({ cmdMgr }: BaseCore): void {
    if (!NqCommon.recordMode) return;
    const { viewMgr } = cmdMgr;
    if (viewMgr.followRecorder) viewMgr.followRecorder();
    else viewMgr.diffButtonMgr?.followRecorder();
  }

  /** Nobody answers in a recording: what can't be had is asked for again. A branch that stays closed is left out. */
  answer(question: Confirm, again: () => void): void {
    SALInterface.SAL_setTimeout(() => {
      if (question.show === false) return;
      if (!NqCommon.recordMode) {
        this.answer(question, again);
        return;
      }
      question.show = false;
      if (this._isGoingBack || ++this._tries < MOST_TRIES) {
        again();
        return;
      }
      this._tries = 0;
      console.error(`${this._plotTree.currentVideoName} can't be recorded: a chapter is missing`);
      StoryChange.giveUp();
      this.recordEnd(() => this.restoreData(), true);
    }, RETRY);
  }

  /** Tells the author what a recording of the whole work lacks. */
  private get _missing(): string {
    const names = this.mode === VideoRecordMode.RECORDALL ? this._plotTree.missing : [];
    if (names.length === 0) return '';
    console.error(`not recorded: ${names.join(', ')}`);
    const others = names.length > MOST_NAMES ? '等' : '';
    return `，但有${names.length}段未能录制：${names.slice(0, MOST_NAMES).join('、')}${others}`;
  }

  // The editor's word

  private _start(message: RecordMessage): void {
    this._isWanted = true;
    this._tellViewport(message, () => {
      if (this._isInit) {
        console.log('点击开始录制');
        const play = () => this._play();
        if (this.status === VideoRecordStatusEnum.RECORDSTOP) this.recordStart(play);
        else play();
      } else {
        this._initPlotTree(message, () => {
          if (!this._isInit) console.log('开始自动播放');
          this._isInit = true;
          this._play();
        });
      }
    });
  }

  private _tellViewport({ target = {} }: RecordMessage, done: () => void): void {
    if (!this._isInit) this.activeTime = EndTimeUtil.format(wallTime(), 'yyyyMMddhhmmss');
    const { recordX, recordY, recordW, recordH } = target;
    const viewport = [recordX, recordY, recordW, recordH];
    if (viewport.every((value, at) => String(value) === String(this.vieport[at]))) {
      done();
      return;
    }
    this.vieport = viewport;
    const data = `${viewport.join()},${ProjectMgr.projectName}${this.activeTime}`;
    this._ws?.send(FrameType.VIEWPORT, data, done);
  }

  private _initPlotTree(message: RecordMessage, ready: () => void): void {
    const { no = 0, startOn = 0 } = message.target ?? {};
    if (Number(no) > 0) this.mode = VideoRecordMode.RECORD_ONE_NODE;
    else if (Number(startOn) > 0) this.mode = VideoRecordMode.RECORD_BEFORE_NODE;
    const plot = new VideoPlotTreeToNode(message, this.mode, Number(no) > 0 ? no : startOn);
    const isWhole = this.mode === VideoRecordMode.RECORDALL;
    const route = isWhole ? [] : plot.getRestoreData(ChapterInfoList.instance.getAllChildChapter());
    if (route.length === 0) {
      this._plotTree.init(plot.nodes, 1);
      ready();
      return;
    }
    const chapters = new Set(route.map(({ chapter_id }) => String(chapter_id)));
    GloablData.instance.addChapterDetial([...chapters], () => {
      // The story hasn't begun: the values are those of its start.
      const record = { ...plot.getWay(route), dataStore: DataStore.instance.save() };
      this._plotTree.restore(plot.nodes, route.at(-1)!.no);
      this.choseData.startFrom(record);
      this.restore(record, ready);
    });
  }

  private _play(): void {
    if (!this._isWanted) return;
    this.isActive = true;
    NqCommon.recordMode = true;
    NqCommon.bAutoPlayStory = true;
    const core = upper.coreMgrFun.getCurrentCore();
    if (core && !StoryChange.current) this.takeUp(core);
  }

  private _letGo(): void {
    this._isWanted = false;
    NqCommon.recordMode = false;
    NqCommon.bAutoPlayStory = false;
  }
}
