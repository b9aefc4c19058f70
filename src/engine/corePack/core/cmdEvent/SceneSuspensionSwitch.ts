import { numberOf } from '../../../utils/expression';
import { BaseEvent } from './BaseEvent';

/** Shows or hides the floating button that opens a system scene. */
export class SceneSuspensionSwitch extends BaseEvent {
  get status(): boolean {
    return numberOf(this.argv.status ?? 1) !== 0;
  }
}
