import { numberOf } from '../../../utils/expression';
import { BaseEvent } from './BaseEvent';

/** Shows or hides the value bar. */
export class VarSuspensionSwitch extends BaseEvent {
  get status(): boolean {
    return numberOf(this.argv.status ?? 1) !== 0;
  }
}
