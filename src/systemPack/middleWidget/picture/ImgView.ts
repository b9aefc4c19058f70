import type { HostElement, MaybeElement } from '../../../../host/HostApi';
import { SystemRES } from '../../assert/SystemRES';
import { type Attributes, ComponentTypeEnum } from '../../interface/CultivateInterface';
import { SALInterface } from '../../sal/SALInterface';
import { SystemTimer } from '../../tool/SystemTimer';
import { SystemTween } from '../../tool/SystemTween';
import { SystemViewStatic } from '../../tool/SystemViewStatic';
import { Tools } from '../../tool/Tools';
import type { Numeric } from '../CultivateDisplayObject';
import { Rect } from '../Rect';
import { AttributeKind, UIBaseView } from '../UIBaseView';
import { type ArcReveal, arcReveal, type FigureData, figure } from './pathFigures';

const { TEXT, NUMBER } = AttributeKind;

/** What the reader's finger does to a picture. */
export const PictureState = { NORMAL: 0, FOCUSED: 1, PRESSED: 2 } as const;

/** Thickness of the parts of a picture that keep their size, in its own pixels. */
export type Insets = readonly [left: number, right: number, top: number, bottom: number];

/** A rectangle of a larger picture. */
export type Frame = readonly [x: number, y: number, width: number, height: number];

interface Slicing {
  insets: Insets;
  width: number;
  height: number;
}

interface AtlasFrame {
  url: string;
  frame: Frame;
  imageWidth: number;
  imageHeight: number;
}

interface Reveal {
  type: number;
  information: ArcReveal;
}

/** What pictures take beside the base's attributes, in this order. The hot area comes under two names. */
const ATTRIBUTES: readonly (readonly [key: string, kind: number])[] = [
  ['src', TEXT],
  ['normal', TEXT],
  ['focused', TEXT],
  ['pressed', TEXT],
  ['normalColor', TEXT],
  ['focusedColor', TEXT],
  ['pressedColor', TEXT],
  ['se', TEXT],
  ['hotarea', NUMBER],
  ['isRectShown', TEXT],
  ['r_x', NUMBER],
  ['r_y', NUMBER],
  ['r_w', NUMBER],
  ['r_h', NUMBER],
  ['zoomX', TEXT],
  ['zoomY', TEXT],
  ['mirrorType', TEXT],
];

const ROLE_PICTURE = 'roleImg';
const PERCENT = 100;
const ARC = 0;
/** Milliseconds after which nobody waits for a picture any more. */
const PATIENCE = 5000;

/**
 * A picture by resource key or address. It can have a look of its own while it's held down and after each second tap.
 * Whoever waits for it hears when that is over: it has come, it can't be had, or it has kept him waiting for too long.
 * It's shown whenever it comes.
 */
export class ImgView extends UIBaseView {
  override $type: number | undefined = ComponentTypeEnum.IMGVIEW;

  focused?: string;
  pressed?: string;
  /** As "#rrggbb", for states without a picture. */
  normalColor?: string;
  focusedColor?: string;
  pressedColor?: string;
  /** Key of a sound; only kept. */
  se?: string;
  eventId = 0;
  /** The address before the present one. */
  upSrc = '';
  /** The picture's own size, as it was last loaded. */
  imageWidth = 0;
  imageHeight = 0;
  /** The point that the picture turns about, as fractions of its size. */
  rotateCenterX = 0;
  rotateCenterY = 0;

  protected _src = '';
  /** The picture that was given last, whatever look a finger has put in its place. */
  private _given: unknown;
  private _hasStatesPicture = false;
  protected _normal?: string;
  protected _sprite: MaybeElement;
  /** The colour of a state; the background has a rectangle of its own. */
  protected _rect: Rect;
  protected _status: number = PictureState.NORMAL;
  /** Turned by each tap. */
  protected _isFocus = false;
  private _isPressedHere = false;
  protected _hotArea: unknown = 0;
  protected _scale9Grid?: string;
  protected _slicing: Slicing | null = null;
  protected _overspread: unknown = 0;
  protected _alignHorizontal: unknown = 0;
  protected _alignVertical: unknown = 0;
  protected _rotateTween?: SystemTween;
  protected maskInfo: Reveal | null = null;
  protected _atlas: AtlasFrame | null = null;
  private _clip: { x?: number; y?: number; w?: number; h?: number } = {};
  private _isRectShown: unknown = false;
  /** Design pixels for each pixel of the picture on show: the host counts in those. */
  private _pixelSize = 1;
  private _patience?: number;

