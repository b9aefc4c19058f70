/*
 * Puts a chat on screen and keeps it in step with the story. A message command is first noted in
 * chatCoreTalking, then becomes an entry of the list; saving reads that record, and restoring
 * brings entries back through addAgain without noting them again. Messages of earlier chapters go
 * in at the head and stay out of the record. Dragging the list loads them through the core, unless
 * an illustration or narration covers the chat. The title bar and list.node.y change together on
 * events of the global watch, so dispose has to take the listener off.
 */
import { BAND_CODES, ScriptCode } from '../../../../../codec/ScriptCode';
import { HTTPURL } from '../../../config/HTTPURL';
import { HostTween } from '../../../root/HostTween';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { ImageLayer } from '../../layer/ImageLayer';
import { PictureCourse } from '../../layer/PictureCourse';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import { EventConfig } from '../cmdEvent/chatEntrance';
import type { MoveImage } from '../cmdEvent/MoveImage';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowShake } from '../cmdEvent/ShowShake';
import { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { ShowTextMiddle } from '../cmdEvent/ShowTextMiddle';
import { speakerName, storyText } from '../dispatch/storyText';
import { BackGroundView } from '../HalfCoreView/BackGroundView';
import type { SceneLayer } from '../HalfCoreView/SceneLayer';
import { PicturedView } from '../PicturedView';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import { ShakeTool } from '../Shake/ShakeTool';
import type { ScreenPart } from '../takenOff';
import type { Later, LivePreviewRecord, ViewManager } from '../ViewManager';
import type { ChatCore } from './ChatCore';
import * as rebuilding from './ChatCoreRestore';
import { ChatCoreTalking } from './ChatCoreTalking';
import { ChatStaticData } from './ChatStaticData';
import { ChatTitle } from './ChatTitle';
import type { ChatLook } from './chatLook';
import { DragTool } from './list/DragTool';
import { List } from './list/List';
import { type ChatEntry, type EntryOptions, type Message, pageStyleOf } from './renders/ChatEntry';
import { NewCenterTextRender } from './renders/NewCenterTextRender';
import { NewShowTextRenderer } from './renders/NewShowTextRenderer';

/** The frame of the chat's background that keeps its size; in pixels of the atlas. */
const BACKGROUND_EDGE = [4, 4, 4, 4];
const PICTURES_ON_TOP = 99;
/** The chapter's page style in which the title bar hides while messages come in. */
const HIDING_TITLE = 1;
/**
 * Stands in the title bar when the chapter has no nav_title or an empty one.
 */
const UNNAMED = '聊天';

/** The chat as a messaging app shows it: a title bar, and below it the messages. */
export class ChatCoreMgr extends PicturedView implements ViewManager {
  /**
   * Narrows the inherited type without creating a field, so the value set by the base constructor
   * isn't overwritten.
   */
  declare readonly _core: ChatCore;
  /**
   * Created after the base constructor has returned, so code running in that constructor can't
   * reach this instance yet.
   */
  override readonly backGround = new BackGroundView(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  readonly list: List;
  readonly chatCoreTalking = new ChatCoreTalking();
  private readonly _wlBg = new LSprite();
  private readonly _title: ChatTitle;
  /** The hint that there are earlier messages. */
  private historyIdentifter: ChatEntry | null = null;
  /**
   * True from the start of a history load until it ends; further drags in between are ignored.
   */
  private _isPulling = false;
  /**
   * Kept as a field so that dispose can hand removeWatch the very function that was registered.
   * The watch is global, so events of another core are dropped here.
   */
  private readonly _slideTitle = (direction: string, core: BaseCore) => {
    if (core === this._core) this.handleChatTitleCallback(direction);
  };

  constructor(canvas: LSprite, core: ChatCore) {
    super(core);
    canvas.addChild(this);
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    const images = this._images;
    images.addCommonImage(this.backGround);
    images.addCommonImage(this.foreGround);
    this._title = new ChatTitle(this._look, titleOf(core));
    this.list = this._makeList();
    this.diffButtonMgr.page = this.list.page;
    // From back to front: backgrounds, roles and foreground first, then the messages, and the
    // title bar over them.
    for (const layer of [
      this._wlBg,
      this.backGround,
      images.bgTopContainer,
      images.roleTopContainer,
      this.foreGround,
      images.fgTopContainer,
      this.list.node,
      this._title,
    ])
      this.addChild(layer);
    this._addCards();
    this._addOverlays();
    this.addChild(this.exSpriteMgr);
    this.addChild(this.diffButtonMgr);
    this.addChild(images.uiTopContainer);
    images.uiTopContainer.zIndex = PICTURES_ON_TOP;
    this._showBackground();
    PublicWatch.instance.observe.watch('handleChatTitle', this._slideTitle);
  }

  get isEmpty(): boolean {
    return this.list.isEmpty;
  }

  // Messages

  show_text(line: ShowText): void {
    this.chatCoreTalking.show(line);
    // The message comes in while an illustration still fades.
    this._makeRoom('show_text', {}, () => {}, false);
    this._addMessage(line);
  }

  show_text_middle(line: ShowTextMiddle): void {
    this.chatCoreTalking.show(line);
    // Unlike in show_text, the line is added in the callback, so it waits until _makeRoom calls
    // back.
    this._makeRoom('show_text_middle', {}, () => this._addMessage(line));
  }

  /**
   * The choice doesn't become an entry of the list: diffButtonMgr shows it. An illustration may
   * stay beside it, so no room is made for it.
   */
  show_text_diff(choice: ShowTextDiff): void {
    this.chatCoreTalking.show(choice);
    this.diffButtonMgr.show_text_diff(choice, this.uiData);
  }

  clear_diff(): void {
    // Changes the record alone, so a later save has no choice in it; the buttons aren't touched
    // here.
    this.chatCoreTalking.clear_diff();
  }

  /** Puts back a message that had been there. */
  addAgain(line: Message): void {
    // The second argument brings it in at once. chatCoreTalking isn't told, since restoreOlder
    // fills that record itself with setData.
    this._addMessage(line, true);
  }

  // Earlier messages

  /** Puts a message of an earlier chapter above the others, or the hint that there are some. */
  addHistory(message: Message): void {
    // These fields are set before the entry is made, because the renderer receives the message as
    // it is then. Each call puts its message at the head, so several have to come newest first to
    // end up in reading order.
    message.setIsRead(true);
    message.isHistory = true;
    message.config = EventConfig.HISTORY_CFG;
    // The values stored for the history fill the text, not those of the chapter being told. It is
    // built from argv.text, so a text that was filled before isn't filled twice.
    const values = this._core.historyDataStore;
    message.text = storyText(message.argv.text, values);
    if (message instanceof ShowText && message.roleImageName)
      message.roleImageName = speakerName(message.roleImageName, values);
    const entry = this._makeEntry(message, { atOnce: true });
    if (message.code === ScriptCode.CHAT_HISTORY) this.historyIdentifter = entry;
    this.list.addContentToHead(entry);
  }

  removeHistoryIdentifter(): void {
    // Forgetting the entry afterwards makes a second call do nothing.
    if (this.historyIdentifter) this.list.removeItem(this.historyIdentifter);
    this.historyIdentifter = null;
  }

  notifyListBack(): void {
    this.list.notifydragBack();
  }

  setListSpringOff(): void {
    this.list.setSpringOff();
  }

  /** "top": the reader drags the messages down; "bottom": they move up. */
  handleChatTitleCallback(direction: string): void {
    if (pageStyleOf(this._core) !== HIDING_TITLE) return;
    // The list's y is a share of the height H: a bar of 120 with an H of 1200 gives 0.1.
    const top = this._title.barHeight / ChatStaticData.H;
    if (direction === 'bottom' && !this._title.isHidden) {
      this._title.hide();
      // With the bar gone the list takes its place at the upper edge.
      this.list.node.y = 0;
    } else if (direction === 'top') {
      // Nobody could drag the first message out from under the bar.
      if (this.list.scrollY >= 0) this.list.node.y = top;
      if (this._title.isHidden) this._title.comeBack();
    }
  }

  /** The core tells another chapter now. */
  refreshTitle(): void {
    const { list, _title } = this;
    _title.name = titleOf(this._core);
    // A new chapter may have another page style. In the hiding style the scroll position decides:
    // -300 means the reader is down among the messages and gives 'bottom', 0 gives 'top'. In other
    // styles a bar that the last chapter left hidden comes back, and the list moves below it.
    if (pageStyleOf(this._core) === HIDING_TITLE) list.tellTitle(list.scrollY < 0 ? 'bottom' : 'top');
    else if (_title.isHidden) {
      _title.comeBack();
      this.list.node.y = _title.barHeight / ChatStaticData.H;
    }
  }

  // The scene

  /** The chat's own layers shake together. */
  protected override _joinShake({ sid }: ShowShake): void {
    const { _wlBg, backGround, foreGround, _title } = this;
    // All these layers get the same sid, so they belong to one shake. The choice buttons and
    // exSpriteMgr aren't among them.
    const layers = [this.list.node, backGround, foreGround, this.current_cg.cgSprit, _title, _wlBg];
    ShakeTool.getInstance().addTarget(layers, sid);
  }

  /** Moves run on the host's time: fast-forward doesn't shorten them. */
  override move_image(command: MoveImage): void {
    this._changeImage(command, ImageLayer.MOVEIMAGE, picture =>
      ImageLayer.move_sprite(picture, command, HostTween),
    );
  }

  // Saves and previews

  /** The line is there already, and fast-forward passes only lines that are. */
  standOn(command: BaseEvent): void {
    if (command.code === ScriptCode.SHOW_TEXT_MIDDLE) command.showComplete = true;
  }

  save(): rebuilding.ChatViewRecord {
    return rebuilding.save(this);
  }

  restore(record: rebuilding.ChatSaveRecord, isEnd?: boolean, done?: () => void): Later<boolean> {
    return rebuilding.restore(this, record, isEnd, done);
  }

  renderRestore(screen: ScreenRecord, done?: () => void): void {
    rebuilding.renderRestore(this, screen, done);
  }

  override async restoreRealData(record: LivePreviewRecord): Promise<void> {
    await super.restoreRealData(record);
    if (record.screen) return;
    // History is loaded from the last id: ['a', 'b'] gives 'b'. A missing or empty array gives
    // undefined, and the core is told that the view is ready instead.
    const sid = (record.data.sidArr as string[] | undefined)?.at(-1);
    if (sid) await rebuilding.showHistory(this, sid);
    else this._core.onRealViewInit();
  }

  override dispose(): void {
    // A second call ends here. The listener goes first, so no title event can reach a list that is
    // already disposed.
    if (this._isDispose) return;
    PublicWatch.instance.observe.removeWatch('handleChatTitle', this._slideTitle);
    this.list.dispose();
    super.dispose();
  }

  protected override _makeRoomForOptions(height: number): number {
    const texts = super._makeRoomForOptions(height);
    // The list gives way to the options and their texts together: 200 and 50 move it by 250. The
    // caller still gets back the 50 alone.
    this.list.upScrollView(height + texts);
    return texts;
  }

  protected override _takeRoomBack(time: number): void {
    super._takeRoomBack(time);
    this.list.setScrollViewDiffHeight(0);
  }

  /** Opacity and size stay, whatever the picture. A move that is still under way ends here. */
  protected override _renew(layer: SceneLayer): void {
    PictureCourse.of(layer).lead('move', { x: 0, y: 0 }, 0);
  }

  protected override _tell(command: ShowCG | ShowAside): void {
    this.chatCoreTalking.show(command);
    this.list.settle();
  }

  protected override _forget(parts: ReadonlySet<ScreenPart>): void {
    // Keeps the record in step with the screen; otherwise a save would bring back parts that have
    // been taken off.
    this.chatCoreTalking.takeOff(parts);
  }

  private get _look(): ChatLook {
    // The cast changes the type alone; nothing checks at run time that uiData has these fields.
    return this.uiData as unknown as ChatLook;
  }

  private _addMessage(line: Message, atOnce?: boolean): void {
    this.list.addContent(this._makeEntry(line, { terms: this.termIntroductionList, atOnce }));
  }

  private _makeEntry(line: Message, options: EntryOptions): ChatEntry {
    // The class of the message decides, not its code: whatever isn't a ShowText gets the centred
    // renderer.
    return line instanceof ShowText
      ? new NewShowTextRenderer(line, this._core, options)
      : new NewCenterTextRender(line, this._core, options);
  }

  private _makeList(): List {
    const { area_y, area_height } = this._look;
    const { BASE_RATIO_SCALE: scale, BASE_RATIO_Y: margin } = WindowStatic;
    const { W, H } = ChatStaticData;
    // The margin is a share of H, while area_height is in unscaled pixels. With area_height 1000,
    // scale 0.5, margin 0.1 and H 800 the list is 500 + 160 = 660 high; an area_y of 100 puts it
    // at 50 / 800 = 0.0625.
    const list = new List(this._core, W, area_height * scale + 2 * margin * H);
    list.node.y = (area_y * scale) / H;
    list.observer.watch(DragTool.DRAG_START, () => this._pullHistory());
    list.node.addEventListener(LSprite.CLICK, () => {
      // A click may also end a drag; wasTapped keeps that from counting as a tap that moves the
      // story on.
      if (list.wasTapped) this._tdown();
    });
    return list;
  }

  private _showBackground(): void {
    const { x, y, w, h } = this._look.back_src;
    this._wlBg.sizeGrid(BACKGROUND_EDGE, ChatStaticData.W, ChatStaticData.H);
    this._wlBg.setAtlas(HTTPURL.CDN_URL + (this._look.pic_src ?? ''), [x, y, w, h]);
  }

  /** An illustration or narration is on show, or on its way. */
  private get _isCovered(): boolean {
    const { current_cg, current_aside, _core } = this;
    // A picture source alone is enough, even when both say that they are out.
    const isOnShow = !current_cg.isOut || !current_aside.isOut || Boolean(current_cg.cgSprit.src);
    return isOnShow || BAND_CODES.has(_core.current_cmd?.code);
  }

  /** The reader has pulled the messages down to see earlier ones. */
  private async _pullHistory(): Promise<void> {
    if (this._isPulling) return;
    // Nothing can be loaded now, so the list is sent back from where it was dragged.
    if (this._isCovered || !this._core.checkHasHistory()) {
      this.notifyListBack();
      return;
    }
    this._isPulling = true;
    this.list.loadHistoryData = true;
    await this._core.restoreHistory();
    // The view may have been disposed during the wait; its list must not be touched then.
    if (this._isDispose) return;
    this._isPulling = false;
    this.list.loadHistoryData = false;
  }
}

function titleOf({ chapterId }: BaseCore): string {
  const title = ChapterInfoList.instance.getChapterInfo(chapterId)?.expression?.nav_title;
  // An empty title falls back too, because of ||. String() turns a title stored as a number, such
  // as 12, into '12'.
  return String(title || UNNAMED);
}
