import type { CommonScript } from '../component/CommonScript';
import type { UIDataScript } from '../component/UIDataScript';
import { AttributeKind, type Attributes, type WidgetScene } from '../interface/CultivateInterface';
import type { BindViewExample } from '../systemData/BindViewExample';
import { CultivateDisplayObject, type Numeric } from './CultivateDisplayObject';
import { Rect, type Rgb } from './Rect';

export { AttributeKind };

const { TEXT, NUMBER, SHOWN } = AttributeKind;

/** What every widget takes, in the order that counts: sizes before the background, single scales after the zoom. */
const BASE_ATTRIBUTES: readonly (readonly [key: string, kind: number])[] = [
  ['x', NUMBER],
  ['y', NUMBER],
  ['w', NUMBER],
  ['h', NUMBER],
  ['alpha', NUMBER],
  ['zoom', NUMBER],
  ['alias', TEXT],
  ['id', NUMBER],
  ['visible', TEXT],
  ['clickEvents', TEXT],
  ['interceptEvent', NUMBER],
  ['backgroundColor', TEXT],
  ['background', TEXT],
  ['scaleX', NUMBER],
  ['scaleY', NUMBER],
];

const MOST_OPAQUE = 255;
const PERCENT = 100;
const BLACK: Rgb = [0, 0, 0];

/** Whether a constraint holds. */
const isSet = (length: number | undefined): length is number => length !== undefined && !Number.isNaN(length);

/**
 * The base of all widgets: attributes by name, a place in a scene, constraints against the parent, and the notice that
 * everything is there. A widget takes its constraints once a frame, and only after one has changed.
 *
 * Layouts, scripts, saves and the menu's markup name the properties of widgets: many have no other caller.
 */
export class UIBaseView extends CultivateDisplayObject {
  static readonly LOAD_COMPLETE: string = 'loadcomplete';
  static readonly CHANGE_DATA: string = 'changeData';
  static readonly DEPEND_DATA_CHANGE: string = 'depend_data_change';

  /** The kind that saves know it by, one of `ComponentTypeEnum`; others aren't saved. */
  $type?: number;
  $dataComponent?: UIDataScript;
  /** The first attributes are there: changes count for saves from now on. */
  $isInit = false;
  /** Some attributes follow variables. */
  hasBindValue = false;
  /** What they follow; null for one that no longer follows what its layout says. */
  $followed?: Map<string, BindViewExample | null>;

  protected _scene: WidgetScene | null = null;
  protected _dataSource: Attributes | null = null;
  protected components: CommonScript[] = [];
  protected _clickEvents?: string;
  protected _zoom = 1;
  protected _backgroundColor?: string;
  protected _bgRect?: Rect;
  protected _background: unknown;
  protected _alias?: string;
  protected _id?: string | number;
  protected _left?: number;
  protected _right?: number;
  protected _top?: number;
  protected _bottom?: number;
  protected _horizontal?: number;
  protected _vertical?: number;
  protected _needRefreshLayout = false;
  /** Its parts were all there at least once. */
  protected _init = false;

  // Components

  /** The attributes as the layout has them. */
  setDataSource(attributes: Attributes | null): void {
    this._dataSource = attributes;
  }

  getDataSource(): Attributes | null {
    return this._dataSource;
  }

  setDataComponent(component: UIDataScript): void {
    this.$dataComponent = component;
    component.owner = this;
    component._onAdded();
  }

  addComponent(component: CommonScript): void {
    this.components.push(component);
    component.owner = this;
    component._onAdded();
  }

  /** By the name of its class. */
  getComponent(name: string): CommonScript | undefined {
    return this.components.find(component => component.constructor.name === name);
  }

  override dispose(): void {
    this.dispatch('ui_destory');
    this._bgRect?.dispose();
    super.dispose();
  }

  override update(): void {
    super.update();
    this.layoutUpdate();
  }

  layoutUpdate(): void {
    if (!this._needRefreshLayout) return;
    this.refreshLayout();
    this._needRefreshLayout = false;
  }

  /** The scene or showcase that it stands in. Its events come from here down, `addToStage` from below up. */
  get scene(): WidgetScene | null {
    return this._scene;
  }

  set scene(scene: WidgetScene | null | undefined) {
    this._scene = scene ?? null;
    this.registToScene();
    this.dispatch('add_to_stage');
    if (!scene) return;
    for (const child of this._childList) if (child instanceof UIBaseView) child.scene = this.innerScene;
    this.addToStage();
  }

  /** What its children take for their scene. */
  protected get innerScene(): WidgetScene | null {
    return this._scene;
  }

  // Attributes with a rule of their own

