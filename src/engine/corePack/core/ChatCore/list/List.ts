import { CoreType } from '../../../../config/CoreType';
import { ItemsInView } from '../../../../root/ItemsInView';
import { LSprite } from '../../../../root/LSprite';
import { PublicWatch } from '../../../../root/PublicWatch';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import { DataObserver } from '../../../data/DataObserver';
import { UIData } from '../../../file/UIData';
import type { BaseCore } from '../../BaseCore';
import type { PageBehind } from '../../ExButton/PageBehind';
import { ofStyle } from '../byPageStyle';
import { ChatStaticData } from '../ChatStaticData';
import type { ChatLook } from '../chatLook';
import { type ChatEntry, pageStyleOf } from '../renders/ChatEntry';
import { AutoScroll } from './AutoScroll';
import { DragTool } from './DragTool';
import { ScrollView } from './ScrollView';

/**
 * The chat's messages, one below the other, the newest at the end and in view. Earlier ones that the reader has asked
 * for come to the top without moving what he sees. Lengths are screen pixels.
 */
export class List {
  /** Notices of the drag: "drag_tool_start" and "drag_tool_back". */
  readonly observer = new DataObserver();
  readonly node: LSprite;
  /** Those that have their place. */
  itemRenderers: ChatEntry[] = [];
  /** Height of all of them, with the room below the last one. */
  contentHeight = 0;
  private readonly _look = UIData.coreUiData(CoreType.CHATCORE) as unknown as ChatLook;
  private readonly _scrollView: ScrollView;
  private readonly _autoScroll: AutoScroll;
  private readonly _inView = new ItemsInView();
  /** Those whose pictures are on their way, or that wait for one before them. */
  private _coming: ChatEntry[] = [];
  /** Earlier ones that aren't at the top yet. */
  private _earlier: ChatEntry[] = [];
  private _isFetching = false;
  private _whenComplete: (() => void) | null = null;

  constructor(
    readonly core: BaseCore,
    readonly width: number,
    readonly height: number,
  ) {
    this.node = new LSprite();
    this.node.resizeWidthHeight(width, height);
    this._scrollView = new ScrollView(this, height);
    this._autoScroll = new AutoScroll(this, this._look.animation.listSpeed);
    this.node.addEventListener(LSprite.ENTER_FREAM, this._onFrame, this);
  }

  get screenHeight(): number {
    return ChatStaticData.H;
  }

  get isEmpty(): boolean {
    return this.itemRenderers.length + this._coming.length === 0;
  }

  /** Whether the last touch was a tap. */
  get wasTapped(): boolean {
    return this._scrollView.tap.isTap;
  }

  /** For touches on what lies over the messages. */
  get page(): PageBehind {
    return this._scrollView;
  }

  /** His finger drags the messages, or has flung them. */
  get isMovedByReader(): boolean {
    return this._scrollView.dragTool.isMoving;
  }

  /** The room below a message. */
  get lineGap(): number {
    return this._look.list_line_space * WindowStatic.BASE_RATIO_SCALE;
  }

  // Messages

  /** A new message: it comes to the end once those before it are there. */
  addContent(entry: ChatEntry): void {
    this._coming.push(entry);
    this._take(entry);
  }

  /** A message from before all others. */
  addContentToHead(entry: ChatEntry): void {
    this._earlier.unshift(entry);
    this._take(entry);
  }

  /** Takes a message away; the others stay where they are until they are laid out anew. */
  removeItem(entry: ChatEntry): void {
    for (const list of [this.itemRenderers, this._coming, this._earlier]) {
      const at = list.indexOf(entry);
      if (at >= 0) list.splice(at, 1);
    }
    this._inView.lookAnew();
    entry.dispose();
  }

  /** A message is laid out: all that can take their places do so. */
  updatePos(): void {
    while (this._coming[0]?.isReady) this._place(this._coming.shift()!);
    this._placeEarlier();
    this._tellComplete();
  }

  /**
   * A message has grown by so much since it got its place. Those below it move down, but the reader goes on seeing the end
   * if he does, or what lies below a message that is out of view.
   */
  makeRoom(entry: ChatEntry, added: number): void {
    const at = this.itemRenderers.indexOf(entry);
    if (at < 0) return;
    const { endY } = this;
    const isAtEnd = this._autoScroll.isUnderWay || this.scrollY <= endY;
    const isAbove = entry.y * this.screenHeight + entry.itemHeight - added + this.scrollY <= 0;
    for (const below of this.itemRenderers.slice(at + 1)) below.moveDown(added / this.screenHeight);
    this.contentHeight += added;
    this._inView.lookAnew();
    if (isAtEnd) this._autoScroll.shift(this.endY - endY);
    else if (isAbove) this.scrollY -= added;
  }

  /** While earlier messages are still being fetched, those that have come wait for the others. */
  set loadHistoryData(isFetching: boolean) {
    this._isFetching = isFetching;
    this.updatePos();
  }

