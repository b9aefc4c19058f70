import type { DataListener } from '../interface/CultivateInterface';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { DataManager } from './DataManager';

/** Variables that widgets follow. */
export declare class DataModule extends DataManager {
  registBindView(text: string, widget: UIBaseView, attribute: string): void;
  removeBindTarget(widget: UIBaseView): void;
  contactBinding(widget: UIBaseView, attribute?: string): void;
  refreshNoBindDataByTargetId(id: number): void;
  registListenerObj(key: string, listener: DataListener): void;
  removeListenerObj(key: string, listener: DataListener): void;
}
