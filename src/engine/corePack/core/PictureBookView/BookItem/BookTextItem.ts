import { LAdaptText } from '../../../../root/LAdaptText';
import type { TextColor } from '../../../../root/LBaseText';
import { LSprite } from '../../../../root/LSprite';
import type { TermIntroductionList } from '../../../../root/TermIntroductionList';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import { isLight } from '../../../../utils/colour';
import type { VoicedEvent } from '../../cmdEvent/VoicedEvent';
import { BookListBaseItem } from '../BookList/BookListBaseItem';

const LINE_HEIGHT = 1.5;
/** Between two characters, in screen pixels. */
const FONT_SPACE = 2;
const UNSEEN = '#000000';
/** Texts have no ground: a shadow, or for dark ones a glow, keeps them readable over every picture. */
const SHADOW = { blur: 10, dark: [12, 10, 24, 255], light: [255, 252, 240, 255] };

/** An entry that is read on by a tap: a line, a narration, or an illustration with its caption. */
export abstract class BookTextItem extends BookListBaseItem {
  protected readonly _text = new LAdaptText();
  private _isDrawn = false;
  private _isFaded = false;
  private _isLoaded = false;
  private _isLeft = false;

  constructor(
    readonly cmd: VoicedEvent | undefined,
    private readonly _terms: TermIntroductionList,
  ) {
    super();
    this._text.lineHeight = LINE_HEIGHT;
    this._text.fontSpace = FONT_SPACE;
    this._text.oneLineDisableAlign = true;
    this._text.addEventListener(LAdaptText.SKIP_BLOCK, this._readOn, this);
  }

  /** The reader taps while this is the last entry: shows what comes next, or lets the story go on. */
  showAllText(): void {
    if (this._text.isRenderNextTalk()) this._readOn();
    else this._text.finishCurrentTalk();
  }

  override appear(): void {
    if (this.cmd && !this._isLeft) this.cmd.onTap = () => this.showAllText();
  }

  override leave(): void {
    this._isLeft = true;
    // Auto-play may have gone on before the end of a pause.
    this._text.showAllText();
  }

  /** Draws the text as far as its pauses let it; width in screen pixels, size in design pixels. */
  protected _write(text: string, fontSize: number, colour: TextColor, maxWidth: number): void {
    const { _text } = this;
    _text.setConfig(colour, Math.floor(fontSize * WindowStatic.BASE_RATIO_SCALE));
    _text.setShadow(
      SHADOW.blur * WindowStatic.BASE_RATIO_SCALE,
      isLight(colour) ? SHADOW.dark : SHADOW.light,
    );
    _text.maxWidth = maxWidth;
    _text.text = text;
    this._makeRoom();
    _text.drawText(() => {
      this._isDrawn = true;
      this._checkComplete();
    });
    this._terms.add(_text);
  }

  protected _fade(parts: readonly LSprite[] | readonly LAdaptText[], time: number): void {
    const [first, ...others] = parts;
    for (const part of others) part.fadeTo(1, this.paced(time));
    first.fadeTo(1, this.paced(time), () => {
      this._isFaded = true;
      this._checkComplete();
    });
  }

  /** Everything of the entry is in place. */
  protected _loaded(): void {
    this._isLoaded = true;
    this._checkComplete();
    this.dispatch(BookListBaseItem.ITEM_LOAD_COMPLETE);
  }

  /** Whether all of the entry is on show. */
  protected get _isComplete(): boolean {
    return this._isDrawn && this._isFaded && this._isLoaded;
  }

  protected _checkComplete(): void {
    if (this._isComplete && this.cmd && !this._isLeft && !NqCommon.isRealView) this.cmd.showComplete = true;
  }

  private _readOn(): void {
    this._text.clearSkipTimeout();
    if (!this.cmd || this._isLeft) return;
    this.cmd.showComplete = true;
    this.cmd.finish = true;
  }

  /** What a pause still holds back has its place on the page from the start. */
  private _makeRoom(): void {
    if (this._text.needHide) return;
    const room = new LSprite();
    room.drawRect(this._text.width, this._text.height, UNSEEN);
    room.visible = false;
    this._text.addChild(room);
  }
}
