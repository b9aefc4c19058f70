import { HTTPURL } from '../../../config/HTTPURL';
import { down } from '../../../root/designPixels';
import { LAdaptText } from '../../../root/LAdaptText';
import { LCustomText } from '../../../root/LCustomText';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { type Insets, LSprite } from '../../../root/LSprite';
import type { LText } from '../../../root/LText';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { TextGround } from '../../../root/TextGround';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { filterVTX } from '../../../utils/textCodes';
import { type AtlasRect, UIData } from '../../file/UIData';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';
import type {
  LookColour,
  NameLimits,
  NameLook,
  SpeechBackLook,
  SpeechBoxesLook,
  SpeechTextLook,
} from './halfLook';
import { MsgAnimation } from './MsgAnimation';
import type { Portrait } from './Portrait';
import { isBlank, type SpeakerRecord } from './talkRecords';

const { TEXT, THIS_TEXT } = ShowShakeTargetEnum;

/** Codes that have no meaning in a name: all that places, hides or holds a text, and terms. */
const NO_NAME_CODES = ['#p', '#h', '#w', '#=', '#>', '#t'];

/** Design pixels by which names stand lower than the insets of their plate say. */
const NAME_DROP = 34;

/** Design pixels by which outlines and slanted letters may leave the text at its sides. */
const TEXT_MARGIN = 20;

/** What a back style may say in place of its box. */
type Styled = Extract<keyof SpeechTextLook, keyof SpeechBackLook>;

/**
 * What all speech boxes have in common: a text that types itself on a back, which takes the text's size first, a mask
 * over the edge where it has scrolled away, and a plate with the speaker's name.
 */
export abstract class SpeechBox<Look extends { pic_src?: string } = SpeechBoxesLook> extends MsgAnimation {
  protected readonly _look: Look;
  protected _textLableCustom!: LCustomText;
  protected _maskBack!: LSprite;
  protected _nameBack!: LSprite;
  protected _nameFiled!: LAdaptText | LText;
  /** Who speaks, in boxes that show him. */
  protected _portrait?: Portrait;

  /** The line on show; none while its pictures are being asked for. */
  protected _talkData: SpeakerRecord | null = null;
  protected _talkBackType = 0;
  /** The line is shown whole at once. */
  protected _isShowAll = false;
  /** The reader wants to see the rest. */
  protected _isCanShowAll = false;
  private _isLaidOut = false;
  private _hasMask = false;
  /** Those who wait for the end of the line. */
  private _resolves: (() => void)[] = [];
  private _autoSkipCallBack: (() => void) | null = null;

  /** Whether any line has been laid out yet, and the last shake that began before. */
  private _isLoadOver = false;
  private _earlyShake: ShakeRequest[] | null = null;

  constructor(
    core?: BaseCore | null,
    readonly termIntroductionList?: TermIntroductionList | null,
  ) {
    super(core);
    this._look = UIData.coreUiData(this.coreType) as unknown as Look;
    this._makeParts();
    this.setNameBackAtlas();
    this.setTalkBackAtlas();
    this.setMaskBackAtlas();
  }

  protected abstract get _talkUI(): SpeechTextLook;
  protected abstract get _backStyles(): readonly SpeechBackLook[];
  protected abstract get _nameUI(): NameLook;
  protected abstract get _nameLimits(): NameLimits;
  /** Frames in which the back takes the size of a new text. */
  protected abstract get _growFrames(): number;
  /** How far the whole box stands from its usual place for the current line, as a fraction of the screen. */
  abstract get posY(): number;

  /** Number of the back style; an absent one is 0. */
  set talkBackType(index: number | null | undefined) {
    this._talkBackType = Number(index) || 0;
  }

  /** Whether the box is there at all, whatever it shows. */
  set isOnStage(isThere: boolean) {
    this._headGroup!.visible = isThere;
  }

  /** Called when the line that comes has gone on by itself; the one before doesn't do so any more. */
  setAutoSkipCallBack(callback: (() => void) | null): void {
    this._textLableCustom.clearSkipTimeout();
    this._autoSkipCallBack = callback;
  }

  /** The reader taps before the line is complete. */
  showAllText(): void {
    this._isCanShowAll = true;
  }

  /** Something else has taken the line's place: whatever is still to come of it stays away. */
  dropLine(): void {
    this._talkData = null;
    this._resolves = [];
    this._textBack.updateGridToDispose();
    this._textLableCustom.text = '';
  }

  isRenderNextTalk(): boolean {
    return this._textLableCustom.isRenderNextTalk();
  }

