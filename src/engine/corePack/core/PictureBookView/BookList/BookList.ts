import type { HostTouch } from '../../../../../../host/HostApi';
import { actAnew } from '../../../../root/actAnew';
import { LList } from '../../../../root/LList';
import { TermIntroductionList } from '../../../../root/TermIntroductionList';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import { upper } from '../../../../upper';
import { findLast } from '../../../../utils/lists';
import { ParseGameView } from '../../../ParseGameView';
import type { BaseCore } from '../../BaseCore';
import { ShowShakeTargetEnum } from '../../cmdEvent/ShowShakeTargetEnum';
import type { ExButton } from '../../ExButton/ExButton';
import { type ShakeRequest, ShakeTool } from '../../Shake/ShakeTool';
import { BookAsideData } from '../BookItem/BookAsideData';
import { BookAsideItem } from '../BookItem/BookAsideItem';
import { BookCgData } from '../BookItem/BookCgData';
import { BookCgItem } from '../BookItem/BookCgItem';
import type { BookOptionsData } from '../BookItem/BookOptionsData';
import { BookOptionsItem } from '../BookItem/BookOptionsItem';
import { BookTalkData } from '../BookItem/BookTalkData';
import { BookTalkItem } from '../BookItem/BookTalkItem';
import { wholePixels } from '../BookItem/places';
import { BookUIStatic } from '../BookUIStatic';
import type { BookLook } from '../bookLook';
import type { PastChoices } from '../PastChoices';
import { BookListBaseItem } from './BookListBaseItem';
import { RestingThumb } from './RestingThumb';

export type BookEntry = BookTalkData | BookAsideData | BookCgData | BookOptionsData;

/** The book around the page. */
export interface BookView {
  readonly viewCore: BaseCore;
  readonly uiData: BookLook;
  readonly pastChoices: Pick<PastChoices, 'goBackTo'>;
  canvasClick(): void;
}

/** The glossary's cards lie above the entries. */
const CARDS = 99;
/** Milliseconds of the way to the end of the page in fast-forward. */
const QUICK_ROLL = 1;

/**
 * The page of a picture book: all that was told, one entry below the other. The reader may scroll back, and choose
 * anew where there was a choice: then the story is put back there, and what followed goes.
 */
export class BookList extends LList {
  itemData: BookEntry[] = [];
  /** The nodes of the entries. */
  sidArr: string[] = [];
  readonly termIntroductionList = new TermIntroductionList();
  /** Entries that are still on their way into their places, and those. */
  private readonly _entering = new Map<BookListBaseItem, number>();
  /** The reader has scrolled since the last entry came: the page stays where it is. */
  private _isReadBack = false;
  /** Holds the story while the page rolls to a choice that was made anew. */
  private _pause: ParseGameView | null = null;
  private _isRolling = false;
  /** The finger came down on an option, which takes the tap alone. */
  private _isOnOption = false;
  private readonly _thumb = new RestingThumb();
  private _onReady: (() => void)[] = [];

