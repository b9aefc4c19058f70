import { UIBaseView } from './UIBaseView';

/** Groups widgets. */
export class Container extends UIBaseView {
  /** There is nothing to wait for. */
  override addToStage(): void {
    this.complete();
  }
}
