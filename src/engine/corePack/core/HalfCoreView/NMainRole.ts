import { actAnew } from '../../../root/actAnew';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { WindowStatic } from '../../../root/WindowStatic';
import { get_scale } from '../../../utils/misc';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import type { MainNameLook, MainPortraitLook, SpeechBackLook, SpeechLook } from './halfLook';
import { Portrait } from './Portrait';
import { SpeechBox } from './SpeechBox';
import type { SpeakerRecord } from './talkRecords';

const { KUANG } = ShowShakeTargetEnum;

/** Frames in which the back takes the size of a new text. */
const GROW_FRAMES = 10;
/** Scales from which the portrait grows when the box comes, and to which it shrinks when it goes. */
const SMALL = 0.5;
const GONE = 0.25;

/** Where lines put the box: usual place, head at the top of the screen, text above the menu button. */
const AT_TOP = 1;
const AT_MENU = 2;

/** The main character's box: head, name and text. It fades in with its first line and stays until others speak. */
export class NMainRole extends SpeechBox {
  /** Stands on its lower edge. */
  protected override _portrait!: Portrait;
  /** Nothing is on show, or it's fading out: the next line fades in. */
  private _isClear = true;

  /** Whether the line has a text to show. */
  get msgVisible(): boolean {
    return this._textBack.visible;
  }

  get posY(): number {
    const position = this._talkData?.text_pos;
    if (position === AT_TOP) return -this._headTop;
    return position === AT_MENU ? this._wayToMenu : 0;
  }

  /** Shows a line, whole at once if need be; the result comes when it's shown whole. `now` spares the fade. */
  talk(record: SpeakerRecord, showAll = false, now = false): Promise<void> {
    return this._show(record, showAll, now, false);
  }

  /** Puts the line of a saved screen back. */
  restore(record?: SpeakerRecord | null): void {
    if (record) this._show(record, true, true, true);
  }

  /** Fades the box out and empties it. */
  clear(): Promise<void> {
    if (this._isClear) return Promise.resolve();
    return new Promise(resolve => {
      this.startFadeOut(() => {
        this._nameFiled.text = '';
        resolve();
      });
    });
  }

  startFadeIn(now = false): void {
    const { mainRoleFadeInTime, mainRoleFadeInScaleTime, mainRoleFadeInQuickTime } = this._look.animation;
    const [fade, grow] = [mainRoleFadeInTime, mainRoleFadeInScaleTime].map(time =>
      now ? 0 : this.paced(time, mainRoleFadeInQuickTime),
    );
    this._isClear = false;
    this.visible = true;
    this.alpha = 0;
    // The new fade stops a box that still comes down from above the options, wherever it is.
    if (!this._hasButtons) this.y = 0;
    this._portrait.scale = SMALL;
    actAnew(this, end => this.fadeTo(1, fade, end));
    actAnew(this._portrait, end => this._portrait.scaleTo(1, grow, end));
  }

  startFadeOut(done?: () => void): void {
    this._isClear = true;
    this.dropLine();
    if (!this.visible || this.isAtOnce) {
      this.visible = false;
      done?.();
      return;
    }
    this._hideMessage();
    const { mainRoleFadeOutTime } = this._look.animation;
    actAnew(this, end => this.fadeTo(0, mainRoleFadeOutTime, end));
    const leave = () => {
      this.visible = false;
      // The next line's back grows, however long this one was.
      this._textBack.sizeGrid(this._backInsets, this._textBack.width, this._backStyle.src.h);
      done?.();
    };
    actAnew(this._portrait, end => this._portrait.scaleTo(GONE, mainRoleFadeOutTime, end), leave);
  }

  protected get _talkUI(): SpeechLook {
    return this._look.main_role.main_talk;
  }

  protected get _backStyles(): readonly SpeechBackLook[] {
    return this._talkUI.talk_back.back_srcs;
  }

  protected get _nameUI(): MainNameLook {
    return this._look.main_role.main_name;
  }

  protected get _nameLimits(): MainNameLook {
    return this._nameUI;
  }

  protected get _portraitUI(): MainPortraitLook {
    return this._look.main_role.main_role_box;
  }

  protected get _growFrames(): number {
    return GROW_FRAMES;
  }

  protected override _makeParts(): void {
    super._makeParts();
    this.visible = false;
    this._portrait = new Portrait(this._portraitUI.mood, (picture, region) => this._cut(picture, region));
    this._watchPortrait(this._portrait);
    for (const part of this._parts) this._headGroup!.addChild(part);
  }

  /** From the lowest to the topmost. */
  private get _parts() {
    const { _textBack, _textLableCustom, _portrait, _nameBack, _maskBack, _nameFiled } = this;
    return [_textBack, _textLableCustom, _portrait, _nameBack, _maskBack, _nameFiled];
  }

  private _show(record: SpeakerRecord, showAll: boolean, now: boolean, isRestore: boolean): Promise<void> {
    this.talkBackType = record.talkBackType;
    const emotion = EmotionFactory.instance;
    emotion.setEmotionScale(get_scale());
    emotion.init(this._headGroup!, record, 'half', isRestore);
    if (this._isClear) {
      // What the box showed last must not fade in with it.
      this._hideMessage();
      const { frame, head } = this._portrait;
      for (const picture of [frame, head]) picture.visible = false;
      this.startFadeIn(now);
    }
    return this._begin(record, showAll);
  }

  protected _showParts(hasText: boolean): void {
    const { frame, head } = this._portrait;
    for (const picture of [frame, head]) picture.visible = true;
    this._textBack.visible = hasText;
    this._textLableCustom.visible = hasText;
  }

  private _hideMessage(): void {
    for (const part of this._parts) if (part !== this._portrait) part.visible = false;
  }

  /** Head and background stand on the lower edge of the background's place. */
  protected override _placeSpeaker(): void {
    const { back_y } = this._portraitUI;
    this._portrait.innerX = 0;
    this._portrait.innerY = back_y + this._frameHeight;
    this._placeHead(1);
  }

  /** Gives the portrait its scale, and each part its place in it. */
  protected _placeHead(scale: number): void {
    const { back_x, back_y, head_x, head_y, head_zoom } = this._portraitUI;
    const ratio = WindowStatic.BASE_RATIO_SCALE;
    // Weak devices get smaller pictures of the same roles.
    const zoom = head_zoom * get_scale();
    const { frame, head } = this._portrait;
    for (const picture of [frame, head]) picture.setAnchor(0, 1);
    frame.scale = ratio * scale;
    frame.innerX = back_x;
    head.scale = zoom * ratio * scale;
    head.innerX = head_x;
    head.innerY = head_y + head.height * zoom - back_y - this._frameHeight;
  }

  private get _frameHeight(): number {
    return this._portrait.frame.atlas?.height ?? 0;
  }

  /** The head's upper edge within the box, as a fraction of the screen. */
  private get _headTop(): number {
    const { relayY, head } = this._portrait;
    return relayY + head.relayY - head.spHeight / WindowStatic.SCREEN_HEIGHT;
  }

  protected _shakenParts(targets: readonly number[]): LDisplayObject[] {
    const { _portrait, _maskBack, _textBack, _textLableCustom, _nameBack, _nameFiled } = this;
    return [
      ...(targets.includes(KUANG) ? [_portrait, _maskBack] : []),
      ...(this._shakesText(targets) ? [_textBack, _textLableCustom, _nameBack, _nameFiled] : []),
    ];
  }
}
