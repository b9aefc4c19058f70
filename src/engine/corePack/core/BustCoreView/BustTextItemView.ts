import { down } from '../../../root/designPixels';
import type { LDisplayObject, Point } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { get_scale } from '../../../utils/misc';
import { NqModel } from '../../NqModel';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import type { MainNameLook, NameLimits, SpeechBackLook } from '../HalfCoreView/halfLook';
import { PortraitBox } from '../HalfCoreView/PortraitBox';
import type { SpeakerRecord } from '../HalfCoreView/talkRecords';
import type { BubbleLook, BustLook, PortraitLook } from './bustLook';
import { bustMoves } from './bustMoves';
import { Side } from './speakerSides';

/** How far beside his place a speaker waits, in widths of the screen; in recordings he comes from close by. */
const OUTSIDE = 1;
const CLOSE_BY = 0.2;

/** The height from which the bubble of a new speaker grows, in design pixels. */
const LOW_BUBBLE = 80;

/** How much lower masks stand than their styles say, in design pixels. */
const MASK_DROP = 20;

/** Where lines put the speaker: usual place, head at the top of the screen, bubble above the menu button. */
const AT_TOP = 1;
const AT_MENU = 2;

/** What later lines keep of a bubble's style, until another one says otherwise. */
const KEPT = ['talk_text_area', 'x', 'y', 'max_width', 'max_height'] as const;

interface Line {
  readonly record: SpeakerRecord;
  /** Called when the line is shown whole. */
  readonly shown: () => void;
}

/** One of the two speakers of a bust screen, with portrait, name and bubble. He slides in from his side. */
export class BustTextItemView extends PortraitBox<BustLook> {
  /** Portrait and frame; its origin is the foot of the portrait. */
  protected _portrait!: LSprite;
  /** What the speaker says, or is about to say. */
  private _line: Line | null = null;
  private _isAwaited = false;
  private _isIn = false;
  private _hasArrived = false;
  private _isTyping = false;

  constructor(
    readonly side: Side,
    core: BaseCore,
    terms?: TermIntroductionList | null,
  ) {
    super(core, terms);
    this._headGroup!.x = this._outX;
  }

  /** Whether he stands in his place: what slides in can't be read yet. */
  get hasArrived(): boolean {
    return this._hasArrived;
  }

  /** Comes in with a line, or goes on with it. */
  talk(record: SpeakerRecord, shown: () => void): void {
    this._line = { record, shown };
    this._isAwaited = true;
    this._isTyping = false;
    super._loadSpeaker(record);
    this.loadAllComplete();
  }

  /** The reader taps: the rest comes, up to where the text waits for a tap. Nobody has seen what isn't begun. */
  override showAllText(): void {
    if (this._isTyping) this._textLableCustom.finishCurrentTalk(() => this._endLine());
  }

  /** Leaves; what he was about to say stays unsaid. */
  leave(): void {
    const group = this._headGroup!;
    this._line = null;
    this._isAwaited = false;
    this._isTyping = false;
    this._isIn = false;
    this._hasArrived = false;
    this.dropLine();
    for (const part of this._said) part.visible = false;
    const { fadeOutTime, fadeOutQuickTime } = this._look.animation;
    group.moveTo(this._outX, group.y, this._moveTime(fadeOutTime, fadeOutQuickTime), () => {
      if (!this._isIn) group.visible = false;
    });
  }

  get posY(): number {
    const position = this._talkData?.text_pos;
    if (position === AT_TOP) return this._headHeight * this._portrait.scaleY - this._footY;
    return position === AT_MENU ? this._wayToMenu : 0;
  }

  protected get _talkUI(): BubbleLook {
    return this._look.role.main_talk;
  }

  protected get _backStyles(): readonly SpeechBackLook[] {
    return this._talkUI.back_srcs;
  }

  protected get _nameUI(): MainNameLook {
    return this._look.role.main_name;
  }

