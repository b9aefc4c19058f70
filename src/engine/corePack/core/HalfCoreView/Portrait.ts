import { LSprite } from '../../../root/LSprite';
import type { AtlasRect } from '../../file/UIData';
import { ShowText } from '../cmdEvent/ShowText';
import type { SpeakerRecord } from './talkRecords';

/** Who speaks: a picture, and a frame behind it that goes with the mood. */
export class Portrait extends LSprite {
  readonly frame = new LSprite();
  readonly head = new LSprite();

  /** Takes the frame for each group of moods, and what cuts it from the mode's atlas. */
  constructor(
    private readonly _moods: readonly { src: AtlasRect }[],
    private readonly _cut: (picture: LSprite, region: AtlasRect) => void,
  ) {
    super();
    for (const picture of [this.frame, this.head]) {
      // The portrait as a whole stands in the design area.
      picture.isUseInnerDiff = false;
      this.addChild(picture);
    }
    this.head.addEventListener(LSprite.LOAD_ERROR, this._onHeadFailed, this);
  }

  /** Whether both pictures are there, or have failed. */
  get isLoaded(): boolean {
    return this.frame.loadComplete && this.head.loadComplete;
  }

  show({ rolePic, moodId, isBlack }: SpeakerRecord): void {
    if (isBlack) this.head.setTextureColor([0, 0, 0]);
    else this.head.clearTextureColor();
    this._load(rolePic, moodId);
  }

  /** Moods without a frame of their own have the first one. */
  private _load(picture: string | null | undefined, moodGroup?: number | null): void {
    this.head.src = picture;
    this._cut(this.frame, (this._moods[moodGroup ?? 0] ?? this._moods[0]).src);
  }

  /** A role without a picture of this mood shows its usual one, and without that the line has no head. */
  private _onHeadFailed(): void {
    const { src, isLate } = this.head;
    const usual = src && !isLate && ShowText.getDefaultHeadUrl(src);
    if (usual && usual !== src) this._load(usual);
  }
}