  constructor(private readonly _book: BookView) {
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const { y, height, item_space } = _book.uiData.list;
    super(BookUIStatic.SCREEN_WIDTH, Math.round(height * scale));
    this.y = wholePixels(y / BookUIStatic.DES_HEIGHT + WindowStatic.BASE_RATIO_Y);
    this.itemSpacing = Math.round(item_space * scale) / scale;
    this.seenBeyond = 1 - this.containerHeight / BookUIStatic.SCREEN_HEIGHT;
    this.addChild(this.termIntroductionList);
    this.termIntroductionList.zIndex = CARDS;
    this.addEventListener(LList.MOVE, this._drag, this);
    // It keeps its touches from the book below.
    this.mouseEnable = true;
    this.addEventListener(LList.CLICK, this._click, this);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShake, this);
  }

  // Entries

  /** Puts an entry at the end of the page. */
  addData(entry: BookEntry): BookListBaseItem {
    this._entries.at(-1)?.leave();
    this._isReadBack = false;
    this.sidArr.push(entry.cmd!.sid);
    return this._add(entry, this.isRestoring);
  }

  /** Puts an entry there that an older save has kept, with the size that it had. */
  restoreData(entry: BookEntry): void {
    this._add(entry, true);
  }

  getItem(entry: BookEntry): BookListBaseItem {
    const terms = this.termIntroductionList;
    if (entry instanceof BookTalkData) return new BookTalkItem(entry, terms, this._showsFaces(entry));
    if (entry instanceof BookAsideData) return new BookAsideItem(entry, terms);
    if (entry instanceof BookCgData) return new BookCgItem(entry, terms);
    const item = new BookOptionsItem(entry);
    let tapped: ExButton;
    item.optionView.isMeant = option => {
      tapped = option;
      return this._isMeant(option, item);
    };
    item.onPress = () => {
      this._isOnOption = true;
    };
    item.setNeedDeleteCallBack(index => {
      this._thumb.rest(tapped, item);
      this._book.pastChoices.goBackTo(item);
      this.deleteByIndex(index);
    });
    return item;
  }

  /** The choices on the page. */
  get choices(): BookOptionsItem[] {
    return this._entries.filter(item => item instanceof BookOptionsItem);
  }

  /** Calls back when every entry stands in its place. */
  whenReady(callback: () => void): void {
    this._onReady.push(callback);
    this._showReady();
  }

  removeLast(): void {
    this.itemData.pop();
    this.sidArr.pop();
    this.removeIndexToLast(this.itemData.length);
  }

  clear(): void {
    this.itemData = [];
    this.sidArr = [];
    this.removeIndexToLast(0);
  }

  // Choosing anew

  /** Takes away what follows an entry; the story waits until the page has rolled there. */
  deleteByIndex(index: number): void {
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    const count = index + 1;
    this.itemData.length = count;
    this.sidArr.length = count;
    this.removeIndexToLast(count);
    this._pause ??= ParseGameView.parseGameView();
    this._isReadBack = false;
    this._rollToEnd(this.paced(this._times.list_roll_time));
  }

  // Shakes

  addShake([{ sid, targetArr }]: ShakeRequest[]): void {
    const { TEXT, THIS_TEXT } = ShowShakeTargetEnum;
    if (targetArr.includes(TEXT) || targetArr.includes(THIS_TEXT)) {
      ShakeTool.getInstance().addTarget(this, sid);
    }
  }

  override removeIndexToLast(index: number): void {
    for (const item of this._entries.slice(index)) this._entering.delete(item);
    super.removeIndexToLast(index);
  }

  /** Entries that are on their way go on with it, and those that wait for their turn stay hidden. */
  override drawItems(): void {
    const entering = [...this._entering].map(([item, place]) => [item, place, item.y - place] as const);
    const waiting = this._entries.filter(({ isAddChild }) => !isAddChild);
    for (const item of waiting) item.isAddChild = true;
    super.drawItems();
    for (const item of waiting) item.isAddChild = false;
    for (const [item, before, way] of entering) {
      const place = item.y;
      item.y += way;
      // A picture above it has come meanwhile.
      if (place !== before) this._enter(item, place);
    }
  }

  override _tdown(touch: HostTouch): void {
    this._thumb.press(touch);
    super._tdown(touch);
  }

  override _tcancel(touch: HostTouch): void {
    this._isOnOption = false;
    super._tcancel(touch);
  }

  override dispose(): void {
    if (this._isDispose) return;
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    this._release();
    super.dispose();
  }

  private get _entries(): BookListBaseItem[] {
    return (this.items ?? []) as BookListBaseItem[];
  }

  private get _times(): BookLook['animation'] {
    return this._book.uiData.animation;
  }

  /** Each chapter on the page has its own mind about that. */
  private _showsFaces({ chapterId }: BookTalkData): boolean {
    const { viewCore } = this._book;
    const told = chapterId && upper.chapterInfoList?.getChapterInfo(chapterId)?.expression;
    return Number((told || viewCore.chapter_expression)?.show_face) === 1;
  }

  private _add(entry: BookEntry, isRestore: boolean): BookListBaseItem {
    entry.index = this.itemData.length;
    this.itemData.push(entry);
    const item = this.getItem(entry);
    item.addEventListener(BookListBaseItem.ITEM_LOAD_COMPLETE, () => this._measure(item, entry));
    this.addItem(item);
    item.initUI(isRestore);
    return item;
  }

  private _measure(item: BookListBaseItem, entry: BookEntry): void {
    const { readyComplete: isLate, itemHeight: before } = item;
    item.readyComplete = true;
    item.itemWidth = item.boxWidth;
    item.itemHeight = Math.ceil(item.height);
    entry.itemWidth = item.itemWidth;
    entry.itemHeight = item.itemHeight;
    if (item.cmd && this.isRebuilt) item.cmd.showComplete = true;
    this._showReady();
    if (!isLate) return;
    // The reader goes on seeing what he sees, and what lies under his finger stays there until the page rolls.
    const isAbove = this._isReadBack ? item.y + this.srcollViewY < 0 : item !== this._entries.at(-1);
    if (isAbove) this.srcollViewY = this.seenViewY - (item.itemHeight - before) / WindowStatic.SCREEN_HEIGHT;
    if (!this._isReadBack) this._rollToEnd(this.paced(this._times.list_roll_time));
  }

  /** Shows the entries that have loaded, in their order: a slow picture holds back what follows it. */
  private _showReady(): void {
    const entries = this._entries;
    const isReady = entries.every(({ readyComplete }) => readyComplete);
    // A page that is rebuilt is laid out once.
    if (this.isRebuilt && !isReady) return;
    this.drawItems();
    for (const item of entries) {
      if (!item.readyComplete) return;
      if (!item.isAddChild) this._show(item);
    }
    if (this.isRebuilt) this._rollToEnd(0);
    const callbacks = this._onReady;
    this._onReady = [];
    for (const callback of callbacks) callback();
  }

  private _show(item: BookListBaseItem): void {
    item.isAddChild = true;
    item.visible = true;
    item.appear();
    if (this.isRebuilt) return;
    const place = item.y;
    item.y = place + this._times.item_move_y;
    this._enter(item, place);
  }

  private _enter(item: BookListBaseItem, place: number): void {
    const { item_move_time, list_roll_time } = this._times;
    this._entering.set(item, place);
    const move = (end: () => void) => item.moveTo(0, place, this.paced(item_move_time), end);
    actAnew(item, move, () => {
      this._entering.delete(item);
      if (this._isReadBack) this._settle();
      else this._rollToEnd(this.paced(list_roll_time, QUICK_ROLL));
    });
  }

  private _rollToEnd(time: number): void {
    this._isRolling = true;
    this.setBottom(time, () => this._settle());
  }

  /** The page stands still. The last entry is where the reader finds it, or has yet to come. */
  private _settle(): void {
    this._isRolling = false;
    this._release();
    const last = this._entries.at(-1);
    if (last?.isAddChild && this._entering.size === 0) last.settle();
  }

  /** While the page moves, a tap would choose what comes under the finger. */
  private _isMeant(option: ExButton, item: BookOptionsItem): boolean {
    const { cmd: choice } = item;
    // Chapters are offered beside the node's own command, and a loop asks with the same one again.
    const isOpen = choice.isSwitchChapter || choice === this._book.viewCore.current_cmd;
    const isLast = findLast(this.choices, ({ cmd }) => cmd === choice) === item;
    const isAsked = isOpen && isLast && item !== this._thumb.choice;
    if (!isAsked && this._thumb.isResting(option)) {
      this._isOnOption = false;
      return false;
    }
    return !this._isRolling && this._entering.size === 0;
  }

  private _click(): void {
    if (this.wasTapped && !this._isOnOption) {
      this._thumb.isResting();
      this._book.canvasClick();
    }
    this._isOnOption = false;
  }

  private _drag(): void {
    NqCommon.setQuickSkipEnd();
    if (this.wasTapped) return;
    this._isReadBack = true;
    this._thumb.lift();
  }

  private _release(): void {
    if (this._pause) ParseGameView.resumeGameView(this._pause);
    this._pause = null;
  }
}