  protected get _nameLimits(): NameLimits {
    const { min_width = 0, max_width, talk_text_area } = this._nameUI;
    const [, , left, right] = talk_text_area;
    return { min_width: min_width - left - right, max_width };
  }

  protected get _portraitUI(): PortraitLook {
    return this._look.role.main_role_box;
  }

  protected get _growFrames(): number {
    return this._look.animation.talkBgGridAni;
  }

  /** What the emotion bubble hangs on. */
  protected get _bubbleParent(): LDisplayObject {
    return this._headGroup!;
  }

  protected override _makeParts(): void {
    super._makeParts();
    this._portrait = new LSprite();
    this._portrait.addChild(this._headBack);
    this._portrait.addChild(this._head);
    const { _portrait, _nameBack, _textBack, _nameFiled, _textLableCustom, _maskBack } = this;
    const group = this._headGroup!;
    for (const part of [_portrait, _nameBack, _textBack, _nameFiled, _textLableCustom, _maskBack]) {
      group.addChild(part);
    }
    // The dialogue as a whole stands in the design area.
    for (const part of [...group.childList, ...this._portrait.childList]) part.isUseInnerDiff = false;
    group.visible = false;
  }

  /** The pictures are asked for before the line begins: until they are there, the last one can still be read. */
  protected override _loadSpeaker(): void {}

  protected override loadAllComplete(): void {
    const line = this._line;
    if (!line || !this._isAwaited) {
      super.loadAllComplete();
      return;
    }
    // A new frame has lost its anchor.
    this._placeSpeaker();
    if (!this._isLoaded()) return;
    this._isAwaited = false;
    const time = this._entryTime;
    const speak = () => {
      if (!this._isDispose && line === this._line) this._speak(line);
    };
    if (time > 0) SALInterface.SAL_setTimeout(speak, time);
    else speak();
  }

  protected override _startText(): void {
    this._isTyping = true;
    if (!this._isIn) this._enter();
    else if (this.y !== 0 && !this._hasButtons) this._fadeItemPos();
    super._startText();
  }

  protected override _growBack(width: number, height: number): void {
    if (!this._isIn) this._textBack.sizeGrid(this._backInsets, width, LOW_BUBBLE);
    super._growBack(width, height);
  }

  /** The bubble follows its text. */
  protected override get _textWidth(): number {
    const [, , left, right] = this._styled('talk_text_area');
    const width = this._textLableCustom.textWidth / WindowStatic.BASE_RATIO_SCALE;
    return Math.max(width, this._talkUI.min_width - left - right);
  }

  protected override get _maskDrop(): number {
    return MASK_DROP;
  }

  /** Where the portrait stands: its lower outer corner, in design pixels. */
  protected get _foot(): Point {
    const { head_x: x, head_y: y } = this._portraitUI;
    return { x: this.side === Side.RIGHT ? WindowStatic.BASE_UI_WIDTH - x : x, y };
  }

  protected get _plateOpacity(): number {
    return 1;
  }

  protected get _zoom(): number {
    return this._portraitUI.head_zoom;
  }

  protected _showParts(hasText: boolean): void {
    const hasName = Boolean(this._nameFiled.text);
    this._nameBack.visible = hasName;
    this._nameFiled.visible = hasName;
    this._textBack.visible = hasText;
    this._textLableCustom.visible = hasText;
  }

  protected override _placeSpeaker(): void {
    const { back_x, back_y, head_x, head_y, head_anchor_y } = this._portraitUI;
    const isRight = this.side === Side.RIGHT;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const foot = this._foot;
    this._portrait.innerX = foot.x;
    this._portrait.innerY = foot.y;
    // Roles look to the left by themselves.
    this._head.setAnchor(this.side, 1);
    this._head.mirrorType = isRight ? 0 : 1;
    this._head.scale = BASE_RATIO_SCALE * this._zoom * get_scale();
    this._headBack.setAnchor(this.side, head_anchor_y);
    this._headBack.mirrorType = isRight ? 1 : 0;
    this._headBack.scale = BASE_RATIO_SCALE;
    this._headBack.innerX = isRight ? head_x - back_x : back_x - head_x;
    this._headBack.innerY = back_y - head_y;
    this._portrait.scale = this._scaleAt(this.y);
  }

