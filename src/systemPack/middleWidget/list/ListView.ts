import { UIDataScript } from '../../component/UIDataScript';
import { type Attributes, ComponentTypeEnum, type DataListener } from '../../interface/CultivateInterface';
import { SceneData } from '../../SceneData';
import { type CellRecord, ShopWinList } from '../../ShopWin/ShopWinList';
import { SystemTimer } from '../../tool/SystemTimer';
import { type LayoutNode, Tools } from '../../tool/Tools';
import { sysDictionary } from '../../tool/utils/sysDictionary';
import type { Numeric } from '../CultivateDisplayObject';
import { ImgView } from '../picture/ImgView';
import { AttributeKind, UIBaseView } from '../UIBaseView';
import { CellStatus, List, type ListCell } from './List';

const { TEXT, NUMBER } = AttributeKind;

/** What lists take beside all widgets, in this order: the selection comes when all else is known. */
const ATTRIBUTES: readonly (readonly [key: string, kind: number])[] = [
  ['checkModel', NUMBER],
  ['bindSelectType', NUMBER],
  ['bindSelectKey', TEXT],
  ['gridNum', NUMBER],
  ['itemCount', NUMBER],
  ['selectPic', TEXT],
  ['childItem', TEXT],
  ['childItems', TEXT],
  ['checkLimit', NUMBER],
  ['rowSpace', NUMBER],
  ['columnSpace', NUMBER],
  ['interfaceEvents', TEXT],
  ['bindEvents', TEXT],
  ['selectedItem', TEXT],
];

/** The key under which the one selected row is kept, where only one can be. */
const SINGLE = 0;

interface Selection {
  index: number;
  view: ImgView;
}

/** A list as its scene's save keeps it. */
export interface ListSave {
  id: number;
  type: number;
  attributes?: Attributes;
  children?: unknown[];
  dataBase?: unknown[];
  selectIndex?: number | number[];
}

/** A list that shows a variable of its scene: each element in a showcase of its own, which a tap selects. */
export class ListView extends List {
  childItem?: string;
  childItems?: string;
  /** Variable that takes the selection, as elements or, with `bindSelectType`, as places from 1. */
  bindSelectKey?: string;
  bindSelectType = 0;
  /** 0 when only one row can be selected. */
  checkModel = 0;
  selectPic?: string;
  interfaceEvents?: string;
  bindEvents?: string;
  private _array: unknown[] = [];
  private _bindArrKey?: string;
  private _record?: CellRecord;
  private _shopWinSkinData?: LayoutNode;
  private readonly _selectItems = new sysDictionary<Selection>();
  private _itemCount = 0;
  private _checkLimit = Number.NaN;
  private _selectedItem: unknown;
  private _isSelecting = false;
  private _isPlacing = false;
  /** Its rows are those of a save, but not yet on show. */
  private _isRestoring = false;
  private readonly _refresh: DataListener = () => this.reDraw();

  constructor() {
    super();
    this.$type = ComponentTypeEnum.LISTVIEW;
    this.renderTarget = ShopWinList;
    this.setRender(this, this.renderShopWind);
    this.addEventListener('render', this._onRender, this);
    this.addEventListener('selectitem', this.selectItem, this);
  }

  override beforeInitAttribute({ data }: Attributes): void {
    const keys = Tools.readJson<unknown>(data, null);
    const key = Array.isArray(keys) ? keys[0] : undefined;
    if (typeof key !== 'string' || !this.scene) {
      this._giveUp();
      return;
    }
    this._bindArrKey = key;
    this.scene.registBindObj(key, this._refresh);
  }

  override setAttributes(attributes: Attributes): void {
    super.setAttributes(attributes);
    for (const [key, kind] of ATTRIBUTES) this.setAttr(key, attributes[key], kind);
  }

  override onInitAttribute({ orientation }: Attributes): void {
    this.orientation = orientation ?? this.orientation;
    this.setViewPortWH(this.innerWidth, this.innerHeight);
    const layout =
      this.childItem === undefined ? undefined : SceneData.getLayoutNode(this.childItem, this.scene?.isSys);
    if (!layout) return;
    const { w, h } = layout.attribute;
    const { variables_area, scripts, event_lib, params_1 } = layout.otherData;
    this._record = {
      typeId: this.childItem!,
      bindEvents: Tools.readJson(this.bindEvents, {}),
      variables_area,
      scripts,
      event_lib,
      inKey: params_1?.in_key,
      w,
      h,
      interfaceEvents: this.interfaceEvents,
    };
    this._shopWinSkinData = layout;
  }