  constructor() {
    super();
    this._sprite = this._createPicture('');
    SALInterface.SAL_addElement(this._node, this._sprite);
    this._rect = new Rect(this._node);
    this.touchDown(this._onDown, this);
    this.touchUp(this._onUp, this);
    this.touchCancel(this._onCancel, this);
  }

  // Attributes

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    for (const [key, kind] of ATTRIBUTES) {
      const name = key === 'hotarea' && attributes.hotarea === undefined ? 'hotArea' : key;
      this.setAttr(name, attributes[name], kind);
    }
    // Layouts begin without a finger; saves know what one has done.
    if (this.$isInit) this.setAttr('status', attributes.status, NUMBER);
  }

  /** A picture that's no hot area takes no touches, unless it has a look for them. */
  override onInitAttribute({ hotarea, hotArea }: Attributes): void {
    const isNamed = (hotarea ?? hotArea) != null;
    if (isNamed && Number(this._hotArea) === 0 && this.touchEable && !this._normal) this.touchEable = false;
  }

  /** The address on show; takes a key or an address. Each one is answered by "loadcomplete", the same one too. */
  get src(): string {
    return this._src;
  }

  set src(value: unknown) {
    this._given = value;
    this._hasStatesPicture = false;
    this._load(value);
  }

  private _load(value: unknown): void {
    const address = this.checkURLLegal(value === undefined || value === null ? '' : String(value));
    this.upSrc = this._src;
    if (!address) {
      this.noticeLoadComplete();
      if (!this._src) return;
      this._src = '';
    } else {
      const found = this.getLogicPluginPath(address);
      if (!found) SystemRES.instance.tellMissing(address);
      this._src = found || address;
    }
    this.changeSrc();
  }

  get normal(): string | undefined {
    return this._normal;
  }

  set normal(picture: string | undefined) {
    this._normal = picture;
    this.src = picture;
  }

  get hotArea(): unknown {
    return this._hotArea;
  }

  set hotArea(isHot: unknown) {
    this._hotArea = isHot;
  }

  get hotarea(): unknown {
    return this._hotArea;
  }

  set hotarea(isHot: unknown) {
    this._hotArea = isHot;
  }

  /** Percent. */
  get zoomX(): number {
    return this.scaleX * PERCENT;
  }

  set zoomX(zoom: Numeric) {
    this.scaleX = Number(zoom) / PERCENT;
  }

  /** Percent. */
  get zoomY(): number {
    return this.scaleY * PERCENT;
  }

  set zoomY(zoom: Numeric) {
    this.scaleY = Number(zoom) / PERCENT;
  }

  get mirrorType(): number {
    return this._mirror;
  }

  set mirrorType(type: Numeric) {
    this.mirror = Number(type);
  }

  override get mirror(): number {
    return this._mirror;
  }

  override set mirror(type: number) {
    this._mirror = type;
    SALInterface.SAL_setElementMirrorType(this._sprite, type);
  }

  /** Degrees. Only the picture and the background turn, no children. */
  override get rotate(): number {
    return this._rotate;
  }

  override set rotate(angle: Numeric) {
    this._rotate = Number(angle);
    SALInterface.SAL_setRotate(this._sprite, this._rotate, this.rotateCenterX, this.rotateCenterY);
    this._bgRect?.setRotate(this._rotate);
  }

  /** Insets as "left,right,top,bottom": the picture takes the widget's size, now and whenever it changes. */
  get scale9Grid(): string | undefined {
    return this._scale9Grid;
  }

  set scale9Grid(insets: string | undefined) {
    this._scale9Grid = insets;
    this.setScale9Grid();
  }

  /** With 1 the picture covers the screen. */
  get overspread(): unknown {
    return this._overspread;
  }

  set overspread(isSpread: unknown) {
    this._overspread = isSpread;
    if (Number(isSpread) !== 1) return;
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = SystemViewStatic;
    this.sizeGrid([1, 1, 1, 1], SCREEN_WIDTH / BASE_RATIO_SCALE, SCREEN_HEIGHT / BASE_RATIO_SCALE);
  }

  /** 0 left, 1 in the middle, 2 right. */
  get alignHorizontal(): unknown {
    return this._alignHorizontal;
  }

  set alignHorizontal(side: unknown) {
    this._alignHorizontal = side;
    const place = Number(side);
    if (place === 0) this.left = 0;
    if (place === 1) this.horizontal = 0;
    if (place === 2) this.right = 0;
  }

  /** 0 at the top, 1 in the middle, 2 at the bottom. */
  get alignVertical(): unknown {
    return this._alignVertical;
  }

  set alignVertical(side: unknown) {
    this._alignVertical = side;
    const place = Number(side);
    if (place === 0) this.top = 0;
    if (place === 1) this.vertical = 0;
    if (place === 2) this.bottom = 0;
  }

  // Loading

  checkURLLegal(address: string): string {
    return SystemRES.instance.checkURLLegal(address);
  }

  /** The address of a key; empty for what is none. A role's picture is "key||size||mood". */
  getLogicPluginPath(value: string): string {
    if (!value.includes(ROLE_PICTURE)) return SystemRES.instance.getResoucePath(value);
    const [key, size, mood] = value.split('||');
    return SystemRES.instance.getResoucePath(key, size, mood);
  }

  /** Hands the address to the host. */
  changeSrc(): void {
    this.isRefreshAutoWH = true;
    SALInterface.SAL_resetElement(this._sprite, this._src);
    this._stopWaiting();
    if (this._src) this._patience = SALInterface.SAL_setTimeout(() => this.noticeLoadComplete(), PATIENCE);
    if (this._isThere) this.refreshSpriteScale();
  }

  /** Whether the host shows the picture already; else the former one stays until then. */
  private get _isThere(): boolean {
    return SALInterface.SAL_checkSRCPreloaded(null, this._src);
  }

  /** Draws the picture on show in its full size, however few pixels it has. */
  refreshSpriteScale(): void {
    const size = SystemRES.instance.pixelSizeOf(this._src);
    if (size === this._pixelSize) return;
    this._pixelSize = size;
    SALInterface.SAL_setElementScale(this._sprite, size, size);
    this.setRectClip();
    if (this._slicing) this._slice();
  }

  /** Tells of a picture that is there, or can't be had, at the end of the frame's step. */
  noticeLoadComplete(): void {
    this.parentInvalid();
    SystemTimer.instance.callLater(this._tellLoaded, this);
  }

  // States

  /** What taps have made of the picture, one of `PictureState`. */
  get status(): number {
    return this._status;
  }

  set status(status: Numeric) {
    this._isFocus = Number(status) === PictureState.FOCUSED;
    this.changeStatus(Number(status));
  }

  changeStatus(status: number): void {
    this._rect.clear();
    const [picture, color] = this._look(status);
    if (picture) this._load(picture);
    else if (this._hasStatesPicture) this._load(this._normal || this._given);
    if (!picture && color) this.changeRectColor(this._rect, color);
    this._hasStatesPicture = Boolean(picture) && status !== PictureState.NORMAL;
    this._status = status;
    if (status !== PictureState.PRESSED) this.dispatch(UIBaseView.CHANGE_DATA, ['status', status]);
  }

  // Stretching

  override resizeWidthHeight(): void {
    super.resizeWidthHeight();
    if (this._scale9Grid) this.setScale9Grid();
  }

  /** Stretches the picture once. */
  sizeGrid(insets: Insets, width: number, height: number): void {
    this._slicing = { insets, width, height };
    this._slice();
  }

  setScale9Grid(): void {
    const insets = this._scale9Grid?.split(',').map(Number);
    if (insets?.length !== 4 || insets.some(Number.isNaN)) return;
    const { innerWidth, innerHeight } = this;
    if (innerWidth && innerHeight) this.sizeGrid(insets as unknown as Insets, innerWidth, innerHeight);
  }

  cancelScale9Grid(): void {
    this._scale9Grid = '';
    this._slicing = null;
    this._slice();
  }

  /** The point of the picture that sits at the widget's position and that it turns about. */
  override setAnchor(x: number, y: number): void {
    this._anchorX = x;
    this._anchorY = y;
    this.rotateCenterX = x;
    this.rotateCenterY = y;
    SALInterface.SAL_setElementAnchor(this._sprite, x, y);
  }

  /** Turns the picture to an angle, in milliseconds. */
  rotateAni(angle: number, time: number, loop = false): void {
    this._rotateTween = SystemTween.get(this, loop).to({ rotate: angle }, time);
  }

  stopRotateTween(): void {
    this._rotateTween?.stop();
  }

  /** Moves the picture within the widget, by fractions of the screen. */
  setPosition(x: number, y: number): void {
    SALInterface.SAL_setPosition(this._sprite, x, y);
  }

  /** The picture's own size. */
  getTextureInfo(): { _width: number; _height: number } {
    return { _width: this.imageWidth, _height: this.imageHeight };
  }

  /** As the picture is shown. */
  getImageWidth(): number {
    return SALInterface.SAL_getElementWidth(this._sprite) * this._pixelSize;
  }

  getImageHeight(): number {
    return SALInterface.SAL_getElementHeight(this._sprite) * this._pixelSize;
  }

  // A part of the picture: it's cut once all four numbers are known, and stays cut when it's switched off

  get r_x(): number | undefined {
    return this._clip.x;
  }

  set r_x(x: Numeric) {
    this._clip.x = Number(x);
    this.setRectClip();
  }

  get r_y(): number | undefined {
    return this._clip.y;
  }

  set r_y(y: Numeric) {
    this._clip.y = Number(y);
    this.setRectClip();
  }

  get r_w(): number | undefined {
    return this._clip.w;
  }

  set r_w(width: Numeric) {
    this._clip.w = Number(width);
    this.setRectClip();
  }

  get r_h(): number | undefined {
    return this._clip.h;
  }

  set r_h(height: Numeric) {
    this._clip.h = Number(height);
    this.setRectClip();
  }

  set isRectShown(isShown: unknown) {
    this._isRectShown = typeof isShown === 'string' ? Tools.readJson(isShown, this._isRectShown) : isShown;
    this.setRectClip();
  }

  setRectClip(): void {
    const { x, y, w, h } = this._clip;
    if (x === undefined || y === undefined || !w || !h || !Number(this._isRectShown)) return;
    const [width, height, left, top] = [w, h, x, y].map(length => length / this._pixelSize);
    SALInterface.SAL_setElementClip(this._sprite, width, height, left, top);
  }

  /** Shows one frame of a larger picture. */
  setAtlas(url: string, frame: Frame, imageWidth = 0, imageHeight = 0): void {
    const shown = this._atlas;
    if (shown?.url === url && frame.every((length, at) => length === shown.frame[at])) {
      this.dispatch(UIBaseView.LOAD_COMPLETE);
      return;
    }
    this._atlas = { url, frame, imageWidth, imageHeight };
    const tell = (isLoaded: boolean) => () => this.dispatch(UIBaseView.LOAD_COMPLETE, isLoaded);
    const sprite = SALInterface.SALSprite(url, tell(true), tell(false));
    const [x, y, width, height] = frame;
    SALInterface.SAL_setElementClip(sprite, width, height, x, y);
    this._replaceSprite(sprite);
  }

  // A picture that is revealed along its edge, and figures in its place

  /** Shows as much of the picture as an arc has swept. It waits until the widget has a size. */
  setMask(type?: number | null, information?: ArcReveal | null): void {
    this.maskInfo = type == null || !information ? null : { type, information };
    if (!this.maskInfo) return;
    if (this.innerWidth > 0 && this.innerHeight > 0) this.updateMask();
    else this._updateMaskLater();
  }

  updateMask(): void {
    if (!this.maskInfo) return;
    const { innerWidth: width, innerHeight: height } = this;
    if (Math.max(width, height) <= 0) {
      this._updateMaskLater();
      return;
    }
    const { type, information } = this.maskInfo;
    this.maskInfo = null;
    if (type === ARC) SALInterface.SAL_setMask(this._sprite, arcReveal(width, height, information), null);
  }

  /** Draws a disc or sector (0), a rectangle (1) or a line (2) in place of the picture. */
  drawShape(type: number, data: FigureData): void {
    const { shape, width, height } = figure(type, data);
    const element = SALInterface.SALShape();
    this._replaceSprite(element);
    SALInterface.SAL_setElementSize(element, width, height);
    SALInterface.SAL_drawShape(element, shape, () => this.dispatch(UIBaseView.LOAD_COMPLETE));
  }

  drawGraphic(
    color: string,
    width: number,
    height: number,
    alpha?: number,
    type = 'roundRectangle',
    direction = 'all',
  ): void {
    const element = SALInterface.SALShape();
    const shape = { x: 0, y: 0, type, width, height, alpha: alpha || 1, color, direction };
    SALInterface.SAL_drawShape(element, shape);
    this._replaceSprite(element);
  }

  override dispose(): void {
    this._stopWaiting();
    SystemTween.removeTween(this);
    super.dispose();
    this._rect.dispose();
    this._bgRect = undefined;
    this._sprite = null;
  }

  /** Puts another element in the picture's place, beneath the children. */
  protected _replaceSprite(sprite: HostElement): void {
    SALInterface.SAL_destroyElement(this._sprite);
    this._sprite = sprite;
    this._pixelSize = 1;
    this.isRefreshAutoWH = true;
    SALInterface.SAL_addElement(this._node, sprite);
    for (const child of this._childList) SALInterface.SAL_addElement(this._node, child.node);
  }

  protected _createPicture(url: string): HostElement {
    return SALInterface.SALSprite(
      url,
      () => this._onLoaded(),
      () => this._onFailed(),
    );
  }

  private _stopWaiting(): void {
    SALInterface.SAL_clearTimeout(this._patience);
    this._patience = undefined;
  }

  private _onFailed(): void {
    this._stopWaiting();
    this.noticeLoadComplete();
  }

  private _onLoaded(): void {
    // Some hosts answer for an empty address, too.
    if (!this._src && !this._atlas) return;
    this._stopWaiting();
    if (this._isThere) this.refreshSpriteScale();
    this._measurePicture();
    // A picture that stands by its middle or its far edge does so from now on.
    this.isRefreshAutoWH = true;
    this._needRefreshLayout = true;
    this.noticeLoadComplete();
    if (this._scale9Grid) this.setScale9Grid();
  }

  /** While it's stretched, a picture measures as large as it's drawn. */
  private _measurePicture(): void {
    if (this._slicing) SALInterface.SAL_ninePartDivide(this._sprite, null);
    this.imageWidth = this.getImageWidth();
    this.imageHeight = this.getImageHeight();
    if (this._slicing) this._slice();
  }

  private _slice(): void {
    if (!this._slicing) {
      SALInterface.SAL_ninePartDivide(this._sprite, null);
      return;
    }
    const { insets, width, height } = this._slicing;
    const size = this._pixelSize;
    const [left, right, top, bottom] = insets.map(inset => inset / size);
    SALInterface.SAL_ninePartDivide(this._sprite, [top, bottom, left, right], width / size, height / size);
  }

  private _tellLoaded(): void {
    this.dispatch(UIBaseView.LOAD_COMPLETE, true);
  }

  private _updateMaskLater(): void {
    this.once(UIBaseView.LOAD_COMPLETE, this.updateMask, this);
  }

  private _look(status: number): [picture?: string, color?: string] {
    if (status === PictureState.FOCUSED) return [this.focused, this.focusedColor];
    if (status === PictureState.PRESSED) return [this.pressed, this.pressedColor];
    return [this._normal, this.normalColor];
  }

  private _onDown(): void {
    this._isPressedHere = true;
    if (this.pressed || this.pressedColor) this.changeStatus(PictureState.PRESSED);
  }

  /** A finger may come from elsewhere and be lifted here: that's no tap. */
  private _onUp(): void {
    if (!this._isPressedHere) return;
    this._isPressedHere = false;
    this._isFocus = !this._isFocus;
    if (this._isFocus && (this.focused || this.focusedColor)) this.changeStatus(PictureState.FOCUSED);
    else if (this._status !== PictureState.NORMAL) this.changeStatus(PictureState.NORMAL);
  }

  /** The finger has left, or drags what the picture stands in. */
  private _onCancel(): void {
    this._isPressedHere = false;
    if (this._status !== PictureState.PRESSED) return;
    this.changeStatus(this._isFocus ? PictureState.FOCUSED : PictureState.NORMAL);
  }
}
