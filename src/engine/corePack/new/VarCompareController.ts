import { Timer } from '../../root/Timer';
import type { ConditionHolder } from '../core/cmdEvent/operations';
import { VarCompare } from '../core/cmdEvent/VarCompare';

/** Evaluates conditions for those who have no frame step of their own; the engine's clock drives it meanwhile. */
export class VarCompareController {
  private static _instance?: VarCompareController;
  private readonly _pending: VarCompare[] = [];
  private readonly _step = () => this.update();

  static get instance(): VarCompareController {
    VarCompareController._instance ??= new VarCompareController();
    return VarCompareController._instance;
  }

  /** Calls back after the clock's step that completes the evaluation; see `isTrueResult` for the result. */
  test(condition: ConditionHolder, callback: (result?: string) => void): void {
    const evaluation = new VarCompare(condition);
    if (this._pending.length === 0) Timer.instance.watch('ticker', this._step);
    this._pending.push(evaluation);
    evaluation.init().then(result => {
      this._pending.splice(this._pending.indexOf(evaluation), 1);
      if (this._pending.length === 0) Timer.instance.removeWatch('ticker', this._step);
      callback(result);
    });
  }

  update(): void {
    for (let at = this._pending.length - 1; at >= 0; at--) this._pending[at].update();
  }
}
