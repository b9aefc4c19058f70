import type { HostElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { isLight } from '../utils/colour';
import { type Insets, LSprite, latePictures } from './LSprite';

/** Plain grounds for dark and for light texts. */
const LIGHT = '#fffaf0';
const DARK = '#2c3a60';
const RADIUS = 28;

/** A picture behind a text, cut from an atlas. Until that can be had, a plain ground keeps the text readable. */
export class TextGround extends LSprite {
  private _ground?: LSprite['sprite'];
  /** Waits for a lost atlas, where nobody sees it. */
  private _awaited?: HostElement;

  /** The text's colour is asked for when it's needed: it may be another one by then. */
  constructor(private readonly _textColour: () => string | readonly number[]) {
    super();
    this.addEventListener(LSprite.LOAD_ERROR, this._takePlace, this);
  }

  override sizeGrid(insets: Insets, width: number, height: number): void {
    super.sizeGrid(insets, width, height);
    // An atlas that came later has replaced the ground.
    if (this._ground && this._ground === this.sprite) this._drawGround(width, height);
  }

  private _takePlace(): void {
    if (!this.atlas) return;
    const { width, height } = this.atlas;
    this.relayWdith = width;
    this.relayHeight = height;
    this._drawGround(width, height);
    this.resetGrid();
    this._awaitAtlas(this.atlas);
  }

  private _awaitAtlas(atlas: NonNullable<LSprite['atlas']>): void {
    this._endWaiting();
    const { url, x, y, width, height } = atlas;
    this._awaited = SALInterface.SALSprite('', () => {
      this._endWaiting();
      // Else nobody would wait for the part that is cut from it now.
      latePictures.delete(url);
      if (this.atlas === atlas) this.setAtlas(url, [x, y, width, height]);
    });
    SALInterface.SAL_resetElement(this._awaited, url);
  }

  private _endWaiting(): void {
    SALInterface.SAL_destroyElement(this._awaited);
    this._awaited = undefined;
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._endWaiting();
    super.dispose();
  }

  private _drawGround(width: number, height: number): void {
    this.drawGraphic(isLight(this._textColour()) ? DARK : LIGHT, width, height, 1, 'roundRectangle', RADIUS);
    this._ground = this.sprite;
  }
}
