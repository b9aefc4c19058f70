import type { ColorAdjustment, HostColor, HostElement, HostTouch, MaybeElement } from '../../../host/HostApi';
import { host } from '../sal/host';
import { SALInterface } from '../sal/SALInterface';
import { upper } from '../upper';
import { get16To10Color } from '../utils/colour';
import type { Point } from './LDisplayObject';
import { LMovingNode } from './LMovingNode';
import { type Pen, TouchPainting } from './TouchPainting';
import { WindowStatic } from './WindowStatic';

/** Milliseconds after which a picture that is still loading counts as slow. */
const SLOW_LOAD = 1500;
/** How much longer anybody waits for the picture. */
const LAST_PATIENCE = 3500;
/** The same for a picture that was waited for in vain before. */
const SECOND_PATIENCE = 500;
/** The addresses of those, until they come. */
export const latePictures = new Set<string>();
const LOAD_ENDED = 0;

/** Kinds of `SALGraphic`. */
const RECTANGLE = 0;
const DISC = 2;
const POLYLINE = 3;
const ROUNDED_RECTANGLE = 4;

const ENDLESS = -1;
const MOST_TURNS = 360;

const SILHOUETTE: ColorAdjustment = { type: 19, hue: 0, r: -255, g: -255, b: -255, gray: 0 };
const SHADOW: ColorAdjustment = { type: 19, hue: 0, r: -0.5, g: -0.5, b: -0.5, gray: 0 };

/** "#ff8000" or "#ff8000cc", a list of red, green, blue and perhaps alpha (0 to 255), or a colour of the host. */
export type Colour = string | readonly number[] | HostColor;

/** What stays unstretched, in the picture's own pixels: left, right, top, bottom. */
export type Insets = readonly number[];

/** Insets, then the stretched width and height in the picture's own pixels. */
export type SizeGrid = [insets: Insets, width: number, height: number];

/** A rectangle of a larger picture, in that picture's pixels. */
export interface Atlas {
  url: string;
  x: number;
  y: number;
  width: number;
  height: number;
  imageWidth: number;
  imageHeight: number;
}

interface GridAnimation {
  insets: Insets;
  width: number;
  height: number;
  /** Frames still to go. */
  frames: number;
  callBack?: (() => void) | null;
}

/**
 * A picture on the stage: one by address, a rectangle of an atlas, or a filled shape. It says when it has loaded
 * or failed, and can be stretched, masked, tinted, turned and played as a sprite sheet. Whatever changes it
 * step by step counts frames, not time.
 */
export class LSprite extends LMovingNode {
  static readonly LOAD_COMPLETE = 'loadcomplete';
  static readonly LOAD_ERROR = 'loaderror';

  /** Size in pixels when the picture was last loaded. */
  relayWdith = 0;
  relayHeight = 0;

  /** The sprite sheet: the size of a frame, the frames in use and where each begins. */
  protected aniWidth = 0;
  protected aniHeight = 0;
  protected aniStep = 0;
  protected aniData: Point[] = [];
  /** The frame that a run reached last. */
  protected currentStep = 0;

  private _sprite: MaybeElement;
  private _src: string | null = null;
  private _atlas: Atlas | null = null;
  private _loadComplete = false;
  private _hasFailed = false;
  private _isLate = false;
  private _isAskedTwice = false;
  private _slowTimer: number | null = null;
  private _sizeGrid: SizeGrid | null = null;
  private _gridAnimation: GridAnimation | null = null;
  private _isSilhouette = false;
  private _isShadow = false;
  private _turnsLeft = 0;

  /** The picture gives the node its size, whatever is passed here. */
  constructor(_width?: number, _height?: number) {
    super();
    this._sprite = SALInterface.SALSprite(
      '',
      () => this._onLoaded(),
      () => this._onFailed(),
    );
    SALInterface.SAL_addElement(this._container, this._sprite);
    // Touches are the container's.
    SALInterface.SAL_setElementMouseEnable(this._sprite, false);
    // First of all listeners, so that the others find the picture stretched.
    this.addEventListener(LSprite.LOAD_COMPLETE, this.resetGrid, this);
  }

