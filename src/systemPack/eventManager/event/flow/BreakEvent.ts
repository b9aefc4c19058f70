/*
 * Writes its log line, has the event manager break the loop, and finishes itself last.
 */
import { BaseEvent } from '../BaseEvent';

/** Leaves the innermost loop. */
export class BreakEvent extends BaseEvent {
  override exe(): void {
    this.sendLog('循环中断-跳出', null, '');
    this.eventManagerT.breakFun();
    this.exeFinish();
  }
}
