import { ScriptCode } from '../../../../codec/ScriptCode';
import { Dictionary } from '../../../lib/Dictionary';
import type {
  ChildPlot,
  CorePath,
  RoundScreen,
  Telling,
  WayChapter,
  WayChoice,
} from '../../corePack/core/rebuild/readerPath';
import { takenOff } from '../../corePack/core/takenOff';
import type { CommandArguments, CommandRecord, NodeEntry } from '../../corePack/createScript/chapterScript';
import { firstIdOf } from '../../corePack/createScript/DecodeData';
import type { StoreForm } from '../../corePack/data/BaseDataStore';
import type { ChapterLinks } from '../AnalysisChapterLink';
import { childrenAt, jumpListOf } from '../childChapters';
import { GloablData } from '../GloablData';
import { JUMP_CHAPTER } from '../PathPlace';
import type { LinkBase } from '../tool/LinkBase';
import { FrameRecord } from './FrameRecord';
import { lastingCommands } from './ImageCommands';
import { ReaderWay } from './ReaderWay';
import type { CarriedScreen, RenderRecord } from './RenderRecord';
import { endedChanges, Scenery } from './Scenery';
import { ScreenRunner } from './ScreenRunner';
import { ScreenState } from './ScreenState';

interface RebuiltScreen<T> {
  sid: string;
  screen: ScreenState<T>;
  /** Where the rebuild began. */
  keyFrame: FrameRecord;
  /** The side commands since then. */
  cmds: CommandRecord[];
}

/**
 * Follows the reader through a chapter without a view. It walks ahead to the next open choice, keeps what the
 * screen holds at every node, and can tell it for any node that it has passed. Each mode derives a decoder that
 * knows what speech commands put on its screen, which is `T`.
 */
export abstract class ADecodeViewBase<T = unknown> extends ScreenRunner<T> {
  /** The decoders of the child chapters that were entered, by the nodes that led there. */
  readonly childPlotData = new Map<string, ADecodeViewBase>();
  /** In a child chapter that was entered from another one: that chapter's decoder. */
  parentPlotDecodeViewBase: ADecodeViewBase | null = null;
  readonly frames = new Map<string, FrameRecord>();
  links = new Dictionary<LinkBase>();
  sids = new Dictionary<NodeEntry>();
  /** The node at which the walk waits for a choice. */
  curStopSid: string | null = null;
  /** The node at which the walk last came to the chapter's end. */
  lastSid: string | null = null;
  private readonly _way: ReaderWay;
  private _status = 0;
  /** Where the walk waits for the loop to end or to begin another round: its last node, and the loop. */
  private _roundEnd: { sid: string; loopSid: string } | null = null;

  constructor(
    readonly chapterId: string,
    readonly coreType: number,
  ) {
    super();
    this._way = new ReaderWay(chapterId, sid => Boolean(this.links.getValue(sid)));
  }

  // The walk

  initChapterDetil({ link, sids }: ChapterLinks): void {
    this.links = link;
    this.sids = sids;
  }

  get firstId(): string {
    return firstIdOf(this.chapterId);
  }

  /** 1 while the reader makes a choice, which then goes into the path. */
  changeStatus(status: number): void {
    this._status = status;
  }

  /** Walks from a node, or from the chapter's first one, to the first open choice. */
  start(sid?: string | null): void {
    const link = this.links.getValue(sid);
    if (link) link.frameType = 'KeyFrame';
    this.next(link ? link.sid : this.firstId);
  }

  /** Starts again at a node. What the walk has met beyond it isn't on the screen there. */
  reStart(sid: string): void {
    GloablData.instance.oldStartId = sid;
    if (this.frames.has(sid)) {
      const before = this.links.getValue(sid)?.selection;
      this.screen = (before && this._rebuild(before)?.screen) || new ScreenState(this.createTalk());
    }
    this.screen.talkingData = this.createTalk();
    this.start(sid);
  }

  /** Walks on from a node to the next open choice; from a choice with the option taken there, -1 for none. */
  next(sid: string, selectIndex?: number | null, diffType?: string): void {
    let option = selectIndex ?? null;
    if (option !== null && sid !== this.curStopSid) this._goTo(sid);
    this._roundEnd = null;
    let at: string | null = sid;
    while (at) {
      at = this._step(at, option, diffType);
      option = null;
    }
  }