  /** Tells the network indicator that this picture keeps nobody waiting any more. */
  clearSlowNetwork(): void {
    if (this._isDispose) return;
    if (this._slowTimer !== null) SALInterface.SAL_clearTimeout(this._slowTimer);
    this._slowTimer = null;
    upper.networkMgr?.sendSlowNetWork(this.$id, LOAD_ENDED);
  }

  initSlowNetwork(): void {
    if (latePictures.has(this._src ?? '')) {
      this._slowTimer = SALInterface.SAL_setTimeout(() => this._giveUp(), SECOND_PATIENCE);
      return;
    }
    this._slowTimer = SALInterface.SAL_setTimeout(() => {
      // What comes later is shown, and tells of itself then.
      this._slowTimer = SALInterface.SAL_setTimeout(() => this._giveUp(), LAST_PATIENCE);
      upper.networkMgr?.sendSlowNetWork(this.$id, this);
    }, SLOW_LOAD);
  }

  /** The picture element: turning the node turns it alone, not the node's children. */
  override get dom(): MaybeElement {
    return this._sprite;
  }

  /** Whether touches also reach what lies below. */
  set mouseThrough(through: boolean) {
    SALInterface.SAL_setElementBlockTouch(this._container, !through);
  }

  /** A filled "rect" or "roundRectangle", cut off at width and height when `x` shifts it. */
  drawGraphic(
    colour: Colour,
    width: number,
    height: number,
    _alpha?: number,
    type = 'rect',
    radius = 0,
    x = 0,
  ): void {
    if (type === 'rect') this._drawInBox(RECTANGLE, [x, 0, width, height], colour, width, height);
    else this._drawInBox(ROUNDED_RECTANGLE, [x, 0, width, height, radius], colour, width, height);
  }

  /** Cuts the picture to a slanted box. */
  setParaClip(x = 0, y = 0, width = 0, height = 0, angle = 0, openLayer = false): void {
    SALInterface.SAL_setMask(
      this._sprite,
      { type: 'para', x, y, width, height, angle, brush: { fillStyle: '#fff' }, pen: undefined },
      { maskColor: openLayer ? [255, 255, 255, 255] : undefined },
    );
  }

  /** A disc, or a sector between two angles in degrees. */
  drawCircle(radius: number, startAngle: number, endAngle: number, colour: Colour): void {
    const geometry = [radius, radius, radius, startAngle, endAngle];
    this._drawInBox(DISC, geometry, colour, radius * 2, radius * 2);
  }

  /** Filled in any case. */
  drawBorderRadiusRect(
    radius: number,
    width: number,
    height: number,
    colour: Colour,
    _alpha?: number,
    _isStroke?: boolean,
  ): void {
    this._draw(ROUNDED_RECTANGLE, [0, 0, width, height, radius], colour);
  }

  /** A horizontal line, as thick as the host draws it. */
  drawOneLine(length: number, _lineWidth: number, colour: Colour, _alpha?: number): void {
    this._draw(POLYLINE, [0, 0, length, 0], colour);
  }

  drawRect(width: number, height: number, colour: Colour, _alpha?: number): void {
    this._draw(RECTANGLE, [0, 0, width, height], colour);
  }

  /** Shows the picture only where the mask picture is opaque. */
  setMask(maskUrl: string): void {
    SALInterface.SAL_setMask(this._sprite, maskUrl, {}, () => {});
  }

