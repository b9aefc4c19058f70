import { LSprite } from '../../../root/LSprite';

/** A picture that tells once that its first load has ended, whether it's there or not. */
export class LTileMap extends LSprite {
  constructor(private readonly _loaded: () => void) {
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
    this._loaded();
  }
}
