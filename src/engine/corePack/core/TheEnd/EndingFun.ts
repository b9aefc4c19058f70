import { upper } from '../../../upper';
import { DataObserver } from '../../data/DataObserver';
import { EndingStatic } from './EndingStatic';

export interface EndingRequest {
  /** One of `EndingStatic.ViewType`. */
  type: number;
  /** For the page; each knows its own. */
  data: unknown;
}

/** The bus of the ending pages. */
export class EndingFun {
  private static _instance?: EndingFun;
  readonly observe = new DataObserver();

  static get instance(): EndingFun {
    EndingFun._instance ??= upper.endingFun = new EndingFun();
    return EndingFun._instance;
  }

  openType(request: EndingRequest): void {
    this.observe.notice(EndingStatic.OPEN_VIEW, request);
  }

  /** The next use makes a fresh bus. */
  dispose(): void {
    this.observe.removeAllWatch();
    if (EndingFun._instance !== this) return;
    EndingFun._instance = undefined;
    upper.endingFun = undefined;
  }
}
