import type { SceneFlag } from '../../engine/sal/SYSInterface';
import { CErrorType } from '../interface/CultivateInterface';
import { UIBaseView } from '../middleWidget/UIBaseView';
import { SceneData } from '../SceneData';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemErrorWatch } from '../tool/error/SystemErrorWatch';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import type { LayoutNode } from '../tool/Tools';
import { sysDictionary } from '../tool/utils/sysDictionary';
import { SkinMap } from './SkinMap';

/** How far a layout has been built. */
const NEW = 0;
const PARSING = 1;
const LOADING = 2;
const COMPLETE = 3;

/** A showcase, as its layout is built: it counts the widgets of its own template itself. */
interface Showcase extends UIBaseView {
  readonly isPreparing?: boolean;
  init(layout: LayoutNode): void;
}

/** Builds widgets from a layout, knows them by their names, and shows itself once all their pictures are there. */
export class SystemComponent extends UIBaseView {
  /** Widgets that haven't loaded yet. */
  compLength = 0;
  $status = NEW;
  /** Runs once, when the layout is complete. */
  completeCallback: (() => void) | null = null;
  /** By the author's name for them; a later one takes the name over. */
  readonly childDic = new sysDictionary<UIBaseView>();
  /** All of them, by their own numbers. */
  readonly childItems = new sysDictionary<UIBaseView>();
  /** By the layout's id. */
  readonly childItemsId = new sysDictionary<UIBaseView>();

  constructor() {
    super();
    this.visible = false;
    this.setStageWH();
  }

  set skin(layout: LayoutNode) {
    this.$status = PARSING;
    this.$initAttribute(layout.attribute);
    this.buildChildren(layout);
  }

  /** Shows what stands below a layout's root. */
  protected buildChildren({ children }: LayoutNode): void {
    this.$status = PARSING;
    this.parseSkin(this, children);
    if (this.isDispose) return;
    this.$status = LOADING;
    if (this.compLength === 0) this.childrenCreated();
  }

  parseSkin(parentDom: UIBaseView, nodes: readonly LayoutNode[] = []): void {
    for (const node of nodes) {
      if (this.isDispose) return;
      if (node.name === 'Include') this._addShowcase(parentDom, node);
      else this._addWidget(parentDom, node);
    }
  }

  /** The kind of the scene around it. */
  get isSys(): SceneFlag {
    return 0;
  }

  /** Whether a placement has its showcase; the author hears of one that hasn't. */
  checkNode({ name, attribute }: LayoutNode): boolean {
    if (name !== 'Include' || attribute.type !== 'ShopWin') return true;
    if (SceneData.getItemLayoutByAlias(attribute.typeId, this.isSys)) return true;
    SystemErrorWatch.instance.show(CErrorType.CREATE_NODE_ERROR, { type: '橱窗', id: attribute.id });
    return false;
  }

  /** Whether the layout stands; it's built once, unless `disposeChild` makes room for another. */
  protected get isBuilt(): boolean {
    return this.$status === COMPLETE;
  }

  get isBuilding(): boolean {
    return this.$status === PARSING || this.$status === LOADING;
  }

  /** After a load: whether showcases in it are still preparing themselves. Then it's complete only once they are. */
  awaitShowcases(): boolean {
    const showcases = this.childItems.values.filter(item => (item as Showcase).isPreparing);
    for (const showcase of showcases) this._waitFor(showcase);
    if (showcases.length > 0) this.$status = LOADING;
    return showcases.length > 0;
  }

  childrenCreated(): void {
    this.$status = COMPLETE;
    this.complete();
    this.showBuilt();
    const callback = this.completeCallback;
    this.completeCallback = null;
    callback?.();
  }

  protected showBuilt(): void {
    this.visible = true;
  }

  /** A widget has its attributes, but no children yet. */
  onAddParted(_dom: UIBaseView): void {}

  // Finding widgets

  insertDomByName(name: string, target: UIBaseView): void {
    this.childDic.insert(name, target);
  }

  getTargetByName(name: string): UIBaseView | undefined {
    return this.childDic.getValue(name);
  }

  removeDomByName(name: string): void {
    this.childDic.remove(name);
  }

  pushChildItemById(id: number, item: UIBaseView): void {
    this.childItems.insert(id, item);
  }

  removeDomById(id: number): void {
    this.childItems.remove(id);
  }

  insertTargetById(id: string | number, target: UIBaseView): void {
    this.childItemsId.insert(id, target);
  }

  getTargetById(id: string | number): UIBaseView | undefined {
    return this.childItemsId.getValue(id);
  }

  removeTargetById(id: string | number): void {
    this.childItemsId.remove(id);
  }

  setStageWH(): void {
    this.w = SystemViewStatic.SCREEN_WIDTH / SystemViewStatic.BASE_RATIO_SCALE;
    this.h = SystemViewStatic.SCREEN_HEIGHT / SystemViewStatic.BASE_RATIO_SCALE;
  }

  /** Ready for another layout. */
  disposeChild(): void {
    this.removeAllChild();
    this.$status = NEW;
    this.compLength = 0;
    this.childItems.clear();
    this.childDic.clear();
    this.childItemsId.clear();
  }

  override dispose(): void {
    super.dispose();
    this.childDic.dispose();
    this.childItems.dispose();
    this.childItemsId.dispose();
  }

  private _addShowcase(parent: UIBaseView, node: LayoutNode): void {
    const layout = this.checkNode(node) ? SceneData.getIncludeXml(node, this.isSys) : undefined;
    const showcase = layout && (SkinMap.getClass('ShopWin') as Showcase | null);
    if (!showcase) {
      AuthorLog.tell(`there is no showcase "${node.attribute.typeId}"`);
      return;
    }
    parent.addChild(showcase);
    this._waitFor(showcase);
    this._build(showcase, () => showcase.init(layout));
  }

  private _addWidget(parent: UIBaseView, node: LayoutNode): void {
    const widget = SkinMap.getClass(node.name, node.attribute);
    if (!widget) {
      // Blanks and comments between the tags are no mistake.
      if (node.name !== '#text') AuthorLog.tell(`there is no kind of widget "${node.name}"`);
      return;
    }
    if (isAwaited(node)) this._waitFor(widget);
    parent.addChild(widget);
    this._build(widget, () => {
      widget.$initAttribute(node.attribute);
      this.onAddParted(widget);
    });
    this.parseSkin(widget, node.children);
  }

  /** One that can't take what the layout says of it isn't waited for. */
  private _build(widget: UIBaseView, build: () => void): void {
    try {
      build();
    } catch (error) {
      AuthorLog.tell(`widget ${widget.alias ?? widget.id} fails:`, error);
      widget.dispatch(UIBaseView.LOAD_COMPLETE);
    }
  }

  private _waitFor(widget: UIBaseView): void {
    this.compLength++;
    widget.once(UIBaseView.LOAD_COMPLETE, this._onLoaded, this);
  }

  private _onLoaded(): void {
    this.compLength--;
    if (this.$status === LOADING && this.compLength === 0) this.childrenCreated();
  }
}

/** Whether a layout is complete only when this widget has loaded. */
function isAwaited({ name, attribute }: LayoutNode): boolean {
  if (name === 'ImgView') return Boolean(attribute.normal || attribute.src);
  return name === 'ListView' || name === 'Button';
}