  protected override setNameInfo(): void {
    const { y, src, font_size } = this._nameUI;
    this._setName(font_size, y, src.h, 0);
  }

  protected override _plateX(width: number): number {
    const { x } = this._nameUI;
    return this.side === Side.RIGHT ? WindowStatic.BASE_UI_WIDTH - x - width : x;
  }

  /** Makes way for the options. */
  protected override _updateItemPos(button: Point): void {
    if (!this._isIn || !this._textBack.visible) return;
    super._updateItemPos(button);
    this._portrait.scale = this._scaleAt(this.y);
  }

  protected override _fadeItemPos(): void {
    const { fadeInTime, fadeInQuickTime } = this._look.animation;
    const time = this.paced(fadeInTime, fadeInQuickTime);
    super._fadeItemPos(time);
    this._portrait.scaleTo(this._scaleAt(0), time);
  }

  protected _shakenParts(targets: readonly number[]): LDisplayObject[] {
    return [
      ...(targets.includes(ShowShakeTargetEnum.BUST_ROLE) ? [this._portrait] : []),
      ...(this._shakesText(targets) ? this._said : []),
    ];
  }

  protected _moveTime(usual: number, quick: number): number {
    return bustMoves.roles ? this.paced(usual, quick) : 0;
  }

  private get _entryTime(): number {
    const { fadeInTime, fadeInQuickTime } = this._look.animation;
    return this._moveTime(fadeInTime, fadeInQuickTime);
  }

  /** What leaves before the speaker does. */
  private get _said(): LDisplayObject[] {
    const { _nameBack, _textBack, _nameFiled, _textLableCustom, _maskBack } = this;
    return [_nameBack, _textBack, _nameFiled, _textLableCustom, _maskBack];
  }

  private get _outX(): number {
    const way = NqCommon.model === NqModel.RECORD ? CLOSE_BY : OUTSIDE;
    return this.side === Side.RIGHT ? way : -way;
  }

  /** Where the portrait ends on the screen when the speaker stands in his usual place, whatever shakes it. */
  private get _footY(): number {
    return WindowStatic.BASE_RATIO_Y + down(this._foot.y);
  }

  /** The height of the portrait as it's drawn, as a fraction of the screen. */
  private get _headHeight(): number {
    return this._head.spHeight / WindowStatic.SCREEN_HEIGHT;
  }

  /** The scale of the portrait when the speaker stands so much lower: it gets smaller rather than leave the screen. */
  protected _scaleAt(y: number): number {
    const room = this._footY + this._headGroup!.y + y - WindowStatic.BASE_RATIO_Y;
    return Math.min(Math.max(room, 0) / this._headHeight || 1, 1);
  }

  private _speak({ record, shown }: Line): void {
    const emotion = EmotionFactory.instance;
    emotion.setEmotionScale(get_scale());
    emotion.init(this._bubbleParent, record, 'bust', this.isRestoring);
    this.talkBackType = record.talkBackType;
    for (const key of KEPT) Object.assign(this._talkUI, { [key]: this._styled(key) });
    this._begin(record, this.isRebuilt).then(shown);
  }

  private _enter(): void {
    const group = this._headGroup!;
    const time = this._entryTime;
    this._isIn = true;
    this.y = 0;
    group.x = this._outX;
    group.y = this.posY;
    group.visible = true;
    group.moveTo(0, group.y, time, () => {
      this._hasArrived = this._isIn;
    });
    this._nameBack.alpha = 0;
    this._nameBack.fadeTo(this._plateOpacity, time);
    this._nameFiled.alpha = 0;
    this._nameFiled.fadeTo(1, time);
  }
}
