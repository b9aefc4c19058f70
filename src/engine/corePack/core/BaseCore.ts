import { ScriptCode, TELLING_CODES } from '../../../../codec/ScriptCode';
import { Dictionary } from '../../../lib/Dictionary';
import { CoreType } from '../../config/CoreType';
import type { ADecodeViewBase } from '../../decodeChapterData/exeCmdCore/ADecodeViewBase';
import { diffTypeOf, PathPlace } from '../../decodeChapterData/PathPlace';
import { PublicWatch } from '../../root/PublicWatch';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import type { KeptStates } from '../../utils/PastStates';
import { releashProp } from '../../utils/releashProp';
import type { BranchCommand, CmdSquecence } from '../createScript/CmdSquecence';
import type { ChapterDetail, ChapterExpression, NodeEntry } from '../createScript/chapterScript';
import { DecodeData, firstIdOf } from '../createScript/DecodeData';
import type { LinkBase } from '../createScript/LinkBase';
import { ScriptMaker } from '../createScript/ScriptMaker';
import { CommonAutoTips } from '../customUI/CommonAutoTips';
import type { BaseDataStore } from '../data/BaseDataStore';
import { ChapterTypeEnum } from '../file/ChapterTypeEnum';
import type { ImageLayer } from '../layer/ImageLayer';
import { NqModel } from '../NqModel';
import type { BaseCmdMgr } from './BaseCmdMgr';
import { chapterFinish } from './childChapter/chapterFinish';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import type { SwitchChapterList } from './cmdEvent/SwitchChapterList';
import type { VarCompare } from './cmdEvent/VarCompare';
import type { WhileEvent } from './cmdEvent/WhileEvent';
import type { CoreCanvas } from './coreRegistry';
import { restoreScene } from './dispatch/systemScenes';
import { armEndingTip, testEndingTip } from './endingTip';
import { followPath } from './rebuild/followPath';
import type { CorePath, HeldJump, PastChoice, SavedLoop } from './rebuild/readerPath';
import { clipStartsAt, startRecordedNode } from './rebuild/recordedStart';
import * as restoring from './rebuild/restoreNode';
import type { ToldBefore } from './rebuild/toldValues';

const AUTO_SAVE = 'autoSave';

/** The prompt to go back to the beginning stays open for this many nodes. */
const NODES_WITH_PROMPT = 4;

const MAIN_CODES: ReadonlySet<number | undefined> = new Set([
  ...TELLING_CODES,
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.WHILE_EVENT,
]);

/**
 * Tells one chapter: steps the current node once per frame and, when it has finished, goes on to the node that
 * follows. The cores of the six modes extend it. Their constructors make a view and set `_cmdMgr`, call
 * `decodeData`, and end with `initBackgroundVo`.
 *
 * Apps reach the present one as `core` of `coreMgr`, with its nodes, commands and view: some of it is public for them
 * alone.
 */
export class BaseCore {
  readonly coreType: number;
  /** Differs from every other core's of this run. */
  readonly coreId: number;
  _chapterId: string;
  data_ver?: number;
  /** 0 start, 1 normal, 2 ending, 3 child. */
  chapterType!: number;
  chapter_expression!: ChapterExpression | null;
  scriptMaker = ScriptMaker.instance;
  _canvas: CoreCanvas;
  _sqList = new Dictionary<CmdSquecence>();
  _linkDic = new Dictionary<LinkBase>();
  _cmdMgr!: BaseCmdMgr;
  /** Absent in the live preview. */
  decodeCoreData?: ADecodeViewBase | null;
  imageLayer: ImageLayer;
  /** A variable store of its own, in the previews of choices made earlier. */
  buttonDataStore?: BaseDataStore | null;
  /** Another moment's values and backlog are there already: what is still to end here has no part in them. */
  isLeft = false;
  /** What the lines on a screen that is built once more showed when they were told. */
  toldBefore?: ToldBefore;
  _current_sq: CmdSquecence | null = null;
  currentSid = '';
  /** The open loops, innermost last. */
  _whileStack: WhileEvent[] = [];
  /** How many of them the story is leaving. They stay open, and in saves, until the next node is known. */
  private _leftLoops = 0;
  /** The tests whose answers show the tip that an ending is near. */
  _varCompareArr: VarCompare[] | null = null;
  /** The next node waits for the answer of its loops. */
  _isWait = false;
  _stop = false;
  /** The last node has ended and no other one has become the current one since. */
  private _isOver = false;
  /** How often the reader has gone back to a choice on the page. */
  private _returns = 0;
  isDispose = false;
  _finish = false;
  /** A save is being put back here: nothing waits for the reader. */
  isRestoring = false;
  /** Whether the chapter ends with its last node. */
  isAutoEndChapterFinish = true;
  isSendAutoSave = true;
  /** A child chapter in the mode of its parent. */
  nIndependent: boolean;
  decodeChapterArr: string[] = [];
  _saveFun: () => void;

