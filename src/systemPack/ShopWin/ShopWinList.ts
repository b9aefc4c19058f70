import type { ShowcaseEntry } from '../../engine/corePack/file/systemDocument';
import type { BaseEventManagerT } from '../eventManager/BaseEventManagerT';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { type LayoutNode, Tools } from '../tool/Tools';
import { ShopWin, type ShowcaseSave } from './ShopWin';

/** What all rows of a list have in common. */
export interface CellRecord extends Pick<ShowcaseEntry, 'variables_area' | 'scripts' | 'event_lib'> {
  /** The showcase's name. */
  typeId: string;
  /** For an element's id the scene's event list that a tap on it runs. */
  bindEvents: Record<string, string>;
  inKey?: string[];
  w?: string;
  h?: string;
  /** JSON, as it stands in the layout. */
  interfaceEvents?: string;
}

/** After so many steps in which nothing has happened a row rests. */
const STEPS_TO_REST = 3;

/** A row of a list: a showcase that is used again for other elements. */
export class ShopWinList extends ShopWin {
  /** Set by the list before `init`. */
  record!: CellRecord;
  /** The picture that marks a selected row. */
  $maskPic: UIBaseView | null = null;
  /** The element that it shows, as JSON. */
  private _element?: string;
  private _stillSteps = 0;
  /** Set by the list: it calls the row to its steps again. */
  $wake?: () => void;

  constructor() {
    super();
    this.click(this.$normalClick, this);
  }

  override init(layout: LayoutNode, element?: unknown): void {
    this._layout = layout;
    this._show(element);
  }

  /** Shows another element from the start. */
  reset(element: unknown): void {
    // Its scripts may have gone on after it left, and built it again.
    this.disposeChild();
    this.baseEventManagerT.dispose();
    this.makeInterpreter();
    this._show(element);
  }

  /** Its element may have changed. */
  refresh(element: unknown): void {
    if (this._keep(element)) this.followInputs();
  }

  /** Leaves its list for a while. */
  recover(): void {
    this.disposeChild();
    this.$maskPic = null;
  }

  /** Only the list changes what its rows show. */
  override reDraw(): void {}

  override callPublicEventLib(caller: BaseEventManagerT, id: string | number): void {
    super.callPublicEventLib(caller, id);
    this._wake();
  }

  override restore(record: ShowcaseSave): void {
    super.restore(record);
    this._wake();
  }

  /** Whether the list may pass it over while nobody sees it. */
  get isAtRest(): boolean {
    return this._stillSteps >= STEPS_TO_REST && !this.$resize && this.isIdle;
  }

  override update(): void {
    this._stillSteps = this.isIdle ? this._stillSteps + 1 : 0;
    super.update();
    if (!this.$resize || this.isDispose) return;
    this._stillSteps = 0;
    this.$resize = false;
    this.isRefreshAutoWH = true;
    this.dispatch('resize');
  }

  override beforeInitAttribute(): void {
    const { typeId, bindEvents, interfaceEvents, scripts, variables_area, event_lib, inKey } = this.record;
    this._typeId = typeId;
    this._bindEvents = bindEvents;
    this._interfaceEvents = Tools.readJson(interfaceEvents, {});
    this.takeEntry({ scripts, variables_area, event_lib, params_1: { in_key: inKey } });
  }

  /** Only its own list hears which row was tapped: one around that counts rows of its own. */
  override dispatchWith(type: string, data?: unknown): void {
    if (type === 'selectitem') this.parent?.parent?.dispatch(type, data);
    else super.dispatchWith(type, data);
  }

  protected override get tapIndex(): number {
    return this._shopwinIndex;
  }

  protected override changBineOutData(): void {}

  protected override showBuilt(): void {
    this.visible = true;
  }

  private _show(element: unknown): void {
    this.$initAttribute({ w: this.record.w, h: this.record.h });
    this._dataManager.reset(this);
    this._dataManager.bineManger = this.sceneManager._dataManager;
    this._element = undefined;
    this._keep(element);
    this.begin();
  }

  protected override get shown(): string | undefined {
    return this._element;
  }

  /** Makes an element the showcase's input; false when it's the one that it has. */
  private _keep(element: unknown): boolean {
    const text = JSON.stringify(element);
    if (text === this._element) return false;
    this._element = text;
    this._wake();
    this._dataManager.registRootData([element], this._inKeys, this._names);
    return true;
  }

  private _wake(): void {
    this._stillSteps = 0;
    this.$wake?.();
  }

  override takeIdleTap(): void {
    this.notice();
  }

  /** A tap beside its elements selects it, too. */
  private $normalClick(): void {
    this.takeIdleTap();
  }
}
