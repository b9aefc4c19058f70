/*
 * Turns the operand into milliseconds, lets a timer of that length settle a promise, and then
 * marks the command as shown and ended.
 */
import { SALInterface } from '../../../sal/SALInterface';
import { NPromise } from '../../../utils/NPromise';
import { BaseEvent } from './BaseEvent';
import { readDuration } from './duration';
import { whileHere } from './whileHere';

/** Holds the story for a time. */
export class WaitEvent extends BaseEvent {
  init(): void {
    const pause = new NPromise<void>(end => {
      // `end` settles the pause, so the time runs only once the operand is read.
      readDuration(this.argv.time?.var_operated, time => SALInterface.SAL_setTimeout(end, time));
    });
    whileHere(this, pause, () => {
      this.showComplete = true;
      this.finish = true;
    });
  }
}