  constructor(canvas: CoreCanvas, detail: ChapterDetail, coreType: number, way?: CorePath | null) {
    this.coreType = coreType;
    this.coreId = upper.coreMgr ? upper.coreMgr.nextCoreId++ : 0;
    this._chapterId = detail.chapter_id;
    this.data_ver = detail.data_ver;
    this._canvas = canvas;
    const info = upper.chapterInfoList?.getChapterInfo(detail.chapter_id);
    this.chapterType = info?.chapterType ?? detail.chapter_type;
    this.chapter_expression = info?.expression ?? detail.chapter_expression;
    this._saveFun = () => {
      if (this._isOnStage()) upper.saveLoad.autoSave(this);
    };
    PublicWatch.instance.observe.watch(AUTO_SAVE, this._saveFun);
    this.imageLayer = new upper.imageLayer();
    if (this.isStory) {
      upper.shakeTool.init();
      // The next bubble makes a new factory, which listens to the shakes again.
      upper.emotionFactory.instance.dispose();
    }
    upper.coreMgr?.coreDir.insert(this.coreId, this);
    this.nIndependent = this.checkLikeParentPlot(way ?? upper.gloablData._wayKey);
  }

  /** Follows the reader's path from here on, and lets commands through once what they need is loaded. */
  initBackgroundVo(detail: ChapterDetail, way?: CorePath | null): void {
    this.initAnalysisActuator(detail, way);
    const activate = () => this._cmdMgr?.active();
    // The live preview shows no role cards.
    if (NqCommon.isRealPreview) activate();
    // A failed request must not hold the story back.
    else Promise.resolve(upper.rolesCardView?.initJSON()).then(activate, activate);
  }

  initAnalysisActuator(detail: ChapterDetail, way?: CorePath | null): void {
    if (!NqCommon.isRealPreview) followPath(this, detail, way?.length ? way : upper.gloablData._wayKey);
  }

  /** Whether the path entered this child chapter from a parent of the same mode. */
  checkLikeParentPlot(way?: CorePath | null): boolean {
    const parent = this.chapterType === ChapterTypeEnum.CHILD && PathPlace.of(way, this._chapterId)?.parent;
    if (!parent) return false;
    return upper.chapterInfoList?.getChapterInfo(parent.chapterId)?.expressionId === this.coreType;
  }

  /** Goes on with another chapter in this core. */
  refreshDataByChapterId(chapterId: string): void {
    const info = upper.chapterInfoList?.getChapterInfo(chapterId);
    if (info) {
      this.chapterType = info.chapterType;
      this.chapter_expression = info.expression;
    }
    this._chapterId = chapterId;
    this._finish = false;
  }

  get firstId(): string {
    return firstIdOf(this._chapterId);
  }

  /** Everything has been told, but the chapter only ends when the reader leaves it. */
  get isWhole(): boolean {
    return this._stop && !this.isAutoEndChapterFinish;
  }

  /** The jumps that wait until the reader leaves the page, in modes that have one. */
  get heldJumps(): HeldJump[] | undefined {
    return undefined;
  }

  /** How far the reader has scrolled a page that is read as a whole, as a fraction of the screen's height. */
  get scrolled(): number | undefined {
    return undefined;
  }

  /** The choices that can be made anew, in modes whose page keeps them. */
  get pastChoices(): KeptStates<PastChoice> | undefined {
    return undefined;
  }

  /** False in the small views of earlier moments: what the story itself plays goes on beside them. */
  get isStory(): boolean {
    const stage = upper.coreMgr?.gameView;
    return !stage || this._canvas === stage;
  }

