import type { WidgetScene } from '../interface/CultivateInterface';

/** The base of all widgets: attributes, a place in a scene, and constraints against the parent. */
export declare class UIBaseView {
  readonly $id: number;
  $type?: number;
  alias?: string;
  id?: string | number;
  scene?: WidgetScene;
  setAttr(key: string, value: unknown, type?: number): void;
  setAttributes(attributes: object): void;
  addChild(child: UIBaseView): void;
  removeChild(child: UIBaseView): void;
  reDraw(): void;
  update(): void;
  dispose(): void;
}
