import { BaseEvent } from '../BaseEvent';

/** Fetches a value for nobody: it stands in works, and does nothing. */
export class GetVar extends BaseEvent {
  override exe(): void {
    this.exeFinish();
  }
}
