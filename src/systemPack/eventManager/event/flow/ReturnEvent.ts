import { BaseEvent } from '../BaseEvent';

/** Leaves the function or event list that is running; outside of one the script ends. */
export class ReturnEvent extends BaseEvent {
  override exe(): void {
    this.sendLog('返回', null, '');
    this.eventManagerT.returnEventList();
  }
}