  /** The event list of the scene that a tap starts. Once there is one, only its name changes. */
  get clickEvents(): string | undefined {
    return this._clickEvents;
  }

  set clickEvents(name: string | undefined) {
    if (!name) return;
    if (!this.touchEable) this.touchEable = true;
    if (!this._clickEvents) this.click(this.$handleClick, this);
    this._clickEvents = name;
  }

  $handleClick(): void {
    this.dispatch('ui_click');
  }

  override get rotate(): number {
    return super.rotate;
  }

  override set rotate(angle: Numeric) {
    super.rotate = angle;
    this._bgRect?.setRotate(this._rotate);
  }

  get zoom(): number {
    return this._zoom;
  }

  set zoom(zoom: Numeric) {
    this._zoom = Number(zoom);
    this.scaleX = this._zoom;
    this.scaleY = this._zoom;
  }

  /** "#rrggbb", drawn in the size of the moment. */
  get backgroundColor(): string | undefined {
    return this._backgroundColor;
  }

  set backgroundColor(color: string | undefined) {
    this._backgroundColor = color;
    this.changeRectColor(this._ground, color);
  }

  get z(): number {
    return this.zIndex;
  }

  set z(index: Numeric) {
    this.zIndex = index;
  }

  /** Means something to some kinds only. */
  get background(): unknown {
    return this._background;
  }

  set background(background: unknown) {
    this._background = background;
  }

  /** The author's name for it. */
  get alias(): string | undefined {
    return this._alias;
  }

  set alias(alias: string | undefined) {
    this._alias = alias;
    this.registToScene();
  }

  /** The layout's number for it; saves find it by that. */
  get id(): string | number | undefined {
    return this._id;
  }

  set id(id: string | number | undefined) {
    this._id = id;
  }

  /** 0 lets taps through, 1 stops them. */
  get interceptEvent(): number {
    return this.mouseThrough === true ? 0 : 1;
  }

  set interceptEvent(isStopping: Numeric) {
    this.mouseThrough = !Number(isStopping);
  }

  // Constraints against the parent; what is no number ends one

  get left(): number | undefined {
    return this._left;
  }

  set left(left: Numeric) {
    this._left = Number(left);
    this.needDraw();
  }

  get right(): number | undefined {
    return this._right;
  }

  set right(right: Numeric) {
    this._right = Number(right);
    this.needDraw();
  }

  get top(): number | undefined {
    return this._top;
  }

  set top(top: Numeric) {
    this._top = Number(top);
    this.needDraw();
  }

  get bottom(): number | undefined {
    return this._bottom;
  }

  set bottom(bottom: Numeric) {
    this._bottom = Number(bottom);
    this.needDraw();
  }

  /** Offset from the middle. */
  get horizontal(): number | undefined {
    return this._horizontal;
  }

  set horizontal(offset: Numeric) {
    this._horizontal = Number(offset);
    this.needDraw();
  }

  /** Offset from the middle. */
  get vertical(): number | undefined {
    return this._vertical;
  }

  set vertical(offset: Numeric) {
    this._vertical = Number(offset);
    this.needDraw();
  }

  /** The next frame takes the constraints. */
  needDraw(): void {
    this._needRefreshLayout = true;
  }

  get w(): number {
    return this.width;
  }

  set w(width: Numeric) {
    this.width = width;
  }

  get h(): number {
    return this.height;
  }

  set h(height: Numeric) {
    this.height = height;
  }

  // Background

  /** Fills a rectangle with a colour; without one there is none. */
  changeRectColor(rect: Rect, color?: string): void {
    if (!color) rect.clear();
    else if (rect.radius) this.setBgRadius(rect.radius);
    else rect.drawRect(this.innerWidth, this.innerHeight, this.hex2Rgb(color));
  }

  setBgRadius(radius: number): void {
    const ground = this._ground;
    ground.radius = radius;
    if (!this._backgroundColor) return;
    const { innerWidth, innerHeight } = this;
    ground.drawBorderRadiusRect(radius, innerWidth, innerHeight, this.hex2Rgb(this._backgroundColor));
  }

  // Life in a scene

  override addChild(child: CultivateDisplayObject): void {
    super.addChild(child);
    if (this._scene && !this.isDispose && child instanceof UIBaseView) child.scene = this.innerScene;
  }

  /** Runs when it comes into a scene, after its children's. */
  addToStage(): void {}

  /** With no part left to load it's complete, each time anew. */
  complete(partsLeft?: number, data?: unknown): void {
    if (partsLeft) return;
    this._init = true;
    this.dispatch(UIBaseView.LOAD_COMPLETE, data);
    this._needRefreshLayout = true;
    this.customLayout();
    this.layoutUpdate();
  }

