import { LSprite } from '../../../root/LSprite';
import { Tween } from '../../../root/Tween';
import { WindowStatic } from '../../../root/WindowStatic';
import { SALInterface } from '../../../sal/SALInterface';
import { type ShakeRequest, ShakeTool } from '../Shake/ShakeTool';

/**
 * A layer of the scene with one picture at a time. Image commands and shakes move the layer, whatever its picture does.
 * Mirroring and turning are done to the picture, and to those that follow it, until the layer is reset.
 */
export abstract class SceneLayer extends LSprite {
  /** The layer's number among the parts that a shake can take along. */
  protected abstract readonly _part: number;

  constructor(width = WindowStatic.SCREEN_WIDTH, height = WindowStatic.SCREEN_HEIGHT) {
    super();
    this.resizeWidthHeight(width, height);
    ShakeTool.getInstance().addEventListener(ShakeTool.SHAKE_EVENT, this.addShake, this);
  }

  /** The picture on show. */
  protected abstract get _picture(): LSprite;

  /** The size that the layer was made for: what its picture has beyond it doesn't count when the layer is scaled. */
  override get width(): number {
    return this.containerWidth;
  }

  override set width(width: number) {
    super.width = width;
  }

  override get height(): number {
    return this.containerHeight;
  }

  override set height(height: number) {
    super.height = height;
  }

  override set mirror(type: number) {
    this._mirror = type;
    this._picture.mirror = type;
  }

  /** Turns the picture to an angle in degrees, always about its middle. */
  override rotate(angle: number): void {
    this._rotate = angle;
    this._picture.rotate(angle);
  }

  override rotateTo(
    angle: number,
    centerX = 0.5,
    centerY = 0.5,
    time = 0,
    loop = false,
    callback?: (() => void) | null,
  ): void {
    this._rotate = angle;
    this._picture.rotateTo(angle, centerX, centerY, time, loop, callback);
  }

  /** Ends turns of the picture that are still under way. */
  override stopAllAction(): void {
    this._picture.stopAllAction();
  }

  addShake([{ sid, targetArr }]: ShakeRequest[]): void {
    if (targetArr.includes(this._part)) ShakeTool.getInstance().addTarget(this, sid);
  }

  override dispose(): void {
    if (this._isDispose) return;
    ShakeTool.getInstance().removeTarget(this.addShake, this);
    super.dispose();
  }

  /** Undoes what image commands did, and ends what they still do. */
  resetLayer(): void {
    Tween.removeTween(this);
    SALInterface.SAL_stopElementAction(this.container);
    this.x = 0;
    this.y = 0;
    this.alpha = 1;
    this.scale = 1;
    this.myScaleX = 1;
    this.myScaleY = 1;
    this.stopAllAction();
    this.mirror = 0;
    this.rotate(0);
  }

  /** Another picture takes the place of the last one. */
  protected _turnLikeLast(picture: LSprite): void {
    picture.mirror = this._mirror;
    picture.rotate(this._rotate);
  }
}