  /** Walks through a loop's body again, on the screen that the last round has left. */
  beginRound(loopSid: string, lastSid: string): void {
    if (this._roundEnd?.loopSid !== loopSid) this._goTo(lastSid);
    this._way.beginRound(loopSid, this._keepRound());
    this.curStopSid = loopSid;
    this.next(loopSid, 0);
  }

  leaveLoop(loopSid: string): void {
    if (this._roundEnd?.loopSid === loopSid) this._passRoundEnd();
  }

  /** A mode may have its own mind about a node's frame. */
  protected markLink(_link: LinkBase): void {}

  /** Whether the reader chooses the next chapter here. Where conditions decide, the story may as well go on. */
  protected isOpenJump(node?: NodeEntry): boolean {
    const { is_free_select, data } = jumpListOf(node)?.argv ?? {};
    return Number(is_free_select) === 1 && data?.length > 1;
  }

  /** Whether a loop's next round begins with what speech commands have put on the screen. */
  protected keepsTalkInLoops(): boolean {
    return true;
  }

  /** What the reader has chosen at a node of this chapter, or of one that was entered from it. */
  protected chosenAt(sid: string): number | undefined {
    const choice = this._way.choices.find(each => each.sid === sid) ?? this._way.place?.childChoiceAt(sid);
    return choice && Number(choice.selectIndex);
  }

  /** What a save keeps of that. */
  protected keepRoundTalk(talk: T): unknown {
    return this.keepTalk(talk)();
  }

  /** What speech commands had put on the screen when a round began, maybe in another version of the work. */
  protected createRoundTalk(kept: unknown): T {
    return this.createTalk(kept);
  }

  /** What a rebuilt screen begins with: what had been said at the key frame before its node. */
  protected talkFrom(keyFrame: FrameRecord, _sid: string): T {
    return this.createTalk(keyFrame.renderData);
  }

  /** Which of the nodes since a key frame are to be run again for the screen at the last of them. */
  protected replayed(nodes: string[]): string[] {
    return nodes;
  }

  protected makeFrame(sid: string): FrameRecord {
    const keyFrame = this.checkKeyFrame(sid);
    if (!keyFrame) return new FrameRecord(sid, this.screen);
    return new FrameRecord(sid, this.screen, keyFrame.isShow, this.keepTalk(this.screen.talkingData));
  }

  /** Whether the whole screen is kept at a node, and whether readers may be led back there. */
  checkKeyFrame(sid: string): { isShow: boolean } | false {
    const link = this.links.getValue(sid);
    if (!link || (link.frameType !== 'KeyFrame' && sid !== this.firstId)) return false;
    return { isShow: link.isShow };
  }

  checkShowFrame(sid: string): { isShow: boolean } | false {
    return this.links.getValue(sid)?.isShow ? this.checkKeyFrame(sid) : false;
  }

  // The reader's path

  get wayKey(): CorePath {
    return this._way.chapters;
  }

  getWay(): string {
    return JSON.stringify(this.wayKey);
  }

  /** The path for a save at a node. */
  getWayTo(sid: string): string {
    return this._way.textTo(sid);
  }

  /** The path as it led to an earlier node of this chapter than the one at which it ends. */
  getWayBackTo(sid: string, end: string): string {
    const since = this._trailTo(end, frame => frame.sid === sid).slice(0, -1);
    return this._way.textTo(sid, new Set(since));
  }

  restoreWay(way?: CorePath | null): void {
    if (way) this._way.take(way);
  }

  refreshAllWay(): void {
    this._way.publish();
  }

  /** Records an option, or with "jumpChapter" the node that leaves the chapter. */
  setWay(sid: string, selectIndex: number | string, diffType?: string): void {
    this._way.record(sid, selectIndex, diffType);
  }

  /** The values that the texts on the screen were told with. */
  get told(): Telling[] {
    return this._way.told;
  }

  /** Notes the values that the texts of a node show. */
  tell(sid: string, values: Telling['values']): void {
    this._way.tell(sid, values);
  }

  /** Notes what the story knows as the chapter begins. */
  noteValues(values: StoreForm): void {
    this._way.begin(values);
  }

  /** Notes how a picture command of a node was carried out, with values in the place of what the script leaves open. */
  draw(sid: string, written: CommandArguments, argv: CommandArguments): void {
    const at = this.sids.getValue(sid)?.cmd_list?.findIndex(command => command.argv === written) ?? -1;
    if (at >= 0) this._way.draw({ sid, at, argv });
  }

