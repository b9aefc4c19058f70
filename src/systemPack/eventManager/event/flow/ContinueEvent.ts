import { BaseEvent } from '../BaseEvent';

/** Goes on with the next pass of the innermost loop. */
export class ContinueEvent extends BaseEvent {
  override exe(): void {
    this.sendLog('循环中断-继续', null, '');
    this.eventManagerT.continueEvent();
    this.exeFinish();
  }
}