  // The rows

  get listViewData(): unknown[] {
    return this._array;
  }

  /** A list, or one as JSON. Later changes of it reach the rows only through the variable's notice. */
  set listViewData(data: unknown) {
    const rows = typeof data === 'string' ? Tools.readJson<unknown>(data, null) : Tools.depCopy(data);
    if (!Array.isArray(rows)) {
      this._giveUp();
      return;
    }
    this._array = rows;
    const cap = this._itemCount;
    this.numItems = cap && cap < rows.length ? cap : rows.length;
  }

  /** The most rows that are shown; 0 for all. */
  get itemCount(): number {
    return this._itemCount;
  }

  set itemCount(count: Numeric) {
    this._itemCount = Number(count);
    if (this._itemCount && this._itemCount < this.numItems) this.numItems = this._itemCount;
  }

  /** Reads the variable again. */
  override reDraw(): void {
    if (!this._bindArrKey || !this.scene) return;
    const read = (key: string) => this.scene!.getValueFromDataManager(key, this._refresh);
    const value = read(this._bindArrKey);
    const source = (value as { sourceKey?: string } | null)?.sourceKey;
    this.listViewData = source ? read(source) : value;
  }

  renderShopWind([place, item, status]: [number, ListCell, number]): void {
    const cell = item as ShopWinList;
    const row = this._array[place];
    cell._shopwinIndex = place;
    if (!this._shopWinSkinData || !this._record) {
      cell.complete();
      return;
    }
    if (status === CellStatus.SHOWN) {
      cell.refresh(row);
      return;
    }
    cell.$dataComponent?.clear();
    cell.setDataComponent(new UIDataScript());
    if (status === CellStatus.KEPT) {
      cell.reset(row);
      return;
    }
    cell.interceptEvent = this.interceptEvent;
    cell.record = this._record;
    cell.addEventListener(UIBaseView.RESIZE, this._handleInvalid, this);
    cell.init(this._shopWinSkinData, row);
  }

  /** However many rows have a new size, they are placed once, at the end of the frame. */
  private _handleInvalid(): void {
    if (this._isPlacing) return;
    this._isPlacing = true;
    SystemTimer.instance.callLater(() => {
      this._isPlacing = false;
      if (!this.isDispose) this.renderNow();
    });
  }

  private _giveUp(): void {
    console.error('ListView data parse is error');
    if (!this._init) this.complete();
  }

  // The selection

  /** The most rows that taps select together. */
  get checkLimit(): number {
    return this._checkLimit;
  }

  set checkLimit(limit: Numeric) {
    this._checkLimit = Number(limit);
  }

  get selectedItem(): unknown {
    return this._selectedItem;
  }

  /** Places from 1: a number, several of them as a list, or either as a text. They are selected with the next drawing. */
  set selectedItem(places: unknown) {
    this._selectedItem = places;
    if (this._isSelecting) return;
    this._isSelecting = true;
    this.once('render', () => {
      this._isSelecting = false;
      this._selectAtFirst();
    });
  }

  private get _isMultiple(): boolean {
    return this.checkModel !== 0;
  }

  /** A row was tapped. Taps in showcases within a row tell no place: they select nothing. */
  selectItem(place?: unknown): void {
    if (typeof place !== 'number' || !Number.isInteger(place) || place < 0) return;
    if (this._isMultiple) {
      const selected = this._selectItems.getValue(place);
      if (selected) this._unmark(place);
      else if (this._selectItems.length >= this._checkLimit) return;
      else this.setSelectItem(place, place);
    } else {
      this._unmark(SINGLE);
      this.setSelectItem(SINGLE, place);
    }
    this._writeSelection();
  }

  /** Marks a row with the picture of the selection. */
  setSelectItem(key: number, place: number): void {
    const cell = this.getAllItem()[place] as ShopWinList | undefined;
    if (!cell) return;
    this._unmark(key);
    const mask = new ImgView();
    mask.src = this.selectPic;
    mask.mouseThrough = true;
    cell.addChild(mask);
    cell.$maskPic = mask;
    this._selectItems.insert(key, { index: place, view: mask });
  }

  clearSelectItems(): void {
    for (const key of this._selectItems.keys) this._unmark(Number(key));
  }

