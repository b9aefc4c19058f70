import { checkIIF } from '../conditions';
import { ConditionCommand } from './ConditionCommand';

/** Arguments before the conditions. */
const HEAD = 4;

/** Several conditions, of which all or one must hold. */
export class IIFEx extends ConditionCommand {
  protected get _hasElse(): boolean {
    return this._int(1) === 1;
  }

  protected _check(): boolean {
    const items = this.data.Argv.slice(HEAD, HEAD + Math.max(0, this._int(3) || 0));
    const holds = (item: string) => checkIIF({ Argv: item.split('&') });
    return this._int(0) === 0 ? items.some(holds) : items.every(holds);
  }
}
