import type { LDisplayObject } from '../../../root/LDisplayObject';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { get_scale } from '../../../utils/misc';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import type { MainNameLook, MainPortraitLook, SpeechBackLook, SpeechLook } from './halfLook';
import { PortraitBox } from './PortraitBox';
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
export class NMainRole extends PortraitBox {
  /** Stands on its lower edge. */
  protected _faceSp!: LSprite;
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
    this._faceSp.scale = SMALL;
    this.fadeTo(1, fade);
    this._faceSp.scaleTo(1, grow);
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
    this.fadeTo(0, mainRoleFadeOutTime);
    this._faceSp.scaleTo(GONE, mainRoleFadeOutTime, () => {
      this.visible = false;
      // The next line's back grows, however long this one was.
      this._textBack.sizeGrid(this._backInsets, this._textBack.width, this._backStyle.src.h);
      done?.();
    });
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
    this._faceSp = new LSprite();
    for (const picture of [this._headBack, this._head]) {
      // The portrait as a whole stands in the design area.
      picture.isUseInnerDiff = false;
      this._faceSp.addChild(picture);
    }
    for (const part of this._parts) this._headGroup!.addChild(part);
  }

  /** From the lowest to the topmost. */
  private get _parts() {
    const { _textBack, _textLableCustom, _faceSp, _nameBack, _maskBack, _nameFiled } = this;
    return [_textBack, _textLableCustom, _faceSp, _nameBack, _maskBack, _nameFiled];
  }

  private _show(record: SpeakerRecord, showAll: boolean, now: boolean, isRestore: boolean): Promise<void> {
    this.talkBackType = record.talkBackType;
    const emotion = EmotionFactory.instance;
    emotion.setEmotionScale(get_scale());
    emotion.init(this._headGroup!, record, 'half', isRestore);
    if (this._isClear) {
      // What the box showed last must not fade in with it.
      this._hideMessage();
      this._headBack.visible = false;
      this._head.visible = false;
      this.startFadeIn(now);
    }
    return this._begin(record, showAll);
  }

  protected _showParts(hasText: boolean): void {
    for (const part of [this._headBack, this._head, this._nameBack, this._nameFiled]) part.visible = true;
    this._textBack.visible = hasText;
    this._textLableCustom.visible = hasText;
  }

  private _hideMessage(): void {
    for (const part of this._parts) if (part !== this._faceSp) part.visible = false;
  }

  /** Head and background stand on the lower edge of the background's place. */
  protected override _placeSpeaker(): void {
    const { back_y } = this._portraitUI;
    this._faceSp.innerX = 0;
    this._faceSp.innerY = back_y + this._headBackHeight;
    this._placeHead(1);
  }

  /** Gives the portrait its scale, and each part its place in it. */
  protected _placeHead(scale: number): void {
    const { back_x, back_y, head_x, head_y, head_zoom } = this._portraitUI;
    const ratio = WindowStatic.BASE_RATIO_SCALE;
    // Weak devices get smaller pictures of the same roles.
    const zoom = head_zoom * get_scale();
    for (const picture of [this._headBack, this._head]) picture.setAnchor(0, 1);
    this._headBack.scale = ratio * scale;
    this._headBack.innerX = back_x;
    this._head.scale = zoom * ratio * scale;
    this._head.innerX = head_x;
    this._head.innerY = head_y + this._head.height * zoom - back_y - this._headBackHeight;
  }

  private get _headBackHeight(): number {
    return this._headBack.atlas?.height ?? 0;
  }

  /** The head's upper edge within the box, as a fraction of the screen. */
  private get _headTop(): number {
    const height = this._head.spHeight / WindowStatic.SCREEN_HEIGHT;
    return this._faceSp.relayY + this._head.relayY - height;
  }

  protected _shakenParts(targets: readonly number[]): LDisplayObject[] {
    const { _faceSp, _maskBack, _textBack, _textLableCustom, _nameBack, _nameFiled } = this;
    return [
      ...(targets.includes(KUANG) ? [_faceSp, _maskBack] : []),
      ...(this._shakesText(targets) ? [_textBack, _textLableCustom, _nameBack, _nameFiled] : []),
    ];
  }
}