  /** Where several can be selected, all of them; else the one, if there is one. */
  getSelectIndex(): number | number[] | undefined {
    const places = this._selectItems.values.map(({ index }) => index);
    if (this._isMultiple) return places;
    return places[0] < this.getAllItem().length ? places[0] : undefined;
  }

  private _unmark(key: number): void {
    const selected = this._selectItems.getValue(key);
    if (!selected) return;
    const cell = this.getAllItem()[selected.index] as ShopWinList | undefined;
    if (cell && cell.$maskPic === selected.view) cell.$maskPic = null;
    selected.view.dispose();
    this._selectItems.remove(key);
  }

  /** In a scene from a save the variable has its value already. */
  private _writeSelection(): void {
    if (!this.bindSelectKey || this._isRestoring || this.scene?.isRebuilding) return;
    const places = this._selectItems.values.map(({ index }) => index);
    const values = this.bindSelectType
      ? places.map(place => place + 1)
      : places.map(place => this._array[place]);
    const value = Tools.depCopy(this._isMultiple ? values : values[0]);
    this.scene?.setValueToDataManager(this.bindSelectKey, value, this._refresh);
  }

  /** Rows that were cleared get their marks again; marks of rows that are gone go too. */
  private _onRender(): void {
    const cells = this.getAllItem() as ShopWinList[];
    this._selectItems.forEach((key, { index }) => {
      if (!cells[index]) this._selectItems.remove(key);
      else if (!cells[index].$maskPic) this.setSelectItem(Number(key), index);
    });
  }

  private _selectAtFirst(): void {
    const given = this._selectedItem;
    if (given === undefined || given === null || given === '' || given === 0) return;
    this.clearSelectItems();
    const places = placesOf(given);
    const isThere = (place: number) => place >= 1 && place <= this.getAllItem().length;
    if (Array.isArray(places)) {
      for (const place of places) {
        if (isThere(place)) this.selectItem(place - 1);
        // Without a limit one counts, as works rely on.
        if (!(this._selectItems.length < this._checkLimit)) break;
      }
    } else if (isThere(places)) this.selectItem(places - 1);
    const [only, ...others] = [places].flat();
    if (!this._isMultiple && others.length === 0 && isThere(only)) this.setSelectIndex(only - 1);
  }

  // Saving

  getSaveData(): unknown[] {
    return this._array;
  }

  restore({ attributes, dataBase, children = [], selectIndex }: ListSave): void {
    if (attributes) this.setAttributes(attributes);
    if (!dataBase) return;
    if (dataBase.length > 0) {
      this._isRestoring = true;
      this.once('render', () => this._restoreRows(children, selectIndex));
    }
    this.listViewData = dataBase;
  }

  private _restoreRows(records: unknown[], selected: ListSave['selectIndex']): void {
    this._isRestoring = false;
    (this.getAllItem() as ShopWinList[]).forEach((cell, place) => {
      if (records[place]) cell.restore(records[place] as Parameters<ShopWinList['restore']>[0]);
    });
    this.clearSelectItems();
    if (Array.isArray(selected)) for (const place of selected) this.setSelectItem(place, place);
    else if (selected !== undefined) this.setSelectItem(SINGLE, selected);
    for (const row of this.getAllItem()) row.once(UIBaseView.LOAD_COMPLETE, () => this._tellPrepared());
    this._tellPrepared();
  }

  /** After a load: whether its rows aren't as they were yet. */
  get isPreparing(): boolean {
    return this._isRestoring || (this.getAllItem() as ShopWinList[]).some(({ isPreparing }) => isPreparing);
  }

  private _tellPrepared(): void {
    if (!this.isPreparing) this.complete();
  }

  override dispose(): void {
    if (this.isDispose) return;
    if (this._bindArrKey) this.scene?.removeBindObj(this._bindArrKey, this._refresh);
    this._selectItems.dispose();
    this._array = [];
    super.dispose();
  }
}

/** One place, or several, as authors write them: "3", "2,5" or "[2,5]". */
function placesOf(given: unknown): number | number[] {
  if (Array.isArray(given)) return given.map(Number);
  if (typeof given !== 'string') return Number(given);
  if (given.includes('[')) {
    const list = Tools.readJson<unknown>(given, []);
    return Array.isArray(list) ? list.map(Number) : [];
  }
  return given.includes(',') ? given.split(',').map(Number) : Number(given);
}
