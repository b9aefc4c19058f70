import { CoreType } from '../../../config/CoreType';
import { STATIC_RES } from '../../../resources/STATIC_RES';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { replaceVTX } from '../../../utils/textCodes';
import { UIData } from '../../file/UIData';
import { BaseView } from '../BaseView';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { SetVar } from '../cmdEvent/SetVar';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import type { SwitchChapter } from '../cmdEvent/SwitchChapter';
import type { SwitchChapterList } from '../cmdEvent/SwitchChapterList';
import type { VoicedEvent } from '../cmdEvent/VoicedEvent';
import { ExButtonViewMgr } from '../ExButton/ExButtonViewMgr';
import { OptionsWatch } from '../ExButton/OptionsWatch';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import type { Later, LivePreviewRecord, ViewManager } from '../ViewManager';
import { withPictures } from '../withPictures';
import { ArticleBody } from './ArticleBody';
import type { ArticleCore } from './ArticleCore';
import { ArticleEnd, type Jump } from './ArticleEnd';
import { ArticleFooter, WITHOUT_FOOTER } from './ArticleFooter';
import { ArticleHeader } from './ArticleHeader';
import * as rebuilding from './ArticleViewRestore';
import type { ArticleColour, ArticleExpression } from './articleLook';
import { restoreRealData } from './livePreview';
import { PageTour } from './PageTour';

// Colours for articles that don't name them
const INK = [0, 0, 0, 255];
const HEADINGS = '#262626';
const SENDER = [105, 164, 25, 255];

const TITLE = '文章标题';

/** What bars and margins leave to the list, in design pixels. */
const BESIDE_BODY = 420;
const BESIDE_BODY_WITHOUT_FOOTER = 300;
/** How far the list begins behind the header, in design pixels. */
const BEHIND_HEADER = 15;

/** Between the page and its options, in design pixels. */
const ABOVE_OPTIONS = 20;

/** Draw order of the pictures that lie above the page. */
const PICTURES_ON_TOP = 99;

const PAGE_EDGES = [1, 1, 1, 1];

/** The story has taken a step. */
const STEP = 'chapter_finish_article';

/**
 * A chapter as a post on a site: a page between two bars, which the reader scrolls. Whatever the chapter shows is
 * added and over at once; only its jumps wait until the reader leaves the page by the header.
 */
export class ArticleView extends withPictures(BaseView) implements ViewManager {
  readonly _core: ArticleCore;
  readonly body: ArticleBody;
  readonly end: ArticleEnd;
  private readonly _article: ArticleExpression;
  private readonly _page = new LSprite();
  private readonly _header: ArticleHeader;
  private readonly _exButtonMgr = new ExButtonViewMgr();
  /** Values up to this node came with a save of an older form. */
  countedTo: string | null = null;
  private readonly _tour = new PageTour(this);
  private _hasTitle = false;
  private _lastCmd: BaseEvent | null = null;
  private readonly _bodyHeight: number;
  private readonly _show = () => this.showPage();
  private readonly _options: OptionsWatch;