  finishCurrentTalk(): void {
    this._textLableCustom.finishCurrentTalk();
  }

  override dispose(): void {
    if (this._isDispose) return;
    const shakes = ShakeTool.getInstance();
    shakes.removeTarget(this.addShakeTarget, this);
    for (const part of this._headGroup?.childList ?? []) shakes.removeShakeByTarget(part);
    super.dispose();
  }

  // Building

  protected _makeParts(): void {
    const group = new LSprite();
    this._headGroup = group;
    this.addChild(group);
    this._textBack = new TextGround(() => this._styled('font_color'));
    this._textLableCustom = new LCustomText();
    this._textLableCustom.isCalculateFontNum = true;
    this._maskBack = new LSprite();
    this._maskBack.visible = false;
    this._nameBack = new TextGround(() => this._nameUI.font_color);
    this._nameFiled = this._makeName();
    for (const picture of [this._textBack, this._maskBack, this._nameBack]) {
      picture.scale = WindowStatic.BASE_RATIO_SCALE;
    }
    // A picture that can't be loaded must not hold the line.
    for (const picture of [this._textBack, this._nameBack]) this._watchLoad(picture);
    this._textLableCustom.addEventListener(LCustomText.SKIP_BLOCK, this._goOn, this);
    this.addEventListener(LSprite.ENTER_FREAM, this._updateText, this);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShakeTarget, this);
  }

  protected _makeName(): LAdaptText | LText {
    const name = new LAdaptText();
    name.disableEffect(NO_NAME_CODES);
    return name;
  }

  /** The portrait's pictures hold the line, too. */
  protected _watchPortrait({ frame, head }: Portrait): void {
    // The line may have been laid out with the picture that was asked for before.
    head.addEventListener(LSprite.LOAD_COMPLETE, () => {
      if (frame.visible) this._placeSpeaker();
    });
    for (const picture of [frame, head]) this._watchLoad(picture);
  }

  private _watchLoad(picture: LSprite): void {
    picture.addEventListener(LSprite.LOAD_COMPLETE, this.loadAllComplete, this);
    picture.addEventListener(LSprite.LOAD_ERROR, this.loadAllComplete, this);
  }

  // Pictures

  /** The back of the current style; it keeps its size until a line is laid out. */
  setTalkBackAtlas(): void {
    this._textBack.setSizeGridArray(this._backInsets);
    this._cut(this._textBack, this._backStyle.src);
  }

  setMaskBackAtlas(): void {
    this._cut(this._maskBack, this._backStyle.talk_mask);
  }

  setNameBackAtlas(): void {
    this._cut(this._nameBack, this._nameUI.src);
  }

  /** Shows a rectangle of the mode's atlas. */
  protected _cut(picture: LSprite, { x, y, w, h }: AtlasRect): void {
    picture.setAtlas(HTTPURL.CDN_URL + this._look.pic_src, [x, y, w, h]);
  }

  /** A style that the description lacks is the first one. */
  protected get _backStyle(): SpeechBackLook {
    const styles = this._backStyles;
    return styles[this._talkBackType] ?? styles[0];
  }

  /** What the back style says, or the box where the style has nothing, or 0. */
  protected _styled<Key extends Styled>(key: Key): SpeechTextLook[Key] {
    const own = this._backStyle[key];
    const isGiven = Array.isArray(own) ? own.length > 0 : Boolean(own);
    return isGiven ? (own as SpeechTextLook[Key]) : this._talkUI[key];
  }

  protected get _backInsets(): Insets {
    return this._styled('size_grid_group');
  }

  protected get _plateInsets(): Insets {
    const insets = [...this._nameUI.size_grid_group];
    WindowStatic.resetSizeGridGroup(insets);
    return insets;
  }

  // A line

  /** Begins a line; the result comes when its text is shown whole. */
  protected _begin(record: SpeakerRecord, showAll: boolean): Promise<void> {
    // Pictures that are there answer at once, and must not lay out half a line.
    this._talkData = null;
    this._isLaidOut = false;
    this._isShowAll = showAll;
    this._isCanShowAll = false;
    this._textBack.updateGridToDispose();
    this._textLableCustom.text = this._textOf(record);
    this._nameFiled.text = record.name ?? '';
    this.setTalkBackAtlas();
    this.setMaskBackAtlas();
    this._loadSpeaker(record);
    this._talkData = record;
    const end = new Promise<void>(resolve => this._resolves.push(resolve));
    this.loadAllComplete();
    return end;
  }

  /** A text of codes alone has nothing to wait for. */
  protected _textOf({ text }: SpeakerRecord): string {
    return text && !isBlank(filterVTX(text)) ? text : '';
  }

  /** Asks for pictures of the speaker's own. */
  protected _loadSpeaker(record: SpeakerRecord): void {
    this._portrait?.show(record);
  }

  /** Lays the line out as soon as all its pictures are there, or have failed. */
  protected loadAllComplete(): void {
    if (!this._talkData || this._isLaidOut || !this._isLoaded()) return;
    this._isLaidOut = true;
    this.setTextInfo();
    this._showParts(!this._textLableCustom.needHide);
    const hasName = Boolean(this._nameFiled.text);
    for (const part of [this._nameBack, this._nameFiled]) part.visible = hasName;
    this.setTextBackInfo();
    this._placeSpeaker();
    this.setNameInfo();
    this._isLoadOver = true;
    if (this._earlyShake) this.addShakeTarget(this._earlyShake);
    this._earlyShake = null;
    this._headGroup!.y = this.posY;
  }

  protected _isLoaded(): boolean {
    const isThere = this._portrait?.isLoaded ?? true;
    return isThere && this._textBack.loadComplete && this._nameBack.loadComplete;
  }

  /** Shows what belongs to a line beside the speaker's name, with or without a text. */
  protected abstract _showParts(hasText: boolean): void;

  protected _placeSpeaker(): void {}

  /** Once per frame: the mask follows the text, and the rest of the text comes when somebody wants it. */
  private _updateText(): void {
    const text = this._textLableCustom;
    this._maskBack.visible = this._hasMask && text.visible && text.viewPortY() < 0;
    if (!this._isLaidOut || this._resolves.length === 0) return;
    if (this._isShowAll || this.isAtOnce) this._isCanShowAll = true;
    if (!this._isCanShowAll) return;
    this._isCanShowAll = this._passesTapMarks;
    text.showAllText(this._endLine, this);
  }

  /** Whether one tap shows all of a text, also what waits for further taps. */
  protected get _passesTapMarks(): boolean {
    return true;
  }

  /** The back has its size: the text begins. */
  protected _startText(): void {
    this._makeWay();
    this._textLableCustom.startRunText(this._endLine, this);
    this.termIntroductionList?.add(this._textLableCustom);
    if (NqCommon.isRealView) this._endLine();
  }

  protected _endLine(): void {
    const resolves = this._resolves;
    this._resolves = [];
    this._isCanShowAll = false;
    for (const resolve of resolves) resolve();
  }

  /** The line goes on by itself. */
  protected _goOn(): void {
    this._endLine();
    this._autoSkipCallBack?.();
  }

  // Layout: places and sizes are design pixels

  protected setTextInfo(): void {
    const [top, , left] = this._styled('talk_text_area');
    this._textLableCustom.innerX = this._styled('x') + left;
    this._textLableCustom.innerY = this._styled('y') + top;
    const width = this._styled('max_width');
    this._setFont(this._talkUI.font_size, this._styled('font_color'), width, this._styled('max_height'));
  }

  /** Takes the greatest width and height of the text. */
  protected _setFont(size: number, colour: LookColour, width: number, height: number): void {
    const { line_spacing, text_space, speed } = this._talkUI;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const pixels = Math.ceil(size * scale);
    const space = Math.floor(((text_space - 100) / 100) * pixels);
    // One pixel more for an underline.
    const room = height * scale + 1;
    this._textLableCustom.setConfig(colour, pixels, line_spacing / 100, space, speed, width * scale, room);
  }

  protected setTextBackInfo(): void {
    const [top, bottom, left, right] = this._styled('talk_text_area');
    this._textBack.innerX = this._styled('x');
    this._textBack.innerY = this._styled('y');
    const width = this._textWidth + left + right;
    this._setMask(width);
    this._growBack(width, this._textHeight + top + bottom);
  }

  /** Gives the back its new size, and then lets the text begin. */
  protected _growBack(width: number, height: number): void {
    const isAtOnce = this._isShowAll || this.isAtOnce;
    if (isAtOnce) this._textLableCustom.showAllText();
    const frames = isAtOnce ? 0 : this._growFrames;
    this._textBack.sizeGridTo(this._backInsets, width, height, frames, () => this._startText());
  }

  /** The back only follows texts that nearly fill a line; under shorter ones it has its full width. */
  protected get _textWidth(): number {
    const { textWidth, maxWidth } = this._textLableCustom;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const isShort = textWidth < maxWidth - Math.ceil(this._talkUI.font_size * scale);
    return (isShort ? maxWidth : textWidth) / scale;
  }

  /** The height of the text that can be seen at a time. */
  protected get _textHeight(): number {
    return this._textLableCustom.viewPortTextHeight() / WindowStatic.BASE_RATIO_SCALE;
  }

  private _setMask(backWidth: number): void {
    const { maxHeight, textHeight } = this._textLableCustom;
    this._hasMask = textHeight > maxHeight;
    if (!this._hasMask) return;
    const { mask_x, mask_y, mask_size_grid_group, talk_mask } = this._backStyle;
    const [, , left, right] = this._styled('talk_text_area');
    // Beside the text the portrait may stand.
    const start = Math.max(mask_x, left - TEXT_MARGIN);
    const end = backWidth - Math.max(mask_x, right - TEXT_MARGIN);
    this._maskBack.innerX = this._styled('x') + start;
    this._maskBack.innerY = this._styled('y') + mask_y + this._maskDrop;
    this._maskBack.sizeGrid(mask_size_grid_group, end - start, talk_mask.h);
  }

  /** How much lower the mask stands than its style says. */
  protected get _maskDrop(): number {
    return 0;
  }

  protected setNameInfo(): void {
    const { y, src, font_size } = this._nameUI;
    this._setName(font_size, y, src.h, NAME_DROP);
  }

  /** The left edge of a plate of this width. */
  protected _plateX(_width: number): number {
    return this._nameUI.x;
  }

  /**
   * Draws name and plate. Without a height of its own the plate takes that of the name; `drop` is how much lower the
   * name stands than the plate's insets say.
   */
  protected _setName(fontSize: number, y: number, ownHeight: number | null, drop: number): void {
    const name = this._nameFiled;
    const [top, bottom, left, right] = this._nameUI.talk_text_area;
    this._fitName(fontSize);
    const { BASE_RATIO_SCALE: scale } = WindowStatic;
    const width = name.width / scale;
    const room = Math.max(width, this._nameLimits.min_width ?? 0);
    // Further lines have the plate grow upwards, away from the text.
    const more = Math.max(name.height - name.textSize * name.lineHeight, 0) / scale;
    const height = ownHeight === null ? name.height / scale + top + bottom : ownHeight + more;
    const x = this._plateX(left + room + right);
    this._nameBack.innerX = x;
    this._nameBack.innerY = y - more;
    this._nameBack.sizeGrid(this._plateInsets, left + room + right, height);
    name.innerX = x + left + (room - width) / 2;
    name.innerY = y - more + (height - top - bottom + drop - name.textSize / scale - more) / 2;
    if (name instanceof LAdaptText) name.showAllText();
  }

  /** Draws a long name smaller. */
  private _fitName(fontSize: number): void {
    const name = this._nameFiled;
    const { BASE_RATIO_SCALE: scale } = WindowStatic;
    const widest = (this._nameLimits.max_width || Number.POSITIVE_INFINITY) * scale;
    name.textColor = copyOf(this._nameUI.font_color);
    let size = Math.ceil(fontSize * scale);
    name.textSize = size;
    while (size > 1 && name.width > widest) name.textSize = --size;
  }

  /** How far the back is from ending at the menu button, as a fraction of the screen. */
  protected get _wayToMenu(): number {
    const menu = UIData.new_pannel?.logo_button;
    if (!menu) return 0;
    const [top, bottom] = this._styled('talk_text_area');
    const end = this._styled('y') + this._textHeight + top + bottom;
    return down(menu.button.y - end) + WindowStatic.BASE_RATIO_Y;
  }

  // Shakes

  /** The parts that a shake of these targets takes along. */
  protected abstract _shakenParts(targets: readonly number[]): LDisplayObject[];

  protected _shakesText(targets: readonly number[]): boolean {
    return targets.includes(TEXT) || targets.includes(THIS_TEXT);
  }

  addShakeTarget(requests: ShakeRequest[]): void {
    if (!this._isLoadOver) {
      this._earlyShake = requests;
      return;
    }
    const [{ sid, targetArr }] = requests;
    const parts = this._shakenParts(targetArr);
    if (parts.length > 0) ShakeTool.getInstance().addTarget(parts, sid);
  }
}

/** Labels add what a colour lacks to the list that they get. */
function copyOf(colour: LookColour): string | number[] {
  return typeof colour === 'string' ? colour : [...colour];
}
