import { LSprite } from '../../../root/LSprite';

/** A picture that tells once that its first load has ended, whether it's there or not, and when it comes after all. */
export class LTileMap extends LSprite {
  constructor(
    private readonly _loaded: () => void,
    private readonly _cameLate: () => void,
  ) {
    super();
    this.addEventListener(LSprite.LOAD_COMPLETE, this._endFirstLoad, this);
    this.addEventListener(LSprite.LOAD_ERROR, this._endFirstLoad, this);
  }

  init(src: string): void {
    this.src = src;
  }

  setMapScale(scale: number): void {
    this.scale = scale;
  }

  private _endFirstLoad(): void {
    this.removeEventListener(LSprite.LOAD_COMPLETE, this._endFirstLoad, this);
    this.removeEventListener(LSprite.LOAD_ERROR, this._endFirstLoad, this);
    if (this.width === 0) this.addEventListener(LSprite.LOAD_COMPLETE, this._cameLate, this);
    this._loaded();
  }
}