  getLastWay(): WayChapter | null {
    return this.wayKey.at(-1) ?? null;
  }

  /** The node that jumped out of the path's last chapter. */
  getLastKey(): string | null {
    const jump = this.getLastWay()
      ?.value?.filter(choice => choice.sid === JUMP_CHAPTER)
      .at(-1);
    return jump ? String(jump.selectIndex) : null;
  }

  /** Walks on with the choice that the path has for the open one; false when it has none. */
  setWayToSid(): boolean {
    if (this._takeRecorded(this._way.choices)) return true;
    if (this._roundEnd) {
      this._passRoundEnd();
      return true;
    }
    if (!this.curStopSid || !this.isOpenJump(this.sids.getValue(this.curStopSid))) return false;
    this.next(this.curStopSid, -1);
    return true;
  }

  restoreByWay(): void {
    while (this._takeRecorded(this._way.choices));
  }

  // The screen at a node

  /** The frame of the nearest key frame at or before a node, on the way that the walk took. */
  getNearNode(sid: string): FrameRecord | null {
    return this._frameOf(this._trailTo(sid, isKeyFrame).at(-1));
  }

  getNearShowNode(sid: string): FrameRecord | null {
    return this._frameOf(this._trailTo(sid, frame => frame.isShow).at(-1));
  }

  /** The screen at a node; that of the chapter's first node when the path doesn't lead there. */
  restore(sid: string, way?: CorePath | null): RenderRecord | null {
    this.restoreWay(way);
    const rebuilt = this._reach(sid) ? this._rebuild(sid) : null;
    if (!rebuilt) return this._frameOf(this.firstId);
    const { screen, keyFrame, cmds } = rebuilt;
    return {
      sid: rebuilt.sid,
      frameType: keyFrame.frameType,
      isShow: keyFrame.isShow,
      ...new Scenery(screen),
      cmds,
      renderData: withoutEmptyParts(this.keepTalk(screen.talkingData)()),
      imgCmds: this._asDrawn(this.frames.get(sid)!.imgCmds),
    };
  }

  // Child chapters

  /** What a child chapter begins with, or leaves behind: all that is on show when both are joined, else the scenery alone. */
  getRenderData(isJoined: boolean, isOver: boolean, screen: ScreenState<T> = this.screen): CarriedScreen {
    const scenery = new Scenery(screen);
    if (!isJoined) return scenery;
    const { roleExits, imgCmds, talkingData } = screen;
    const talk = isOver ? this.leftTalk(talkingData) : this.getExtendRenderData(talkingData);
    return { ...scenery, roleExits, imgCmds: this._asDrawn(imgCmds.read()), renderData: talk };
  }

  refreshRenderData(carried: CarriedScreen): void {
    const { screen } = this;
    if (carried.imgCmds) {
      this.screen = new ScreenState(this.createTalk(carried.renderData), carried);
      return;
    }
    for (const kind of endedChanges(screen, carried)) screen.imgCmds.clear(kind);
    Object.assign(screen, carried);
  }

  saveChildChapterData({ sid, isIndependent, chapterId }: ChildJump): void {
    this._way.enterChild({ parentCurSid: sid, isIndependent, chapterId });
  }

  getChildPlotDataBySid(jumpSid: string): ChildPlot | null {
    return this._way.place?.childAt(jumpSid)?.plot ?? null;
  }

  /** A decoder for the child chapter that the reader has entered at a node, with his choices there. */
  getChildDecodeViewBase(jumpSid: string): ADecodeViewBase | null {
    const plot = this.getChildPlotDataBySid(jumpSid);
    if (!plot) return null;
    const screen = this._reach(jumpSid) ? this._rebuild(jumpSid)?.screen : null;
    const child = this._openChild(plot, screen ?? this.screen);
    if (child) this.childPlotData.set(jumpSid, child);
    return child;
  }

  /** The parent's decoder, once the reader has come to the end of this chapter. */
  getParentDecodeViewBase(): ADecodeViewBase | null {
    const parent = this.parentPlotDecodeViewBase;
    const jumpSid = this._way.enteredAt;
    if (!parent || !jumpSid) return null;
    parent.restoreWay(GloablData.instance._wayKey);
    const plot = parent.getChildPlotDataBySid(jumpSid);
    if (plot) plot.isOver = true;
    // The walk had passed the jump before the reader entered this chapter.
    parent.next(jumpSid, 0);
    return parent;
  }

