import { CoreType } from '../../../config/CoreType';
import { HTTPURL } from '../../../config/HTTPURL';
import { LSprite } from '../../../root/LSprite';
import { UIData } from '../../file/UIData';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { ChangeForeground } from '../cmdEvent/ChangeForeground';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { atlases } from '../ExButton/atlases';
import type { BookViewExButtonMgr } from '../ExButton/BookViewExButtonMgr';
import { BackGroundView } from '../HalfCoreView/BackGroundView';
import { ForeGroundView } from '../HalfCoreView/ForeGroundView';
import type { LookColour } from '../HalfCoreView/halfLook';
import { ModeView } from '../ModeView';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import { tapScene } from '../tapScene';
import type { Later, ViewManager } from '../ViewManager';
import { BookAsideData } from './BookItem/BookAsideData';
import { BookCgData } from './BookItem/BookCgData';
import { BookOptionsData } from './BookItem/BookOptionsData';
import { BookOptionsItem } from './BookItem/BookOptionsItem';
import { BookTalkData } from './BookItem/BookTalkData';
import { BookList, type BookView } from './BookList/BookList';
import { BookUIStatic } from './BookUIStatic';
import type { BookLook } from './bookLook';
import { PastChoices } from './PastChoices';
import type { PictureBookCore } from './PictureBookCore';
import * as rebuilding from './PictureBookViewRestore';

/** How much of the scene the page covers, so that texts can be read on it. */
const PAGE_STRENGTH = 0.88;

/** A picture book: everything that is told stays on one long page before a background. */
export class PictureBookView extends ModeView implements ViewManager, BookView {
  readonly backGround = new BackGroundView(BookUIStatic.SCREEN_WIDTH, BookUIStatic.SCREEN_HEIGHT);
  readonly foreGround = new ForeGroundView();
  readonly bookList: BookList;
  readonly pastChoices = new PastChoices(this);

  constructor(canvas: LSprite, core: PictureBookCore) {
    super(core);
    canvas.addChild(this);
    this.resizeWidthHeight(BookUIStatic.SCREEN_WIDTH, BookUIStatic.SCREEN_HEIGHT);
    this.addEventListener(LSprite.CLICK, this.canvasClick, this);
    PictureBookView.PICSRC = HTTPURL.CDN_URL + this.uiData.pic_src;
    this.bookList = new BookList(this);
    const { page } = this.uiData;
    if (page) this.addChild(sheet(page));
    this.addChild(this.backGround);
    this.addChild(this.foreGround);
    if (page) this.addChild(sheet(page, PAGE_STRENGTH));
    this.addChild(this.bookList);
    this.addChild(this.exSpriteMgr);
  }

  /** The address of the atlas; that of the book that was opened last. */
  static get PICSRC(): string {
    return atlases.pictureBook;
  }

  static set PICSRC(address: string) {
    atlases.pictureBook = address;
  }

  /** The look of the mode. */
  get uiData(): BookLook {
    return UIData.coreUiData(CoreType.BOOKCORE) as unknown as BookLook;
  }

  /** The options at the end of the page. */
  get diffButtonMgr(): BookViewExButtonMgr | undefined {
    const last = this.bookList.items?.at(-1);
    return last instanceof BookOptionsItem ? last.optionView : undefined;
  }

  /** A finger on an option of the page: it may be about to scroll, so nothing is read on by it. */
  override _tdown(): void {}

  /** The reader taps the page, or beside it. */
  canvasClick(): void {
    if (this._core.isAllowClick && !this.bookList.isUpdateScroll) tapScene(this._core);
  }

  show_text(line: ShowText): void {
    this.addLine(line);
  }

  /** A line of this chapter, or of another one on the page. */
  addLine(line: ShowText, chapterId?: string): void {
    this.bookList.addData(new BookTalkData(line, chapterId));
  }

  show_cg(picture: ShowCG): void {
    this.bookList.addData(new BookCgData(picture));
  }

  show_aside(aside: ShowAside): void {
    this.bookList.addData(new BookAsideData(aside));
  }

  show_text_diff(choice: ShowTextDiff): void {
    const item = this.bookList.addData(new BookOptionsData(choice)) as BookOptionsItem;
    choice.addFinishCallBack(() => this.pastChoices.note(item));
  }

  /** Chapters are offered only until the reader goes there. */
  clear_diff(): void {
    if (this.diffButtonMgr?.eventData.isSwitchChapter) this.bookList.removeLast();
  }

  change_bg(background: ChangeBg): void {
    this.backGround.change_bg(background);
  }

  change_fg(foreground: ChangeForeground): void {
    this.foreGround.change_bg(foreground);
  }

  // Saves and previews

  save(): rebuilding.BookViewRecord {
    return rebuilding.save(this);
  }

  restore(record: rebuilding.BookSaveRecord, isEnd?: boolean, done?: () => void): Later<boolean> {
    return rebuilding.restore(this, record, isEnd, done);
  }

  renderRestore(screen: ScreenRecord, done?: () => void): void {
    rebuilding.renderRestore(this, screen, done);
  }

  standOn(): void {}
}

/** Paper as large as the screen. */
function sheet(colour: LookColour, strength = 1): LSprite {
  const paper = new LSprite();
  paper.drawRect(BookUIStatic.SCREEN_WIDTH, BookUIStatic.SCREEN_HEIGHT, colour);
  paper.alpha = strength;
  return paper;
}
