import { STATIC_RES } from '../../../resources/STATIC_RES';
import { actAnew } from '../../../root/actAnew';
import { down } from '../../../root/designPixels';
import { LCustomText } from '../../../root/LCustomText';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { ReplayViewData } from '../../data/ReplayViewData';
import type { BaseCore } from '../BaseCore';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import { fillText } from '../dispatch/storyText';
import { WIDE_BAND_END, WIDE_BAND_OPACITY, WIDE_FONT_SIZE, wideTextWidth } from '../HalfCoreView/wideLayout';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';
import type { BandLook } from './bandLook';

/** The band's picture has this many pixels each way. */
const BAND_PICTURE = 10;
const BAND_ALPHA = 0.8;
/** Pixels from one character to the next. */
const LETTER_SPACE = 3;
/** Milliseconds from one character to the next. */
const TYPING_SPEED = 20;
/** From the last character to the moment when the text counts as shown, in milliseconds. */
const SHOWN_DELAY = 200;

/** From a band to the options below it, in design pixels. */
const OPTIONS_GAP = 12;

/** Where a band stands: `text_pos` of its command. */
export const BandPosition = { MIDDLE: 0, TOP: 1, BOTTOM: 2, BELOW_MIDDLE: 3 } as const;

/** A text on a band as saves keep it: its node, and whether there was nothing to read. */
export interface SavedBand {
  sid?: string | null;
  hideMsg?: boolean;
}

/**
 * Types a text on a band across the screen: what illustrations and narrations have in common. The first tap shows the
 * text whole, the second ends the command.
 */
export abstract class BandOverlay<Command extends ShowAside | ShowCG> extends LSprite {
  /** The text is shown whole: the next tap ends the command. */
  isEnd = false;
  /** The band is gone or stands elsewhere: the next text gets its place at once. */
  isOut = true;
  /** The band takes the height of the next text. */
  isOpeningBg = false;
  bgFade = BAND_ALPHA;
  currentCmd: Command | null = null;
  readonly textBg = new LSprite();
  readonly text: LCustomText;

  protected _isShow = false;
  /** Room above and below the text on its band, in screen pixels. */
  protected readonly _topDiff: number;
  protected readonly _isWide = NqCommon.isSpecialShowShowUI;
  /** Where the options begin that have come with this text, as a fraction of the screen. */
  private _optionsTop: number | null = null;
  private _framesLeft = 0;
  /** The text is on its way: fast-forward must hurry it. */
  private _isTyping = false;
  /** How many texts there have been. */
  private _texts = 0;