  /** Releases the decoder with its parent and its children. */
  dispose(): void {
    const family = [...this.childPlotData.values()];
    if (this.parentPlotDecodeViewBase) family.push(this.parentPlotDecodeViewBase);
    // Unlinked first: the others come back to this one otherwise.
    this.childPlotData.clear();
    this.parentPlotDecodeViewBase = null;
    this.frames.clear();
    this.links = new Dictionary();
    this.sids = new Dictionary();
    this.curStopSid = null;
    this._roundEnd = null;
    this.screen = new ScreenState(this.createTalk());
    for (const member of family) member.dispose();
  }

  /** Runs a node, or leaves it with the option taken. Answers the node after it, none where the walk ends. */
  private _step(sid: string, option: number | null, diffType?: string): string | null {
    const link = this.links.getValue(sid);
    const node = this.sids.getValue(sid);
    if (!link || !node) return null;
    this.markLink(link);
    if (option === null && (link.children || this.isOpenJump(node))) {
      this._run(node);
      this.curStopSid = sid;
      return null;
    }
    // A node that the reader leaves was run when the walk came to it.
    if (option === null || !this.frames.has(sid)) this._run(node);
    const following = link.children ? this._choose(link, option!, diffType) : this._pass(link, node);
    if (link.endsRoundOf && following === link.nextSid) {
      this._roundEnd = { sid, loopSid: link.endsRoundOf };
      this.curStopSid = null;
      return null;
    }
    return this._follow(sid, following);
  }

  /** Notes whence the walk came to a node; without one the chapter has ended. */
  private _follow(sid: string, following: string | null): string | null {
    const link = this.links.getValue(following);
    if (link) link.selection = sid;
    else {
      this.lastSid = sid;
      this.curStopSid = null;
    }
    return link ? following : null;
  }

  /** The loop has ended; if it's the last in the body of another one, so has a round of that. */
  private _passRoundEnd(): void {
    const { sid, loopSid } = this._roundEnd!;
    const { endsRoundOf, nextSid } = this.links.getValue(loopSid)!;
    this._roundEnd = endsRoundOf ? { sid, loopSid: endsRoundOf } : null;
    const following = endsRoundOf ? null : this._follow(sid, nextSid);
    if (following) this.next(following);
  }

  private _keepRound(): RoundScreen {
    const { imgCmds, roleExits, talkingData } = this.screen;
    const talk = this.keepsTalkInLoops() ? this.keepRoundTalk(talkingData) : undefined;
    const pictures = lastingCommands(this._asDrawn(imgCmds.read()));
    return { ...new Scenery(this.screen), roleExits, imgCmds: pictures, renderData: talk };
  }

  /** Picture commands as they were carried out: the reader's path knows what the script leaves open. */
  private _asDrawn(commands: CommandRecord[]): CommandRecord[] {
    const drawn = this._way.place?.drawn ?? [];
    if (drawn.length === 0) return commands;
    const known = new Map(drawn.map(({ sid, at, argv }) => [this.sids.getValue(sid)?.cmd_list?.[at], argv]));
    return commands.map(command =>
      known.has(command) ? { ...command, argv: known.get(command)! } : command,
    );
  }

  private _enterRound(round: RoundScreen): void {
    const talk = round.renderData ? this.createRoundTalk(round.renderData) : this.screen.talkingData;
    this.screen = new ScreenState(talk, round);
  }

  private _choose(link: LinkBase, option: number, diffType?: string): string | null {
    link.frameType = 'KeyFrame';
    link.isShow = true;
    if (this._status === 1) this.setWay(link.sid, option, diffType);
    const round = link.isWhile ? this._way.roundOf(link.sid) : undefined;
    if (round) this._enterRound(round);
    return link.children?.[option]?.[0]?.sid ?? link.nextSid;
  }

  private _pass(link: LinkBase, node: NodeEntry): string | null {
    if (childrenAt(node).length > 0) {
      this._passChild(node.s_id);
      const following = this.links.getValue(link.nextSid);
      if (following) following.frameType = 'KeyFrame';
    }
    return link.nextSid;
  }

