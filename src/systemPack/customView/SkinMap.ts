import { gestureScript } from '../component/gestures';
import { UIBaseViewScript } from '../component/UIBaseViewScript';
import { UIDataScript } from '../component/UIDataScript';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import type { LayoutNode } from '../tool/Tools';

export type WidgetClass = new () => UIBaseView;

/** The widgets that layouts can name. The root fills it, so that no widget imports another to build it. */
export class SkinMap {
  static readonly map = new Map<string, WidgetClass>();

  static registSkin(name: string, zclass: WidgetClass): void {
    SkinMap.map.set(name, zclass);
  }

  /** A widget that follows the scene's variables and is saved with it; null when there is none of that name. */
  static getClass(name: string, dataSource?: LayoutNode['attribute']): UIBaseView | null {
    const Widget = SkinMap.map.get(name);
    if (!Widget) return null;
    const widget = new Widget();
    if (dataSource) widget.setDataSource(dataSource);
    widget.setDataComponent(new UIDataScript());
    widget.addComponent(new UIBaseViewScript());
    const gesture = gestureScript(dataSource?.gesture);
    if (gesture) widget.addComponent(gesture);
    return widget;
  }
}