  /** Lies on top of the container. */
  constructor(
    container: LDisplayObject,
    protected readonly _uidata: BandLook,
    private readonly _scaleFrame: number,
    protected readonly termIntroductionList?: TermIntroductionList | null,
  ) {
    super();
    this._topDiff = _uidata.area.top * WindowStatic.BASE_RATIO_SCALE;
    container.addChild(this);
    this.text = this._makeText();
    for (const part of [this.textBg, this.text]) {
      part.alpha = 0;
      this.addChild(part);
    }
    this.textBg.scaleX = WindowStatic.SCREEN_WIDTH / BAND_PICTURE;
    this.textBg.src = STATIC_RES.get('engine/img/hehe/cgTextBgV2.png');
    this.text.addEventListener(LCustomText.SKIP_BLOCK, this.click, this);
    this.addEventListener(LSprite.ENTER_FREAM, this._onFrame, this);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShake, this);
  }

  /** Whether a command is on show; only then do taps count. */
  get isShow(): boolean {
    return this._isShow;
  }

  /** Shows the command of a saved place again, with its text whole. */
  restore(record: SavedBand | null | undefined, core: BaseCore): void {
    const node = record?.sid ? core.getCmd(record.sid) : null;
    const command = node?.core?.[0] as Command | undefined;
    if (!command) return;
    fillText(command);
    if (!record?.hideMsg) ReplayViewData.instance.addReplayItem(command.text, command);
    this._show(command);
    SALInterface.SAL_setTimeout(
      this._whileShown(() => this.QuickEvent(false)),
      this._restoreDelay,
    );
  }

  /** The reader taps the scene while the command is the current one. */
  cavasClick(): void {
    if (!this._isShow || this.isOpeningBg) return;
    if (this.isEnd) {
      this.click();
      return;
    }
    if (!this.currentCmd || this.currentCmd.finish) return;
    const shown = () => this._haveShown(false);
    if (this.text.isRenderNextTalk()) this.text.showAllText(shown);
    else this.text.finishCurrentTalk(shown);
  }

  /** Ends the command, if its text is shown whole. */
  override click(): void {
    if (!this.isEnd || !this.currentCmd) return;
    this.isEnd = false;
    this.currentCmd.finish = true;
  }

  /** Shows the whole text at once, and with `finishing` ends the command. */
  QuickEvent(finishing = true): void {
    if (this._isDispose) return;
    if (this.isOpeningBg) this._placeAtOnce();
    this.text.showAllText(() => this._haveShown(finishing));
  }

  /** The text has been typed. */
  OverText(): void {
    this._isTyping = false;
    this.isEnd = true;
    this._fitBand();
    const shown = this._whileShown(() => {
      this.currentCmd!.showComplete = true;
    });
    if (this.isAtOnce) shown();
    else SALInterface.SAL_setTimeout(shown, SHOWN_DELAY);
  }

  /**
   * Options come, which begin at this height: the reader still reads the text, so it rises above them. Answers what it
   * takes there, in screen pixels. After a load the options may be there first: the text gets its place above them now.
   */
  standAbove(optionsTop: number, time: number): number {
    const isComing = this._isComing;
    if (!(this._isShow || isComing) || !this.textBg.visible) return 0;
    if (isComing) this._fitBand();
    const before = this.textBg.y;
    this._optionsTop = optionsTop;
    this._placeBand();
    const { y } = this.textBg;
    if (y === before) return 0;
    if (!isComing) this._glideFrom(before, time);
    return (optionsTop - y) * WindowStatic.SCREEN_HEIGHT;
  }

  /** The options leave: a text that stays comes down again. */
  comeDown(time: number): void {
    if (this._optionsTop === null) return;
    this._optionsTop = null;
    if (!this._isShow) return;
    const before = this.textBg.y;
    this._placeBand();
    this._glideFrom(before, time);
  }

  /** Gives the parts that a shake takes along to it. */
  abstract addShake(requests: readonly ShakeRequest[]): void;

  override dispose(): void {
    if (this._isDispose) return;
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    super.dispose();
  }

  /** Shows a command, whatever its kind. */
  protected abstract _show(command: Command): void;

  /** Milliseconds from the restore of a save to the whole text: what follows a child chapter must not flash. */
  protected abstract get _restoreDelay(): number;

  /** Whether a text will be there that isn't on show yet. */
  protected get _isComing(): boolean {
    return false;
  }

  /** `BandPosition` of the current command; a command without one leaves the band where it is. */
  protected get _position(): number | undefined {
    return this._positionOf(this.currentCmd);
  }

  /** The band's height as a fraction of the screen's. */
  protected get _bandHeight(): number {
    return (BAND_PICTURE * this.textBg.scaleY) / WindowStatic.SCREEN_HEIGHT;
  }

  /** Takes a command's text. One without anything to see counts as shown, one of codes alone when they have run. */
  protected _takeText(command: Command): void {
    if (this.currentCmd && this._positionOf(this.currentCmd) !== this._positionOf(command)) this.isOut = true;
    if (this._optionsTop !== null) this.isOut = true;
    this._optionsTop = null;
    this.currentCmd = command;
    this._texts++;
    command.onTap = () => this.cavasClick();
    this.isEnd = false;
    this.isOpeningBg = false;
    this._isTyping = false;
    this.bgFade = this._isWide ? WIDE_BAND_OPACITY : BAND_ALPHA;
    if (command.hide_text_bg) this.bgFade = 0;
    this.text.maxHeight = this._greatestHeight;
    this.text.text = command.text;
    this.textBg.visible = !this.text.needHide;
    const isOnlyCodes = command.text.trim() !== '' && command.filterSpecialText.trim() === '';
    if (!this.text.needHide || isOnlyCodes) return;
    this.isEnd = true;
    command.showComplete = true;
  }

  /** Gives the band its height, at once or step by step, and begins to type. */
  protected _open(): void {
    if (this.isOut || this.isAtOnce) {
      this._placeAtOnce();
      if (this.isRestoring) {
        this.currentCmd!.showComplete = true;
        this.QuickEvent(false);
      } else if (this.isAtOnce) {
        this._isTyping = true;
        this.QuickEvent();
      } else this._type();
    } else this.setScaleY();
    this.isOut = false;
  }

  /** Has the band grow or shrink from the last text's height to the next one's. */
  protected setScaleY(): void {
    this.text.visible = false;
    this.isOpeningBg = true;
    this._framesLeft = this._scaleFrame;
  }

  protected _type(): void {
    this._isTyping = true;
    this.text.startRunText(this.OverText, this);
  }

  /** Gives the band the height of its text, and both their place. */
  protected _fitBand(): void {
    this.textBg.scaleY = this._fittingScale;
    this._placeBand();
  }

  /** In screen pixels. */
  protected get _greatestHeight(): number {
    const height = this._uidata.max_height * WindowStatic.BASE_RATIO_SCALE;
    return this._position === BandPosition.BELOW_MIDDLE ? height / 2 : height;
  }

  protected _fadeBand(time: number): void {
    this._isShow = false;
    this.isOut = true;
    actAnew(this.textBg, end => this.textBg.fadeTo(0, time, end));
    const hide = () => {
      // Its terms must not answer taps any more.
      if (this.isOut) this.text.visible = false;
    };
    actAnew(this.text, end => this.text.fadeTo(0, time, end), hide);
  }

  /** The band comes up in so many milliseconds, under a text that is there already. The last one may still be leaving. */
  protected _comeUp(time: number): void {
    actAnew(this.text, end => this.text.fadeTo(1, 1, end));
    actAnew(this.textBg, end => this.textBg.fadeTo(this.bgFade, time, end));
  }

  /** The wide layout has one place for all bands. */
  private _positionOf(command: Command | null): number | undefined {
    return this._isWide ? BandPosition.BOTTOM : command?.text_pos;
  }

  private get _fittingScale(): number {
    return (this.text.viewPortTextHeight() + 2 * this._topDiff) / BAND_PICTURE;
  }

  /** A callback that does nothing once another text has come. */
  private _whileShown(callback: () => void): () => void {
    const text = this._texts;
    return () => {
      if (!this._isDispose && text === this._texts) callback();
    };
  }

  private _placeAtOnce(): void {
    this.isOpeningBg = false;
    this._fitBand();
    this.text.visible = true;
  }

  private _placeBand(): void {
    const { top, middle, bottom } = this._uidata.pos_y;
    const height = this._bandHeight;
    const position = this._position;
    if (position === BandPosition.MIDDLE) this.textBg.y = middle - height / 2;
    else if (position === BandPosition.TOP) this.textBg.y = top;
    else if (position === BandPosition.BOTTOM)
      this.textBg.y = (this._isWide ? WIDE_BAND_END : bottom) - height;
    else if (position === BandPosition.BELOW_MIDDLE) this.textBg.y = middle;
    this._avoidOptions(height);
    this.text.y = this.textBg.y + this._topDiff / WindowStatic.SCREEN_HEIGHT;
  }

  private _avoidOptions(height: number): void {
    const { textBg, _optionsTop: top } = this;
    if (top === null || textBg.y + height <= top) return;
    const gap = down(OPTIONS_GAP);
    textBg.y = Math.max(top - gap - height, 0);
  }

  /** The text has got another place: it moves there from this height, in milliseconds. */
  private _glideFrom(before: number, time: number): void {
    const way = this.textBg.y - before;
    const glide = this.paced(time);
    for (const part of [this.textBg, this.text]) {
      const { x, y } = part;
      if (glide > 0) part.y = y - way;
      part.moveTo(x, y, glide);
    }
  }

  private _onFrame(): void {
    if (this._isShow && (this._isTyping || this.isOpeningBg) && this.isAtOnce)
      this.QuickEvent(!this.isRestoring);
    else if (this.isOpeningBg) this._grow();
  }

  private _grow(): void {
    if (this._framesLeft < 1) {
      this.isOpeningBg = false;
      this.text.visible = true;
      this._type();
      return;
    }
    this.textBg.scaleY += (this._fittingScale - this.textBg.scaleY) / this._framesLeft;
    this._framesLeft--;
    this._placeBand();
  }

  private _haveShown(finishing: boolean): void {
    if (!this.currentCmd) return;
    this._isTyping = false;
    this.isEnd = true;
    this.currentCmd.showComplete = true;
    if (finishing) this.click();
  }

  private _makeText(): LCustomText {
    const { font_color, font_size, line_space, max_width, max_height } = this._uidata;
    const { BASE_RATIO_SCALE: scale, SCREEN_WIDTH } = WindowStatic;
    const size = this._isWide ? WIDE_FONT_SIZE * scale : Math.floor(font_size * scale);
    const width = (this._isWide ? wideTextWidth() : max_width) * scale;
    const text = new LCustomText(
      '',
      font_color,
      size,
      line_space / 100,
      LETTER_SPACE,
      TYPING_SPEED,
      width,
      max_height * scale,
    );
    text.isCalculateFontNum = true;
    text.x = (SCREEN_WIDTH - width) / 2 / SCREEN_WIDTH;
    return text;
  }
}
