import { DataObserver } from '../../data/DataObserver';
import { CustomUIStatic, type MenuRequest } from '../CustomUIStatic';

/** The bus between the menu and whatever opens, closes or follows it; its words are in `CustomUIStatic`. */
export class CustomFunc {
  private static _instance?: CustomFunc;
  readonly observe = new DataObserver();

  static get instance(): CustomFunc {
    CustomFunc._instance ??= new CustomFunc();
    return CustomFunc._instance;
  }

  openType(request: MenuRequest): void {
    this.observe.notice(CustomUIStatic.SHOW_VIEW, request);
  }
}