  /**
   * Shows the rectangle x, y, width, height of a larger picture. The element behind it is new, without the
   * anchor: set that again (`resetSprite`).
   */
  setAtlas(src: string, textureData: readonly number[], imageWidth = 0, imageHeight = 0): void {
    if (this._isDispose) return;
    this.clearSlowNetwork();
    const [x, y, width, height] = textureData;
    const old = this._atlas;
    if (
      this._loadComplete &&
      !this._hasFailed &&
      old?.url === src &&
      old.x === x &&
      old.y === y &&
      old.width === width &&
      old.height === height
    ) {
      this.dispatch(LSprite.LOAD_COMPLETE);
      return;
    }
    this._loadComplete = false;
    this._hasFailed = false;
    const atlas = { url: src, x, y, width, height, imageWidth, imageHeight };
    this._atlas = atlas;
    const miss = () => {
      if (!this._hasFailed) this._onFailed();
    };
    this._replaceSprite(SALInterface.SALSprite('', () => this._onAtlasLoaded(atlas), miss));
    SALInterface.SAL_resetElement(this._sprite, src);
    // Many parts are cut from one picture: only the first ones wait for it.
    const giveUp = () => {
      latePictures.add(src);
      miss();
    };
    const patience = latePictures.has(src) ? 0 : SLOW_LOAD + LAST_PATIENCE;
    this._slowTimer = SALInterface.SAL_setTimeout(giveUp, patience);
  }

  /** Gives the picture element the anchor again. */
  resetSprite(): void {
    SALInterface.SAL_setElementAnchor(this._sprite, this._anchorX, this._anchorY);
  }

  click(event: HostTouch): void {
    this.dispatch(LSprite.CLICK, event);
  }

  /** Not wired to the host: views call it. */
  down(event: HostTouch): void {
    this.dispatch(LSprite.DOWN, event);
  }

  /**
   * Prepares a sprite sheet of so many columns and rows and shows its first frame. Frames go down the columns,
   * with `revert` along the rows. A second sheet's frames follow those of the first.
   */
  initClipAnimation(
    width: number,
    height: number,
    cell: number,
    row: number,
    total = 0,
    revert = false,
  ): void {
    this.aniWidth = width;
    this.aniHeight = height;
    this.aniStep = total || cell * row;
    this.clip(0, 0, width, height);
    const count = Math.min(this.aniStep, cell * row);
    for (let i = 0; i < count; i++) {
      const column = revert ? i % cell : Math.floor(i / row);
      const line = revert ? Math.floor(i / cell) : i % row;
      this.aniData.push({ x: column * width, y: line * height });
    }
  }

  /**
   * Plays the sheet up to a fraction of its frames, a new one every `speed` frames of the stage. Reaching the end
   * takes all frame listeners off the node; that is also how to stop a loop.
   */
  runAnimation(
    progress: number,
    speed: number,
    startProgress?: number | null,
    callBack?: (() => void) | null,
    loop = false,
  ): void {
    const last = this.aniStep - 1;
    const start = startProgress ? Math.floor(last * startProgress) : this.currentStep;
    const target = Math.floor(progress * last);
    if (start >= this.aniData.length) {
      callBack?.();
      return;
    }
    this._showStep(start);
    if (start >= this.aniStep) return;

    let step = start;
    let frames = 0;
    this.addEventListener(LSprite.ENTER_FREAM, () => {
      if (++frames % speed !== 0) return;
      if (step < this.aniData.length - 1) this.currentStep = ++step;
      this._showStep(step);
      if (step !== target) return;
      if (loop) {
        this.currentStep = 0;
        step = startProgress ? start : 0;
        frames = 0;
      } else {
        this.removeListenerByType(LSprite.ENTER_FREAM);
        callBack?.();
      }
    });
  }

  /** Stretches the current picture as the last one was. */
  resetGrid(): void {
    if (this._sizeGrid) this.sizeGrid(...this._sizeGrid);
  }

  /** Address of the picture. Setting it always loads, also the same one; an empty one clears the node. */
  get src(): string | null {
    return this._src;
  }

  set src(src: string | null | undefined) {
    if (this._isDispose) return;
    this.clearSlowNetwork();
    if (!src) {
      this._clear();
      return;
    }
    if (src !== this._src) {
      this._isLate = false;
      this._loadComplete = false;
      this._src = src;
    }
    this.initSlowNetwork();
    this.noticeLoadComplete();
  }

  get atlas(): Atlas | null {
    return this._atlas;
  }

  get sprite(): MaybeElement {
    return this._sprite;
  }

  get spWidth(): number {
    return this.width * this.scaleX;
  }

  get spHeight(): number {
    return this.height * this.scaleY;
  }

