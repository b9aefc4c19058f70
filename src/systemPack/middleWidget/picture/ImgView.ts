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
import { type Frame, type Insets, PictureElement } from './PictureElement';
import { PictureState, PictureTouches } from './PictureTouches';
import type { ArcReveal, FigureData } from './pathFigures';
import { Reveal } from './Reveal';
import { figureElement, frameElement, graphicElement } from './standIns';

const { TEXT, NUMBER } = AttributeKind;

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
/** Milliseconds after which nobody waits for a picture any more. */
const PATIENCE = 5000;

/**
 * A picture by resource key or address. It can have a look of its own while it's held down and after each second tap.
 * Whoever waits for it hears when that is over: it has come, it can't be had, or it has kept him waiting for too long.
 * It's shown whenever it comes.
 *
 * What can stand in the picture's place, and its reveal, are for pages that are built in code: layouts have no words for
 * them.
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
  protected readonly _picture: PictureElement;
  /** The colour of a state; the background has a rectangle of its own. */
  protected _rect: Rect;
  protected _status: number = PictureState.NORMAL;
  protected readonly _finger: PictureTouches;
  protected _hotArea: unknown = 0;
  protected _scale9Grid?: string;
  protected _overspread: unknown = 0;
  protected _alignHorizontal: unknown = 0;
  protected _alignVertical: unknown = 0;
  protected _rotateTween?: SystemTween;
  private _atlas?: { url: string; frame: Frame };
  private _reveal?: Reveal;
  private _patience?: number;

  constructor() {
    super();
    this._picture = new PictureElement(this._createPicture(''));
    SALInterface.SAL_addElement(this._node, this._sprite);
    this._rect = new Rect(this._node);
    this._finger = new PictureTouches(this);
  }

  protected get _sprite(): MaybeElement {
    return this._picture.element;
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
    return SystemRES.instance.isFetched(this._src);
  }

  /** Draws the picture on show in its full size, however few pixels it has. */
  refreshSpriteScale(): void {
    this._picture.pixelSize = SystemRES.instance.pixelSizeOf(this._src);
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
    this._finger.isFocused = Number(status) === PictureState.FOCUSED;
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
    this._picture.stretch(insets, width, height);
  }

  setScale9Grid(): void {
    const insets = this._scale9Grid?.split(',').map(Number);
    if (insets?.length !== 4 || insets.some(Number.isNaN)) return;
    const { innerWidth, innerHeight } = this;
    if (innerWidth && innerHeight) this.sizeGrid(insets as unknown as Insets, innerWidth, innerHeight);
  }

  cancelScale9Grid(): void {
    this._scale9Grid = '';
    this._picture.unstretch();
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

  /** The picture's own size. */
  getTextureInfo(): { _width: number; _height: number } {
    return { _width: this.imageWidth, _height: this.imageHeight };
  }

  // A part of the picture

  get r_x(): number | undefined {
    return this._picture.part.x;
  }

  set r_x(x: Numeric) {
    this._picture.part.x = Number(x);
    this.setRectClip();
  }

  get r_y(): number | undefined {
    return this._picture.part.y;
  }

  set r_y(y: Numeric) {
    this._picture.part.y = Number(y);
    this.setRectClip();
  }

  get r_w(): number | undefined {
    return this._picture.part.w;
  }

  set r_w(width: Numeric) {
    this._picture.part.w = Number(width);
    this.setRectClip();
  }

  get r_h(): number | undefined {
    return this._picture.part.h;
  }

  set r_h(height: Numeric) {
    this._picture.part.h = Number(height);
    this.setRectClip();
  }

  set isRectShown(isShown: unknown) {
    const { part } = this._picture;
    part.isCut = Boolean(Number(typeof isShown === 'string' ? Tools.readJson(isShown, part.isCut) : isShown));
    this.setRectClip();
  }

  setRectClip(): void {
    this._picture.cut();
  }

  // What is shown in the picture's place

  /** Shows one frame of a larger picture. */
  setAtlas(url: string, frame: Frame): void {
    const shown = this._atlas;
    if (shown?.url === url && frame.every((length, at) => length === shown.frame[at])) {
      this.dispatch(UIBaseView.LOAD_COMPLETE);
      return;
    }
    this._atlas = { url, frame };
    this._replaceSprite(
      frameElement(url, frame, isThere => this.dispatch(UIBaseView.LOAD_COMPLETE, isThere)),
    );
  }

  /** Draws a disc or sector (0), a rectangle (1) or a line (2). */
  drawShape(type: number, data: FigureData): void {
    this._replaceSprite(figureElement(type, data, () => this.dispatch(UIBaseView.LOAD_COMPLETE)));
  }

  drawGraphic(
    color: string,
    width: number,
    height: number,
    alpha?: number,
    type = 'roundRectangle',
    direction = 'all',
  ): void {
    this._replaceSprite(graphicElement({ type, width, height, alpha: alpha || 1, color, direction }));
  }

  /** Shows as much of the picture as an arc has swept. It waits until the widget has a size. */
  setMask(type?: number | null, information?: ArcReveal | null): void {
    this._reveal ??= new Reveal(this, this._picture);
    this._reveal.set(type, information);
  }

  override dispose(): void {
    this._stopWaiting();
    SystemTween.removeTween(this);
    super.dispose();
    this._bgRect = undefined;
  }

  protected override _endElements(): void {
    this._rect.dispose();
    SALInterface.SAL_destroyElement(this._picture.element);
    this._picture.element = null;
    super._endElements();
  }

  /** Puts another element in the picture's place, beneath the children. */
  protected _replaceSprite(sprite: HostElement): void {
    this._picture.replace(sprite);
    this.isRefreshAutoWH = true;
    SALInterface.SAL_addElement(this._node, sprite);
    for (const { node } of this._childList) {
      SALInterface.SAL_removeElement(this._node, node);
      SALInterface.SAL_addElement(this._node, node);
    }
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
    [this.imageWidth, this.imageHeight] = this._picture.measure();
    // A picture that stands by its middle or its far edge does so from now on.
    this.isRefreshAutoWH = true;
    this._needRefreshLayout = true;
    this.noticeLoadComplete();
    if (this._scale9Grid) this.setScale9Grid();
  }

  private _tellLoaded(): void {
    this.dispatch(UIBaseView.LOAD_COMPLETE, true);
  }

  private _look(status: number): [picture?: string, color?: string] {
    if (status === PictureState.FOCUSED) return [this.focused, this.focusedColor];
    if (status === PictureState.PRESSED) return [this.pressed, this.pressedColor];
    return [this._normal, this.normalColor];
  }
}