  /** Calls back when every message has its place. */
  whenComplete(done: () => void): void {
    this._whenComplete = done;
    this._tellComplete();
  }

  /** Lays all messages out anew and shows their end. */
  setContent(): void {
    this._stack();
    this._autoScroll.showEnd();
  }

  /**
   * Puts the earlier messages above the others. These stay where the reader sees them, unless the list would be empty
   * below them.
   */
  drawItems(): void {
    const added = this._earlier;
    this.itemRenderers.unshift(...added);
    this._earlier = [];
    const before = this.contentHeight;
    this._stack();
    for (const entry of added) entry.comeIn();
    if (NqCommon.isRealView) {
      this.scrollBottom();
      return;
    }
    if (before === 0) return;
    this.scrollY -= this.contentHeight - before;
    this.notifydragBack();
    this.settle();
  }

  clear(): void {
    for (const entry of [...this._earlier, ...this.itemRenderers, ...this._coming]) entry.dispose();
    this.itemRenderers = [];
    this._earlier = [];
    this._coming = [];
    this._whenComplete = null;
    this._autoScroll.stop();
    this._inView.lookAnew();
    this.contentHeight = 0;
    this.scrollY = 0;
  }

  // Scrolling

  /** How far the messages stand below the list's upper edge, or with a negative value above it. */
  get scrollY(): number {
    return this._scrollView.domY;
  }

  set scrollY(y: number) {
    this._scrollView.domY = y;
  }

  /** Where the list stands when it shows its end. */
  get bottomY(): number {
    return this.bottomYOf(this.contentHeight);
  }

  bottomYOf(contentHeight: number): number {
    return Math.min(0, this.height - contentHeight);
  }

  scrollBottom(): void {
    this.scrollY = this.bottomY;
  }

  /** Ends the messages above options that cover so many pixels of the list's end. */
  upScrollView(covered: number): void {
    this._autoScroll.upScrollView(covered);
  }

  /** Where the list stands when it shows its end above the options, if there are any. */
  get endY(): number {
    return this._scrollView.dragTool.endY;
  }

  /** Brings the messages down where they leave the list's end empty: options that lifted them have gone. */
  settle(): void {
    this._autoScroll.settle();
  }

  /** The reader drags the messages himself. */
  leaveToReader(): void {
    this._autoScroll.stop();
  }

  /** What the reader can't drag messages into, at the list's end. */
  setScrollViewDiffHeight(height: number): void {
    this._scrollView.dragTool.diffBottomHeight = height;
  }

  /** From now on the messages can't be pulled below their top. */
  setSpringOff(): void {
    this._scrollView.dragTool.isStartTopSpringback = false;
  }

  /** Lets messages go that were pulled down. */
  notifydragBack(): void {
    this.observer.notice(DragTool.DRAG_BACK);
  }

  /** Where the messages go: a title bar that hides makes room for them, or comes back. */
  tellTitle(direction: 'top' | 'bottom'): void {
    PublicWatch.instance.observe.notice('handleChatTitle', direction, this.core);
  }

  dispose(): void {
    this.observer.removeAllWatch();
    this._autoScroll.stop();
    this._scrollView.dispose();
    this.node.dispose();
  }

  private _take(entry: ChatEntry): void {
    entry.owner = this;
    this.node.addChild(entry);
    entry.updateView();
  }

  private _place(entry: ChatEntry): void {
    entry.placeAt(this.contentHeight / this.screenHeight);
    this.itemRenderers.push(entry);
    const added = entry.itemHeight + this._gapOf(entry);
    this.contentHeight += added;
    if (!entry.atOnce) this._autoScroll.follow(entry, added);
    entry.comeIn();
  }

  private _placeEarlier(): void {
    const isReady = !this._isFetching && this._earlier.length > 0;
    if (isReady && this._earlier.every(entry => entry.isReady)) this.drawItems();
  }

  private _tellComplete(): void {
    if (this._coming.length > 0 || this._earlier.length > 0) return;
    const done = this._whenComplete;
    this._whenComplete = null;
    done?.();
  }

  /** Each message keeps its own distance from the one above it. */
  private _stack(): void {
    let y = 0;
    this.itemRenderers.forEach((entry, at) => {
      if (at > 0) y += this._gapOf(entry);
      entry.placeAt(y / this.screenHeight);
      y += entry.itemHeight;
    });
    const last = this.itemRenderers.at(-1);
    this.contentHeight = last ? y + this._gapOf(last) : 0;
    this._inView.lookAnew();
  }

  private _gapOf({ isCentred }: ChatEntry): number {
    if (!isCentred) return this.lineGap;
    const space = ofStyle(this._look.middle_up_space, pageStyleOf(this.core));
    return space * WindowStatic.BASE_RATIO_SCALE;
  }

  private _onFrame(): void {
    this._scrollView.update();
    this._inView.setView(true, this.width, this.height);
    this._inView.update(this.itemRenderers, 0, this.scrollY / this.screenHeight);
  }
}