  override get curHeight(): number {
    return SALInterface.SAL_getElementCurHeight(this._container);
  }

  override get curWidth(): number {
    return SALInterface.SAL_getElementCurWidth(this._container);
  }

  /** One frame of `sizeGridTo`. */
  updateGridTo(): void {
    const target = this._gridAnimation;
    if (!target) return;
    if (target.frames <= 0) {
      this.updateGridToEnd();
      return;
    }
    const [, width, height] = this._sizeGrid!;
    const nextWidth = width + (target.width - width) / target.frames;
    const nextHeight = height + (target.height - height) / target.frames;
    target.frames--;
    this.sizeGrid(target.insets, nextWidth, nextHeight);
  }

  /** Puts the stretched size to its target at once. */
  updateGridToEnd(): void {
    const target = this._gridAnimation;
    if (!target) return;
    this.sizeGrid(target.insets, target.width, target.height);
    // Over before the callback, which may begin the next one.
    this.updateGridToDispose();
    target.callBack?.();
  }

  /** Ends `sizeGridTo` where it is, without its callback. */
  updateGridToDispose(): void {
    this.removeEventListener(LSprite.ENTER_FREAM, this.updateGridTo, this);
    this._gridAnimation = null;
  }

  /** Stretches the picture to a new size over so many frames, from its stretched or loaded size. */
  sizeGridTo(
    insets: Insets,
    width: number,
    height: number,
    frames: number,
    callBack?: (() => void) | null,
  ): void {
    this.updateGridToDispose();
    this._gridAnimation = { insets, width, height, frames, callBack };
    if (frames <= 0) {
      this.updateGridToEnd();
      return;
    }
    this._sizeGrid ??= [insets, this.relayWdith, this.relayHeight];
    this.addEventListener(LSprite.ENTER_FREAM, this.updateGridTo, this);
  }

  /** Turns the picture to an angle in degrees, about a point given as fractions of it. */
  rotate(angle: number, anchorX = 0.5, anchorY = 0.5): void {
    this._rotate = angle;
    SALInterface.SAL_setRotate(this._sprite, angle, anchorX, anchorY);
  }

  /** Turns the picture by `speed` degrees at each of `time` frames; -1 goes on until stopped. */
  rotateAnimation(speed = 5, time = ENDLESS, startRotate?: number, anchorX = 0.5, anchorY = 0.5): void {
    if (startRotate) this._rotate = startRotate;
    this._turnsLeft = time;
    this.addEventListener(LSprite.ENTER_FREAM, this.updateRotateAni, this, [speed, anchorX, anchorY]);
  }

  /** Turns the picture in host time (ms). The stored angle stays. */
  rotateTo(
    angle: number,
    centerX = 0.5,
    centerY = 0.5,
    time = 0,
    loop = false,
    callback?: (() => void) | null,
  ): void {
    if (this._isDispose) return;
    const action = host.SALAction({
      type: 'rotateTo',
      targetX: centerX,
      targetY: centerY,
      loop,
      duration: time,
      angle,
    });
    host.SAL_runAction(this._sprite, action, callback);
  }

  /** Stops the host's actions on the picture; moves, fades and zooms of the node go on. */
  stopAllAction(): void {
    SALInterface.SAL_stopElementAction(this._sprite);
  }

  stopRotateAnimation(): void {
    this._turnsLeft = 0;
    this.removeEventListener(LSprite.ENTER_FREAM, this.updateRotateAni, this);
  }

  /** One frame of `rotateAnimation`, with its speed and centre. */
  updateRotateAni(turn: readonly number[]): void {
    if (this._turnsLeft > MOST_TURNS) this._turnsLeft = 1;
    if (this._turnsLeft > 0) this._turnsLeft--;
    else if (this._turnsLeft !== ENDLESS) {
      this.stopRotateAnimation();
      return;
    }
    this._rotate += turn[0];
    SALInterface.SAL_setRotate(this._sprite, this._rotate, turn[1], turn[2]);
  }