  constructor(canvas: LSprite, core: ArticleCore) {
    super();
    this._core = core;
    canvas.addChild(this);
    const article: ArticleExpression = core.chapter_expression ?? { s_id: CoreType.ARTICLE_CORE };
    this._article = article;
    PublicWatch.instance.observe.watch(STEP, this._show);
    this._options = new OptionsWatch(core, {
      begin: () => this._makeRoom(true),
      leave: () => this._makeRoom(false),
    });

    const { SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    const bottomStyle = article.bottomStyle ?? 1;
    const isOpen = Math.trunc(bottomStyle) === WITHOUT_FOOTER;
    this._header = new ArticleHeader(article);
    this._bodyHeight = SCREEN_HEIGHT - (isOpen ? BESIDE_BODY_WITHOUT_FOOTER : BESIDE_BODY) * BASE_RATIO_SCALE;
    this.body = new ArticleBody(this._bodyHeight);
    this.body.y = (this._header.fullHeight - BEHIND_HEADER * BASE_RATIO_SCALE) / SCREEN_HEIGHT;
    this.body.addEventListener(LSprite.DOWN, () => NqCommon.setQuickSkipEnd());
    this._exButtonMgr.page = this.body;
    this._page.visible = false;
    // The header lies above what is scrolled behind it.
    for (const part of [makeGround(), this.body, this._header, new ArticleFooter(bottomStyle)]) {
      this._page.addChild(part);
    }
    this.addChild(this._page);
    this.addChild(this._exButtonMgr);
    // They stand right above the footer, however tall the screen is.
    this._exButtonMgr.y = WindowStatic.BASE_RATIO_Y;
    const { uiTopContainer } = core.imageLayer;
    this.addChild(uiTopContainer);
    uiTopContainer.zIndex = PICTURES_ON_TOP;

    this.end = new ArticleEnd(core, this);
    this._header.backArea.addEventListener(LSprite.CLICK, this.leave, this);
    if (!this.chapterPicture) this.addTitle();
  }

  get viewCore(): ArticleCore {
    return this._core;
  }

  get diffButtonMgr(): ExButtonViewMgr {
    return this._exButtonMgr;
  }

  /** The picture with which the chapter opens; title and sender stand below it. */
  get chapterPicture(): string | undefined {
    return upper.chapterInfoList?.getChapterInfo(this._core.chapterId)?.chapterBgImage;
  }

  /** Whether the reader has the whole page before him, and hasn't left it. */
  get isRead(): boolean {
    return this._isWhole && !this._core.isHidden;
  }

  // The page

  showPage(): void {
    PublicWatch.instance.observe.removeWatch(STEP, this._show);
    this._page.visible = true;
  }

  addTitle(): void {
    const { title = TITLE, titleColor, author, authorNameColor } = this._article;
    this._hasTitle = true;
    this.body.addTitle(title, titleColor ?? HEADINGS);
    if (author) this.body.addSender(author, authorNameColor ?? SENDER);
  }

  clearPage(): void {
    this.body.clear();
    this._hasTitle = false;
  }

  /** The reader goes back out of the article. While something is still to come there is nothing to go on with. */
  leave(): void {
    if (NqCommon.isRealView || !this.isRead) return;
    this._header.backArea.mouseEnable = false;
    // It's saved that the page has been read.
    if (!this.end.hasJumps && this._lastCmd) this._lastCmd.finish = true;
    this.end.start();
  }

  /** Nobody else leaves the page in a recording. */
  followRecorder(): void {
    if (this._isWhole) this._tour.start();
    else this._exButtonMgr.followRecorder();
  }

  // What is told

  show_text(line: ShowText): void {
    const { dialogueNameColor, dialogueColor, showDialogueCover } = this._article;
    const head = Number(showDialogueCover) === 1 ? line.rolePic : null;
    this.body.addName(line.sid, line.roleImageName, dialogueNameColor ?? HEADINGS, head);
    this._write(line, dialogueColor);
    this._pass(line);
  }

  show_aside(aside: ShowAside): void {
    this._write(aside, this._article.asideColor);
    this._pass(aside);
  }

  show_cg(picture: ShowCG): void {
    if (picture.cgPic) this.body.addPicture(picture.sid, picture.cgPic);
    this._write(picture, this._article.asideColor, true);
    this._pass(picture);
  }

  /** The story waits for the picture. */
  change_bg(background: ChangeBg): void {
    const { bgSrc, sid } = background;
    if (bgSrc) {
      this.body.addPicture(sid, bgSrc, () => {
        if (!this._isDispose && !background.finish) this._pass(background);
      });
    }
    if (!this._hasTitle) this.addTitle();
    if (!bgSrc || this.isRestoring || NqCommon.isRealView) this._pass(background);
  }

  show_text_diff(choice: ShowTextDiff): void {
    this._exButtonMgr.show_text_diff(choice, UIData.coreUiData(CoreType.ARTICLE_CORE)!);
  }

  set_var(change: SetVar): void {
    if (this._isCounted()) change.finish = true;
    else change.init(true);
  }

  switch_chapter(jump: SwitchChapter): void {
    if (this.end.isLeaving) this._core.cmdMgr.jumpChapter(jump);
    else this._hold(jump);
  }

  switch_chapter_list(list: SwitchChapterList): void {
    if (this.end.isLeaving) this._core.cmdMgr.runSwitchChapterList(list);
    else this._hold(list);
  }

  // Saves and previews

  save(): { scrollViewY: number } {
    return { scrollViewY: this.body.srcollViewY };
  }

  restore(record: rebuilding.ArticleSaveRecord, isEnd?: boolean, done?: () => void): Later<boolean> {
    return rebuilding.restore(this, record, isEnd, done);
  }

  /** Shows a key frame as a small picture. */
  renderRestore(frame: ScreenRecord, done?: () => void): void {
    rebuilding.renderRestore(this, frame, done);
  }

  restoreRealData(request: LivePreviewRecord): void {
    restoreRealData(this, request);
  }

  update(): void {}

  override dispose(): void {
    if (this._isDispose) return;
    PublicWatch.instance.observe.removeWatch(STEP, this._show);
    this._options.end();
    super.dispose();
  }

  private get _isWhole(): boolean {
    return this._core.isWhole && !this.end.isLeaving;
  }

  /** The page ends above the options, so that all of it can be read. */
  private _makeRoom(hasOptions: boolean): void {
    const { SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    let height = this._bodyHeight;
    if (hasOptions) {
      const room = (this._exButtonMgr.optionsTop - this.body.y) * SCREEN_HEIGHT;
      height = Math.min(height, room - ABOVE_OPTIONS * BASE_RATIO_SCALE);
    }
    this.body.setHeight(height);
    // Once they have left, what follows the answer comes first.
    if (hasOptions) this.body.stayAt();
  }

  private _isCounted(): boolean {
    const { countedTo, _core: core } = this;
    if (countedTo && core.currentSid !== countedTo && core.getCmd(countedTo)?.isUsed) this.countedTo = null;
    return this.countedTo !== null;
  }

  private _write(command: BaseEvent, colour: ArticleColour = INK, isCaption = false): void {
    const text: string = command.argv.text ?? '';
    const { sid } = command;
    if (/\S/.test(text)) {
      this.body.addText(sid, replaceVTX(text, command.values, false), colour, isCaption);
    } else this.body.addBlankLines(sid, Math.max(text.split('\n').length - 1, 1));
  }

  /** What is on the page is over, and the story goes on in fast-forward. */
  private _pass(command: BaseEvent): void {
    this._lastCmd = command;
    this._arrive();
    // A voice holds its text, but nobody is to wait for the page.
    const { voiceEvent } = command as Partial<VoicedEvent>;
    if (voiceEvent) voiceEvent.play_finish.finish = true;
    command.finish = true;
  }

  private _hold(jump: Jump): void {
    this._arrive();
    if (NqCommon.isRealView) {
      jump.finish = true;
      return;
    }
    this.end.hold(jump);
    if (this.isRestoring || NqCommon.isStoreBack) return;
    // A recording takes the branches in the order in which they were written.
    if (upper.videoMgr?.isActive) this._tour.start();
    else this._core.passJump();
  }

  private _arrive(): void {
    if (!NqCommon.isQuickSkip && !this.isRestoring) NqCommon.isQuickSkip = true;
    if (!NqCommon.isRealView) return;
    this.showPage();
    this.body.srcollViewY = 0;
  }
}

function makeGround(): LSprite {
  const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
  const ground = new LSprite();
  ground.src = STATIC_RES.get('engine/文章模式图集/articleBackground.png');
  ground.sizeGrid(PAGE_EDGES, SCREEN_WIDTH, SCREEN_HEIGHT);
  // Dark texts can be read without the picture, too.
  ground.addEventListener(LSprite.LOAD_ERROR, () => ground.drawRect(SCREEN_WIDTH, SCREEN_HEIGHT, '#ffffff'));
  return ground;
}