  /** Whether its screen is rebuilt as it once stood, and not told: then everything is there at once. */
  get isRebuilt(): boolean {
    return this.isRestoring || NqCommon.isRealView || !this.isStory;
  }

  /** The same in fast-forward, where the story is told. */
  get isAtOnce(): boolean {
    return NqCommon.isQuickSkip || this.isRebuilt;
  }

  /** Whether the curtain hides the story, so that nothing of it is on show yet. */
  get isHidden(): boolean {
    return this.isStory && Boolean(upper.coreMgr?.stageFall?.isHiding);
  }

  get isAllowClick(): boolean {
    return !upper.shakeTool.isWait;
  }

  get cmdMgr(): BaseCmdMgr {
    return this._cmdMgr;
  }

  get chapterId(): string {
    return this._chapterId;
  }

  get sqList(): Dictionary<CmdSquecence> {
    return this._sqList;
  }

  get linkDic(): Dictionary<LinkBase> {
    return this._linkDic;
  }

  get canvas(): CoreCanvas {
    return this._canvas;
  }

  get current_sq(): CmdSquecence | null {
    return this._current_sq;
  }

  get current_cmd(): BaseEvent | null {
    return this._current_sq?.current_cmd ?? null;
  }

  get current_sid(): string | null {
    return this._current_sq ? this.currentSid : null;
  }

  get current_sq_finish(): boolean {
    return this._current_sq?.finish ?? false;
  }

  /** The editor's preview has brought the chapter onto the stage. */
  onRealViewInit(): void {}

  /** Takes a chapter's nodes in, once. */
  decodeData(detail: ChapterDetail): void {
    if (this.decodeChapterArr.includes(detail.chapter_id)) return;
    this.decodeChapterArr.push(detail.chapter_id);
    DecodeData.decode(detail, this);
  }

  makeSquecenceListEx(
    entries: NodeEntry[],
    siblings: LinkBase[],
    parent?: LinkBase | null,
    _option?: number,
  ): void {
    DecodeData.link(this, entries, siblings, parent);
  }

  // The run

  /** Starts at a node, or at the first one. */
  startRun(sid?: string | null, isRead = false, selectIndex?: number | string | null): void {
    if (NqCommon.isRealView) return;
    upper.preloadAssets.start(sid || this.firstId);
    this.runCmdSq(sid || this.firstId, isRead, sid ? selectIndex : undefined);
  }

  /** The frame step. Nodes that finish at once are followed by the next one in the same frame. */
  update(): void {
    if (this._stop || this.isDispose || !this._isStageRunning()) return;
    this._cmdMgr.update();
    if (NqCommon.isRealView || !this._current_sq || this._isWaitingForRecorder()) return;
    while (!this._isWait && !this.isDispose && !this._isOver) {
      if (!this._current_sq || this._current_sq.finish) {
        if (!this.nextCmd()) continue;
        this._endRun();
        return;
      }
      this.updateCmd();
      PublicWatch.instance.observe.notice('chapter_finish_article');
      if (!this._current_sq?.finish) return;
    }
  }

  updateCmd(): void {
    this._current_sq?.update();
    if (this._varCompareArr) for (const test of this._varCompareArr) test.update();
  }

  /** Starts the node that follows; true when there is none. */
  nextCmd(): boolean {
    const node = this._current_sq;
    if (!node) return true;
    upper.preloadAssets.next(node.s_id);
    const next = node.isCoreDiff ? this._takeBranch(node) : this.getNextSId(node.s_id);
    if (!next) return true;
    if (NqCommon.model === NqModel.RECORD) this.videoModeRunCmdSq(next);
    else this.runCmdSq(next);
    return false;
  }

  /** Starts a node. While loops are open they are asked first, and the node starts after this frame. */
  runCmdSq(sid: string, isRead = false, selectIndex?: number | string | null): void {
    this.afterLoops(sid, next => {
      if (NqCommon.stopSid && NqCommon.stopSid === next) NqCommon.stopSid = '';
      upper.skipReadData.cheakSid(next);
      const node = this.standOn(next);
      if (node) this.startNode(node, isRead, selectIndex);
      else console.warn(`Chapter ${this._chapterId} has no node ${next}`);
    });
  }

