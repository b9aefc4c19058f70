import { SALInterface } from '../../../sal/SALInterface';
import { BaseEvent } from './BaseEvent';
import { readDuration } from './duration';

/** Holds the story for a time. */
export class WaitEvent extends BaseEvent {
  init(): void {
    readDuration(this.argv.time?.var_operated, milliseconds => {
      SALInterface.SAL_setTimeout(() => {
        this.showComplete = true;
        this.finish = true;
      }, milliseconds);
    });
  }
}
