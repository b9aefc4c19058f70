import type { FollowedTexts } from '../../component/UIDataScript';
import { type Attributes, ComponentTypeEnum } from '../../interface/CultivateInterface';
import { UIBaseView } from '../../middleWidget/UIBaseView';
import { type Movement, movementsOf } from '../../tool/movement';
import { SystemTweenMgr } from '../../tool/SystemTweenMgr';

/** A widget as saves keep it; showcases add members of their own. */
export interface WidgetSave {
  id?: string | number;
  type?: number;
  /** What has changed since the layout. */
  attributes?: Attributes;
  /** What attributes follow otherwise than their layout says; older saves don't tell. */
  follows?: FollowedTexts;
  /** What is under way; the attributes tell how it will end. */
  movements?: Movement[];
  children?: WidgetSave[];
  /** Of a list: its rows, and which of them are selected. */
  dataBase?: unknown[];
  selectIndex?: number | number[];
}

interface SavedList extends UIBaseView {
  getAllItem(): UIBaseView[];
  getSaveData(): unknown[];
  getSelectIndex(): number | number[] | undefined;
}

interface SavedShowcase extends UIBaseView {
  getSaveData(): WidgetSave;
}

/** What an opacity of 1 is in attributes. */
const OPAQUE = 255;

/** Writes down what the widgets of a scene look like. */
export class SceneTreeSaver {
  private static _instance?: SceneTreeSaver;

  static get instance(): SceneTreeSaver {
    SceneTreeSaver._instance ??= new SceneTreeSaver();
    return SceneTreeSaver._instance;
  }

  /**
   * The widgets of a scene or a showcase, those in containers included: a load finds each of them by its number. What
   * stands in lists and showcases is in their own records.
   */
  save(view: UIBaseView): WidgetSave[] {
    return view.childList.flatMap(child => {
      if (!(child instanceof UIBaseView)) return [];
      const record = this.saveItem(child);
      const inner = child.$type === undefined && child.id !== undefined ? this.save(child) : [];
      return record ? [record, ...inner] : inner;
    });
  }

  saveItem(widget: UIBaseView): WidgetSave | undefined {
    const record = this._withFollowed(widget, this._recordOf(widget));
    // What moves is saved where it will stand.
    const ends = SystemTweenMgr.getEndProp(widget);
    if (!ends) return record;
    const { alpha } = ends;
    const attributes = {
      ...record?.attributes,
      ...ends,
      ...(alpha === undefined ? {} : { alpha: alpha * OPAQUE }),
    };
    const moving = movementsOf(widget);
    const movements = moving.length > 0 ? { movements: moving } : {};
    return { id: widget.id, type: widget.$type, ...record, attributes, ...movements };
  }

  saveListFile(list: SavedList): WidgetSave {
    const record: WidgetSave = {
      id: list.id,
      type: list.$type,
      children: list.getAllItem().flatMap(item => this.saveItem(item) ?? []),
      attributes: list.$dataComponent?.getChangeData() ?? {},
      dataBase: list.getSaveData(),
    };
    const selectIndex = list.getSelectIndex();
    if (selectIndex !== undefined) record.selectIndex = selectIndex;
    return record;
  }

  /** Of a container only what has changed. */
  saveGeneralFile({ id, $type: type, $dataComponent }: UIBaseView): WidgetSave | undefined {
    const attributes = $dataComponent?.getChangeData();
    if (!attributes || (!type && Object.keys(attributes).length === 0)) return undefined;
    return type ? { id, type, attributes } : { id, attributes };
  }

  private _withFollowed(widget: UIBaseView, record?: WidgetSave): WidgetSave | undefined {
    const follows = widget.$dataComponent?.getFollowed();
    return follows ? { id: widget.id, type: widget.$type, ...record, follows } : record;
  }

  private _recordOf(widget: UIBaseView): WidgetSave | undefined {
    switch (widget.$type) {
      case ComponentTypeEnum.LISTVIEW:
        return this.saveListFile(widget as SavedList);
      case ComponentTypeEnum.SHOPWIN:
        return (widget as SavedShowcase).getSaveData();
      case ComponentTypeEnum.INCLUDE:
        return undefined;
      default:
        return this.saveGeneralFile(widget);
    }
  }
}