  /** Goes on to a node, or to the one to which the open loops lead instead. The core waits for their answer. */
  afterLoops(sid: string, start: (next: string) => void): void {
    this._isWait = true;
    this.passLoops(sid, next => {
      this._isWait = false;
      if (next) start(next);
      else this._endRun();
    });
  }

  /** Makes a node the current one, without starting it. */
  standOn(sid: string): CmdSquecence | null {
    this.currentSid = sid;
    this.setCurrentSq(this.getCmd(sid));
    return this._current_sq;
  }

  /** Runs a node from its beginning. */
  startNode(node: CmdSquecence, isRead = false, selectIndex?: number | string | null): void {
    // In a child chapter entered again, or when the chapter starts over.
    if (node.isUsed) node.renew();
    if (isRead) node.runRead();
    this.checkMebayIntoJumpchapterTips(node);
    node.run(this._cmdMgr, isRead, selectIndex);
    this._countStart();
  }

  /**
   * Asks the open loops whether the story may go on to a node: each one that ends is left, and the node after it
   * is the next to be asked about. Without loops the answer comes at once. `lastSid` is the node that was read last.
   */
  passLoops(sid: string, done: (next: string | null) => void, lastSid = this._current_sq?.s_id ?? ''): void {
    const loop = this._whileStack.at(-1 - this._leftLoops);
    if (!loop) {
      this.closeLeftLoops();
      done(sid);
      return;
    }
    const goOn = (next: string | null) => {
      this.closeLeftLoops();
      done(next);
    };
    const isHere = this.watchPlace();
    loop.checkLoop(sid).then(({ isLoop, isFirstSid }) => {
      if (!isHere()) return;
      const isEntered = lastSid === loop.sid;
      if (isLoop) {
        if (isFirstSid) this.resetEventState(loop.sid);
        if (isFirstSid && !isEntered) this._tracker?.beginRound(loop.sid, lastSid);
        goOn(sid);
        return;
      }
      this.popWhileStack();
      // Ended before its first round: the reader's path doesn't lead through the body.
      if (isEntered) this._recordChoice(loop.sid, -1, 'while');
      else this._tracker?.leaveLoop(loop.sid);
      const exit = this.getNextSId(loop.sid);
      if (exit) this.passLoops(exit, done, lastSid);
      else goOn(null);
    });
  }

  /** Makes all nodes below a branch or loop ready to run again. */
  resetEventState(sid: string): void {
    for (const option of this.getLinkSId(sid)?.child ?? []) {
      for (const link of option) {
        this.getCmd(link.s_id)?.renew();
        if (link.child.length > 0) this.resetEventState(link.s_id);
      }
    }
  }

  /** Leaves the innermost loop. */
  popWhileStack(): void {
    if (this._leftLoops < this._whileStack.length) this._leftLoops++;
  }

  closeLeftLoops(): void {
    this._whileStack.length -= this._leftLoops;
    this._leftLoops = 0;
  }

  videoModeRunCmdSq(sid: string): void {
    startRecordedNode(this, sid);
  }

  checkVideoIsNeedRecode(
    sid: string,
    branchSid: string | number | null | undefined,
    startSid: string,
    endSid: string,
  ): boolean {
    return clipStartsAt(this, sid, branchSid, startSid, endSid);
  }

  runEvent(event: BaseEvent, isRead = false): unknown {
    return this._cmdMgr.run(event, isRead);
  }

  /** Runs the main command of the chapter's first node by itself. */
  startCmq(): void {
    for (const command of this.getCmd(this.firstId)?.core ?? []) this.runEvent(command);
  }

  /** Runs commands side by side and calls back when all of them have been shown. */
  runCmdListAsync(commands?: BaseEvent[] | null, callback?: () => void): void {
    const open = new Set(commands);
    if (open.size === 0) callback?.();
    // Some tell it more than once, and those that are complete from the start never do.
    const complete = (command: BaseEvent) => {
      if (open.delete(command) && open.size === 0) callback?.();
    };
    for (const command of commands ?? []) {
      const isComplete = command.getShowComplete();
      command.addCompleteCallBack(() => complete(command));
      this.runEvent(command);
      if (isComplete) complete(command);
    }
  }

