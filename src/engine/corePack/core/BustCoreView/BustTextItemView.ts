import type { LDisplayObject, Point } from '../../../root/LDisplayObject';
import type { TermIntroductionList } from '../../../root/TermIntroductionList';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import { get_scale } from '../../../utils/misc';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import type { MainNameLook, NameLimits, SpeechBackLook } from '../HalfCoreView/halfLook';
import { SpeechBox } from '../HalfCoreView/SpeechBox';
import type { SpeakerRecord } from '../HalfCoreView/talkRecords';
import { BustPortrait } from './BustPortrait';
import type { BubbleLook, BustLook, PortraitLook } from './bustLook';
import { bustMoves } from './bustMoves';
import { SpeakerWalk } from './SpeakerWalk';
import { Side } from './speakerSides';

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

/** One of the two speakers of a bust screen, with portrait, name and bubble. He comes in with his first line. */
export class BustTextItemView extends SpeechBox<BustLook> {
  protected override _portrait!: BustPortrait;
  private readonly _walk: SpeakerWalk;
  /** What he says next, once its pictures are there. */
  private _next: Line | null = null;
  /** The timer with which he begins to say it: he comes in first. */
  private _beginning: number | null = null;
  /** The reader sees the text of the line come. */
  private _isTyping = false;

  constructor(
    readonly side: Side,
    core: BaseCore,
    terms?: TermIntroductionList | null,
  ) {
    super(core, terms);
    this._walk = new SpeakerWalk(this._headGroup!, side);
  }

  /** Whether he stands in his place: what slides in can't be read yet. */
  get hasArrived(): boolean {
    return this._walk.hasArrived;
  }

  /** Comes in with a line, or goes on with it. */
  talk(record: SpeakerRecord, shown: () => void): void {
    this._forget();
    this._next = { record, shown };
    this._portrait.show(record);
    this.loadAllComplete();
  }

  /** The reader taps: the rest comes, up to where the text waits for a tap. Nobody has seen what isn't begun. */
  override showAllText(): void {
    if (this._isTyping) this._textLableCustom.finishCurrentTalk(() => this._endLine());
  }

  /** Leaves; what he was about to say stays unsaid. */
  leave(): void {
    this._forget();
    this.dropLine();
    for (const part of this._said) part.visible = false;
    const { fadeOutTime, fadeOutQuickTime } = this._look.animation;
    this._walk.leave(this._moveTime(fadeOutTime, fadeOutQuickTime));
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._forget();
    super.dispose();
  }

  get posY(): number {
    const position = this._talkData?.text_pos;
    if (position === AT_TOP) return this._portrait.wayToTop;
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
    this._portrait = new BustPortrait(this._portraitUI.mood, (picture, region) => this._cut(picture, region));
    this._watchPortrait(this._portrait);
    const { _portrait, _nameBack, _textBack, _nameFiled, _textLableCustom, _maskBack } = this;
    const group = this._headGroup!;
    for (const part of [_portrait, _nameBack, _textBack, _nameFiled, _textLableCustom, _maskBack]) {
      group.addChild(part);
    }
    // The dialogue as a whole stands in the design area.
    for (const part of group.childList) part.isUseInnerDiff = false;
    group.visible = false;
  }

  /** The pictures are asked for before the line begins: until they are there, the last one can still be read. */
  protected override _loadSpeaker(): void {}

  protected override loadAllComplete(): void {
    const next = this._next;
    if (!next) {
      super.loadAllComplete();
      return;
    }
    // A new frame has lost its anchor.
    this._placeSpeaker();
    if (!this._isLoaded()) return;
    this._next = null;
    const time = this._entryTime;
    if (time > 0) this._beginning = SALInterface.SAL_setTimeout(() => this._speak(next), time);
    else this._speak(next);
  }

  protected override _startText(): void {
    this._isTyping = true;
    if (!this._walk.isIn) this._enter();
    else if (this.y !== 0 && !this._hasButtons) this._fadeItemPos();
    super._startText();
  }

  protected override _growBack(width: number, height: number): void {
    if (!this._walk.isIn) this._textBack.sizeGrid(this._backInsets, width, LOW_BUBBLE);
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
    this._textBack.visible = hasText;
    this._textLableCustom.visible = hasText;
  }

  protected override _placeSpeaker(): void {
    this._portrait.stand(this._foot, this.side, this._zoom, this._portraitUI);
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
    if (!this._walk.isIn || !this._textBack.visible) return;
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

  /** The scale of the portrait when the speaker stands so much lower. */
  protected _scaleAt(y: number): number {
    return this._portrait.scaleAt(this._headGroup!.y + y);
  }

  /** What was to come of his lines stays away. */
  private _forget(): void {
    SALInterface.SAL_clearTimeout(this._beginning);
    this._next = null;
    this._isTyping = false;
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
    const time = this._entryTime;
    this.y = 0;
    this._headGroup!.y = this.posY;
    this._walk.enter(time);
    this._nameBack.alpha = 0;
    this._nameBack.fadeTo(this._plateOpacity, time);
    this._nameFiled.alpha = 0;
    this._nameFiled.fadeTo(1, time);
  }
}