  /** Arranges the children once they are there. */
  customLayout(): void {}

  /** Takes the constraints at once. Right wins over left, bottom over top, and the middle over both. */
  refreshLayout(): void {
    const { parent } = this;
    if (!parent) return;
    if (isSet(this._left)) this.x = this._left;
    if (isSet(this._right)) {
      this.x = parent.innerWidth - this.width - this._right + this.width * this._anchorX;
    }
    if (isSet(this._top)) this.y = this._top;
    if (isSet(this._bottom)) {
      this.y = parent.innerHeight - this.height - this._bottom + this.height * this._anchorY;
    }
    if (isSet(this._horizontal)) {
      this.x = (parent.innerWidth - this.width) / 2 + this._anchorX * this.width + this._horizontal;
    }
    if (isSet(this._vertical)) {
      this.y = (parent.innerHeight - this.height) / 2 + this._anchorY * this.height + this._vertical;
    }
  }

  registToScene(): void {
    this.dispatch('regist_to_scene');
  }

  _insertIdToScene(): void {
    this.dispatch('insert_id_to_scene');
  }

  /** A text that isn't "#rrggbb" is black. */
  hex2Rgb(color?: string): Rgb {
    if (color?.length !== 7) return BLACK;
    const channel = (at: number) => Number.parseInt(color.slice(at, at + 2), 16);
    return [channel(1), channel(3), channel(5)];
  }

  // Attributes by name

  /** Takes the layout's attributes; from then on saves hold what changes. */
  $initAttribute(attributes: Attributes): void {
    this.beforeInitAttribute(attributes);
    this.setAttributes(attributes);
    this.$isInit = true;
    this._insertIdToScene();
    this.onInitAttribute(attributes);
  }

  beforeInitAttribute(_attributes: Attributes): void {}

  onInitAttribute(_attributes: Attributes): void {}

  /**
   * Sets an attribute in the author's units. Texts may hold variables: "#i{key}" is replaced once, with "{{key}}" and
   * "#v{key}" the attribute follows them. Widgets of layouts have the version of their script in its place.
   */
  setAttr(key: string, value: unknown, kind: number = TEXT): void {
    this.takeAttr(key, value, kind, false);
  }

  /** `setAttr`; in layouts an alpha is always 0 to 255, elsewhere one up to 1 is the opacity itself. */
  takeAttr(key: string, value: unknown, kind: number, isLayout: boolean): void {
    if (value === undefined || value === null) return;
    const given = typeof value === 'string' ? this._withValues(key, value) : value;
    if (kind !== SHOWN && typeof given === 'string' && this._follow(key, given, isLayout)) return;
    let taken = kind === NUMBER ? Number(given === 'undefined' ? 0 : given) : given;
    if (key === 'alpha') {
      const alpha = Number(taken);
      taken = !isLayout && alpha > 0 && alpha <= 1 ? alpha : alpha / MOST_OPAQUE;
    } else if (key === 'zoom') {
      taken = Number(taken) / PERCENT;
    }
    this.setProperty(key, taken);
    this.dispatch(UIBaseView.CHANGE_DATA, [key, taken]);
    if (kind === SHOWN) this.$dataComponent?.forget(key);
  }

  setAttributes(attributes: Attributes): void {
    for (const [key, kind] of BASE_ATTRIBUTES) this.setAttr(key, attributes[key], kind);
  }

  /** Whether an attribute's text is to follow variables. */
  hasBindValueFun(text: string): boolean {
    return (text.includes('{{') && text.includes('}}')) || text.includes('#v');
  }

  /** Reads the variables in its attributes again. */
  reDraw(): void {
    this.dispatch('reDraw');
  }

  /** Sets a property by name, in the widget's own units. A new name is kept; what can only be read stays. */
  setProperty(name: string, value: unknown): void {
    Reflect.set(this, name, value);
  }

  getProperty(name: string): unknown {
    return Reflect.get(this, name);
  }

  private get _ground(): Rect {
    this._bgRect ??= new Rect(this._node);
    return this._bgRect;
  }

  private _withValues(key: string, text: string): string {
    if (!text.includes('#i{')) return text;
    this.$dataComponent?.pushIKey(key);
    return this._scene?.replaceI(text) ?? text;
  }

  /** Whether the attribute follows variables from now on. */
  private _follow(key: string, text: string, isLayout: boolean): boolean {
    const scene = this._scene;
    if (!scene || key === 'clickEvents' || !this.hasBindValueFun(text)) return false;
    if (this._dataSource && !isLayout) this._dataSource[key] = text;
    this.hasBindValue = true;
    scene.bindValue(text, this, key);
    return true;
  }
}