  runBefore(): void {
    this._current_sq?.runBefore();
  }

  setCurrentSq(node: CmdSquecence | null): void {
    this._isOver = false;
    this._current_sq = node;
  }

  stopUpdateSq(): void {
    if (this._current_sq) this._current_sq.isUpdate = false;
  }

  startUpdateSq(): void {
    if (this._current_sq) this._current_sq.isUpdate = true;
  }

  /** From now on no command runs. */
  stopRun(): void {
    this._cmdMgr.stopRun();
  }

  setFinish(finished: boolean): void {
    this._finish = finished;
  }

  chapterFinish(): void {
    chapterFinish(this);
  }

  /** Tells whoever waits for something whether the reader is still there, or has left for a place with other values. */
  watchPlace(): () => boolean {
    const returns = this._returns;
    return () => !this.isLeft && !this.isDispose && this._returns === returns;
  }

  /** The reader is back at a choice: makes every node ready to run again but that one. */
  refresh(except: CmdSquecence): void {
    this._returns++;
    this._isWait = false;
    for (const node of this._sqList.values) if (node !== except) node.renew();
  }

  /**
   * Asks for the automatic save. A core into which a save is being loaded asks for none: the one that is still on the
   * stage would save itself, among the values of this one.
   */
  noticeAutoSave(): void {
    // While loops are asked for the next node they have counted the round that the save would still be in.
    if (this._isWait || !this.isSendAutoSave || !this._isOnStage()) return;
    PublicWatch.instance.observe.notice(AUTO_SAVE);
  }

  initSkipData(): void {
    upper.skipReadData.initData(this._sqList.keys, this._chapterId, this);
  }

  /** Another story takes the stage. */
  leaveStage(): void {}

  dispose(): void {
    if (this.isDispose) return;
    PublicWatch.instance.observe.removeWatch(AUTO_SAVE, this._saveFun);
    this._current_sq = null;
    for (const node of this._sqList.values) node.dispose();
    this._sqList.dispose();
    this._linkDic.dispose();
    this._cmdMgr?.dispose();
    upper.coreMgr?.coreDir.remove(this.coreId);
    this.imageLayer.dispose();
    // The path tracker lives on with the tracker of the parent chapter.
    releashProp(this);
    this.isDispose = true;
  }

  // Nodes and what follows them

  checkIsCoreEvent(code: number): boolean {
    return MAIN_CODES.has(code);
  }

  getCmd(sid: string): CmdSquecence | null {
    return this._sqList.getValue(sid) ?? null;
  }

  getLinkSId(sid: string): LinkBase | null {
    return this._linkDic.getValue(sid) ?? null;
  }

  getNextSId(sid: string): string | null {
    const link = this.getLinkSId(sid);
    if (!link) return null;
    let loop = link.endsWhile || link.isBreak ? link.parent : null;
    while (loop && !loop.isWhile) loop = loop.parent;
    if (!loop) return link.next_s_id;
    // A save from before loops were saved, or before this one was added, doesn't know it: it ends after this round.
    const isOpen = !link.isBreak && this._whileStack.some(({ sid: open }) => open === loop.s_id);
    return isOpen ? link.next_s_id : this.getNextSId(loop.s_id);
  }

  /** The first node of an option, or the node after the branch when there is no such option. */
  getChildFirstSId(sid: string, option: number): string | null {
    const link = this.getLinkSId(sid);
    if (!link) return null;
    return link.child[option]?.[0]?.s_id ?? this.getNextSId(sid);
  }

  getChildFirstCmd(sid: string, option: number): CmdSquecence | null {
    const first = this.getLinkSId(sid)?.child[option]?.[0];
    return first ? this.getCmd(first.s_id) : null;
  }

  /** The node that follows; with `leaveLoop`, what follows the loop at the end of its body. */
  getNextCmd(sid: string, leaveLoop = false): CmdSquecence | null {
    const link = this.getLinkSId(sid);
    const next = leaveLoop && link?.isWhileChild ? link.whileSid : link?.next_s_id;
    return next ? this.getCmd(next) : null;
  }

  // The tip that an ending is near