  /** Stretches the picture, and those that follow it, without its corners. The node's scale comes on top. */
  sizeGrid(insets: Insets, width: number, height: number): void {
    this._sizeGrid = [insets, width, height];
    // The host takes top and bottom first.
    const sides = [insets[2], insets[3], insets[0], insets[1]];
    SALInterface.SAL_ninePartDivide(this._sprite, sides, width, height);
  }

  /** Ends the stretching of the current picture; the next one is stretched again. */
  cancelSizeGrid(): void {
    SALInterface.SAL_ninePartDivide(this._sprite);
  }

  /** Marks the point of the picture, as fractions of it, that sits at the node's position. */
  override setAnchor(x: number, y: number): void {
    this._anchorX = x;
    this._anchorY = y;
    if (!this._isDispose) this.resetSprite();
  }

  get anchorY(): number {
    return this._anchorY;
  }

  set anchorY(y: number) {
    this._anchorY = y;
    if (!this._isDispose) this.resetSprite();
  }

  get anchorX(): number {
    return this._anchorX;
  }

  set anchorX(x: number) {
    this._anchorX = x;
    if (!this._isDispose) this.resetSprite();
  }

  getSizeGrid(): SizeGrid | null {
    return this._sizeGrid;
  }

  /** Other insets for the next picture, which keeps the stretched size. */
  setSizeGridArray(insets: Insets): void {
    if (this._sizeGrid) this._sizeGrid[0] = insets;
  }

  /** Whether nothing is being loaded: the picture is there, failed or was cleared. */
  get loadComplete(): boolean {
    return this._loadComplete;
  }

  /** Whether nobody waits for the picture any more, as if it had failed. When it comes, it's shown. */
  get isLate(): boolean {
    return this._isLate;
  }

  /** Has the host load the picture. */
  noticeLoadComplete(): void {
    SALInterface.SAL_resetElement(this._sprite, this._src);
  }

  /** Shows only this rectangle of the picture, in its own pixels. */
  clip(x: number, y: number, width: number, height: number): void {
    SALInterface.SAL_setElementClip(this._sprite, width, height, x, y);
  }

  /** Whether taps come as "click". */
  set mouseEnable(enabled: boolean) {
    SALInterface.SAL_removeClick(this._container, this.click, this);
    SALInterface.SAL_setElementMouseEnable(this._container, enabled);
    if (enabled) SALInterface.SAL_addClick(this._container, this.click, undefined, this);
  }

  override set mirror(type: number) {
    if (!this._isDispose) this.mirrorType = type;
  }

  /** 0 not mirrored, 1 left to right. */
  get mirrorType(): number {
    return this._mirror;
  }

  set mirrorType(type: number) {
    this._mirror = type;
    SALInterface.SAL_setElementMirrorType(this._sprite, type);
  }

  /** Makes the picture a black silhouette, whatever the colour. */
  setTextureColor(_colour?: Colour): void {
    this._isSilhouette = true;
    SALInterface.SAL_setMask(this._sprite, '', SILHOUETTE);
  }

  clearTextureColor(): void {
    if (!this._isSilhouette) return;
    this._isSilhouette = false;
    SALInterface.SAL_setMask(this._sprite, '');
  }

  get maskfilledPercentage(): number {
    return SALInterface.SAL_getMaskFilledPercentage(this._sprite);
  }

  /** Darkens the picture. A silhouette is left alone. */
  get shadowMode(): boolean {
    return this._isShadow;
  }

  set shadowMode(shadow: boolean) {
    if (shadow === this._isShadow || this._isSilhouette) return;
    this._isShadow = shadow;
    SALInterface.SAL_setMask(this._sprite, '', shadow ? SHADOW : undefined);
  }

  destroySprite(): void {
    if (this._sprite) SALInterface.SAL_destroyElement(this._sprite);
    this._sprite = null;
    this._isSilhouette = false;
  }

  /** Ends the picture before the container that holds it: hosts may end what lies in an element with it. */
  override disposeContainer(): void {
    this.destroySprite();
    super.disposeContainer();
  }

  override dispose(): void {
    if (this._isDispose) return;
    this.clearSlowNetwork();
    this._src = null;
    this._loadComplete = false;
    this._atlas = null;
    super.dispose();
  }

