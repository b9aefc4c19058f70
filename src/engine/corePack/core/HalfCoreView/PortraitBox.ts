import { LSprite } from '../../../root/LSprite';
import { filterVTX } from '../../../utils/textCodes';
import type { AtlasRect } from '../../file/UIData';
import { ShowText } from '../cmdEvent/ShowText';
import type { SpeechBoxesLook } from './halfLook';
import { SpeechBox } from './SpeechBox';
import { isBlank, type SpeakerRecord } from './talkRecords';

/** A speech box that shows who speaks: a picture, and a frame behind it that goes with the mood. */
export abstract class PortraitBox<
  Look extends { pic_src?: string } = SpeechBoxesLook,
> extends SpeechBox<Look> {
  protected _headBack!: LSprite;
  protected _head!: LSprite;

  /** The frame for each group of moods. */
  protected abstract get _portraitUI(): { mood: readonly { src: AtlasRect }[] };

  showBlack(): void {
    this._head.setTextureColor([0, 0, 0]);
  }

  clearBlack(): void {
    this._head.clearTextureColor();
  }

  protected override _makeParts(): void {
    super._makeParts();
    this._headBack = new LSprite();
    this._head = new LSprite();
    this._watchLoad(this._headBack);
    this._head.addEventListener(LSprite.LOAD_COMPLETE, this._onHeadLoaded, this);
    this._head.addEventListener(LSprite.LOAD_ERROR, this._onHeadFailed, this);
  }

  /** A text of codes alone has nothing to wait for. */
  protected override _textOf({ text }: SpeakerRecord): string {
    return text && !isBlank(filterVTX(text)) ? text : '';
  }

  protected override _loadSpeaker({ rolePic, moodId, isBlack }: SpeakerRecord): void {
    if (isBlack) this.showBlack();
    else this.clearBlack();
    this._setHeadAltas(rolePic, moodId);
  }

  protected override _isLoaded(): boolean {
    return super._isLoaded() && this._head.loadComplete && this._headBack.loadComplete;
  }

  /** Moods without a picture of their own have the first one. */
  private _setHeadAltas(picture: string | null | undefined, moodGroup?: number | null): void {
    const { mood } = this._portraitUI;
    this._head.src = picture;
    this._cut(this._headBack, (mood[moodGroup ?? 0] ?? mood[0]).src);
  }

  private _onHeadLoaded(): void {
    // The line may have been laid out with the picture that was asked for before.
    if (this._headBack.visible) this._placeSpeaker();
    this.loadAllComplete();
  }

  /** A role without a picture of this mood shows its usual one, and without that the line has no head. */
  private _onHeadFailed(): void {
    const { src } = this._head;
    const usual = src && ShowText.getDefaultHeadUrl(src);
    if (usual && usual !== src) this._setHeadAltas(usual);
    else this.loadAllComplete();
  }
}