  checkMebayIntoJumpchapterTips(node?: CmdSquecence | null): SwitchChapterList | null | undefined {
    return node ? armEndingTip(this, node) : undefined;
  }

  runExeCoreCallBack(list?: SwitchChapterList | null): void {
    if (list) testEndingTip(this, list);
  }

  // Open loops in a save

  saveWhileStack(): SavedLoop[] {
    return this._whileStack.map(loop => loop.saveStack());
  }

  restoreWhileStack(saved?: SavedLoop[] | null): void {
    this._whileStack = [];
    this._leftLoops = 0;
    for (const { sid, loopTime } of saved ?? []) {
      const loop = this.getCmd(sid)?.core?.[0] as WhileEvent | undefined;
      if (!loop) continue;
      loop.restoreLoopTime(loopTime);
      this._whileStack.push(loop);
    }
  }

  // Back to a node

  restore(record: restoring.RestoreRecord, ...more: unknown[]): Promise<void> | undefined {
    return restoring.restore(this, record, more);
  }

  refreshCurCmd(sid: string): void {
    restoring.refreshCurCmd(this, sid);
  }

  restoreSid(sid?: string | null, record?: restoring.RestoreRecord | null): CmdSquecence | undefined {
    return restoring.restoreSid(this, sid || this.firstId, record);
  }

  restoreBySidAndEvtCode(sid: string, code: number, currentSid: string, currentCode: number): boolean {
    return restoring.restoreBySidAndEvtCode(this, sid, code, currentSid, currentCode);
  }

  restoreDiffSid(sid: string): CmdSquecence {
    return restoring.restoreDiffSid(this, sid);
  }

  restore_scene(scene: BaseEvent, saved?: unknown[] | null): void {
    restoreScene(this, scene, saved);
  }

  /** Runs the current node's jump list again. */
  runLastSwitchEvt(): void {
    const code = ScriptCode.SWITCH_CHAPTER_LIST;
    this.restoreBySidAndEvtCode(this.currentSid, code, this.currentSid, code);
  }

  private _isOnStage(): boolean {
    return upper.coreMgrFun.getCurrentCore() === this;
  }

  private _isStageRunning(): boolean {
    return !upper.coreMgrFun || upper.coreMgrFun.getStatus() === WindowStatic.RUNING;
  }

  /** A recorded chapter doesn't begin before its recorder does. */
  private _isWaitingForRecorder(): boolean {
    return (
      NqCommon.model === NqModel.RECORD &&
      !upper.videoMgr?.isActive &&
      this._current_sq?.s_id === this.firstId
    );
  }

  /** Counts a started node for the prompt that leads back to the beginning. */
  private _countStart(): void {
    if (CommonAutoTips.eventTimes === -1 || this.coreType === CoreType.ARTICLE_CORE) return;
    if (++CommonAutoTips.eventTimes < NODES_WITH_PROMPT) return;
    CommonAutoTips.eventTimes = -1;
    upper.coreMgrFun.closeAutoReadTips();
  }

  /** Opens the loop or option that the node has chosen, and writes the choice into the reader's path. */
  private _takeBranch(node: CmdSquecence): string | null {
    const branch = node.core![0] as BranchCommand;
    const { selectIndex } = branch;
    if (node.isWhileEvent && selectIndex !== -1) this._whileStack.push(branch as unknown as WhileEvent);
    const next = this.getChildFirstSId(node.s_id, selectIndex);
    this._recordChoice(node.s_id, selectIndex, diffTypeOf(branch.code));
    return next;
  }

  private get _tracker(): ADecodeViewBase | null | undefined {
    return NqCommon.isRealPreview ? null : this.decodeCoreData;
  }

  private _recordChoice(sid: string, selectIndex: number, kind?: string): void {
    const tracker = this._tracker;
    if (!tracker) return;
    tracker.changeStatus(1);
    tracker.next(sid, selectIndex, kind);
    tracker.changeStatus(0);
  }

  /** No node is left. */
  protected _endRun(): void {
    this._isOver = true;
    if (this.isAutoEndChapterFinish) {
      this.chapterFinish();
      return;
    }
    this.closeLeftLoops();
    this._stop = true;
    // The reader leaves the page himself.
    if (this.isStory) upper.skipReadData.closeSkipRead();
  }
}