  /**
   * Lets the reader paint on the picture with a pen, or scratch it off without one. The radius is in design
   * pixels. Painting is done when the finger lifts, scratching when most of the picture is gone.
   */
  paintEffect(radius: number, pen?: Pen | null, callback?: (() => void) | null): void {
    if (!this._sprite) return;
    new TouchPainting(this, this._sprite, radius * WindowStatic.BASE_RATIO_SCALE, pen, callback);
  }

  convertColor(colour: Colour): HostColor {
    const numbers = typeof colour === 'string' ? get16To10Color(colour) : colour;
    if (!isList(numbers)) return numbers;
    const [red, green, blue, alpha] = numbers.length === 4 ? numbers : [...numbers, 255];
    return SALInterface.SALColor(red, green, blue, alpha);
  }

  /** Scales the picture within the node. */
  setSpriteScale(x: number, y: number): void {
    SALInterface.SAL_setElementScale(this._sprite, x, y);
  }

  private _clear(): void {
    this._isLate = false;
    this._loadComplete = true;
    this._src = '';
    SALInterface.SAL_resetElement(this._sprite, '');
    this.dispatch(LSprite.LOAD_COMPLETE, [false]);
  }

  private _onLoaded(): void {
    if ((!this._src && !this._atlas) || this._isRepeated()) return;
    this._isLate = false;
    this._loadComplete = true;
    this.relayWdith = this.width;
    this.relayHeight = this.height;
    this._endLoad(LSprite.LOAD_COMPLETE);
  }

  private _onAtlasLoaded({ url, x, y, width, height }: Atlas): void {
    if (this._isDispose) return;
    latePictures.delete(url);
    this._loadComplete = true;
    this._hasFailed = false;
    this.relayWdith = width;
    this.relayHeight = height;
    this.width = width;
    this.height = height;
    this.clip(x, y, width, height);
    this._endLoad(LSprite.LOAD_COMPLETE);
  }

  private _giveUp(): void {
    // The host keeps the former picture until the new one is there, and answers each time that it's asked.
    SALInterface.SAL_resetElement(this._sprite, '');
    SALInterface.SAL_resetElement(this._sprite, this._src);
    this._isAskedTwice = true;
    this._isLate = true;
    if (this._src) latePictures.add(this._src);
    this._loadComplete = true;
    this._endLoad(LSprite.LOAD_ERROR);
  }

  private _onFailed(): void {
    if (this._isDispose || this._isRepeated()) return;
    this._isLate = false;
    this._loadComplete = true;
    this._hasFailed = true;
    this._endLoad(LSprite.LOAD_ERROR);
  }

  /** The first of two answers is passed over. */
  private _isRepeated(): boolean {
    const isRepeated = this._isAskedTwice;
    this._isAskedTwice = false;
    return isRepeated;
  }

  private _endLoad(event: string): void {
    if (!this._isLate && this._src) latePictures.delete(this._src);
    this.dispatch(event);
    this.clearSlowNetwork();
  }

  private _showStep(step: number): void {
    const { x, y } = this.aniData[step];
    this.clip(x, y, this.aniWidth, this.aniHeight);
  }

  private _draw(type: number, geometry: readonly number[], colour: Colour): void {
    if (this._isDispose) return;
    this._replaceSprite(SALInterface.SALGraphic(type, geometry, this.convertColor(colour)));
  }

  /** The box cuts off what lies outside. */
  private _drawInBox(
    type: number,
    geometry: readonly number[],
    colour: Colour,
    width: number,
    height: number,
  ): void {
    if (this._isDispose) return;
    const box = SALInterface.SALShowContainer(width, height);
    SALInterface.SAL_addElement(box, SALInterface.SALGraphic(type, geometry, this.convertColor(colour)));
    this._replaceSprite(box);
  }

  private _replaceSprite(sprite: HostElement | undefined): void {
    this.destroySprite();
    this._sprite = sprite;
    SALInterface.SAL_addElement(this._container, sprite);
  }
}

function isList(colour: readonly number[] | HostColor): colour is readonly number[] {
  return Array.isArray(colour);
}