  private _run(node: NodeEntry): void {
    this.exe(node);
    this.frames.set(node.s_id, this.makeFrame(node.s_id));
  }

  private _takeRecorded(choices: WayChoice[]): boolean {
    const stop = this.curStopSid;
    const choice = stop ? choices.find(each => each.sid === stop) : null;
    if (!choice) return false;
    this.next(choice.sid, Number(choice.selectIndex));
    return true;
  }

  /** Follows the path until the walk has passed a node. */
  private _reach(sid: string): boolean {
    while (!this.frames.has(sid)) if (!this.setWayToSid()) return false;
    return true;
  }

  /** The reader goes on elsewhere than where the walk waits, as in a loop's next round. */
  private _goTo(sid: string): void {
    const rebuilt = this._reach(sid) ? this._rebuild(sid) : null;
    if (rebuilt) this.screen = rebuilt.screen;
  }

  private _frameOf(sid?: string): FrameRecord | null {
    return (sid && this.frames.get(sid)) || null;
  }

  /** The nodes from this one back to the first whose frame is wanted; none when a frame is missing on the way. */
  private _trailTo(sid: string, isWanted: (frame: FrameRecord) => boolean): string[] {
    const trail: string[] = [];
    let at: string | null | undefined = sid;
    while (at) {
      const frame = this.frames.get(at);
      if (!frame) return [];
      trail.push(at);
      if (isWanted(frame)) break;
      at = this.links.getValue(at)?.selection;
    }
    return trail;
  }

  /** Runs the nodes after the nearest key frame once more, into a screen of their own. */
  private _rebuild(sid: string): RebuiltScreen<T> | null {
    const trail = this._trailTo(sid, isKeyFrame);
    const keyFrame = this._frameOf(trail.pop());
    if (!keyFrame) return null;
    const screen = new ScreenState(this.talkFrom(keyFrame, sid), keyFrame);
    screen.roleExits = this.sids.getValue(keyFrame.sid)?.cmd_list?.filter(isRoleExit) ?? [];
    const cmds = [...keyFrame.cmds];
    const replayed = this.replayed(trail.reverse());
    for (const passed of replayed) {
      this.exe(this.sids.getValue(passed)!, screen);
      cmds.push(...screen.cmds);
    }
    return { sid: replayed.at(-1) ?? keyFrame.sid, screen, keyFrame, cmds };
  }

  private _openChild(plot: ChildPlot, screen: ScreenState<T>): ADecodeViewBase | null {
    const child = GloablData.instance.getAnalySisActuatorById(plot.chapterId);
    if (!child) return null;
    child.parentPlotDecodeViewBase = this;
    child._way.startFrom(this._way, plot.parentCurSid);
    child.refreshRenderData(this.getRenderData(this._isJoined(plot, child), false, screen));
    child.takeOff(takenOff(child.coreType, 'fade_message'), child.screen);
    child.start();
    child.restoreByWay();
    return child;
  }

  /** A linked child chapter leaves its screen behind, if the reader has been there on his way. */
  private _passChild(jumpSid: string): void {
    const plot = this.getChildPlotDataBySid(jumpSid);
    if (Number(plot?.isIndependent) !== 1 || plot!.isOver === false) return;
    const child = this._openChild(plot!, this.screen);
    if (!child) return;
    while (!child.lastSid && child.setWayToSid());
    if (child.lastSid) this.refreshRenderData(child.getRenderData(this._isJoined(plot!, child), true));
  }

  /** Whether both chapters are shown by one view. */
  private _isJoined(plot: ChildPlot, child: ADecodeViewBase): boolean {
    return Number(plot.isIndependent) === 1 && child.coreType === this.coreType;
  }
}

type ChildJump = Pick<ChildPlot, 'isIndependent' | 'chapterId'> & { sid: string };

const isKeyFrame = (frame: FrameRecord) => frame.frameType === 'KeyFrame';

const isRoleExit = (command: CommandRecord) => command.code === ScriptCode.ROLE_FADE_OUT;

/** Lists stay as they are; of a record the filled parts, and nothing when there are none. */
function withoutEmptyParts(talk: unknown): unknown {
  if (!talk || Array.isArray(talk)) return talk;
  const parts = Object.entries(talk).filter(([, part]) => part != null);
  return parts.length > 0 ? Object.fromEntries(parts) : undefined;
}
