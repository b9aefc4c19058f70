import { BaseEvent } from './BaseEvent';

/** A function call of the authoring tool, which the player accepts and passes over. */
export class CallFunction extends BaseEvent {
  init(): void {
    this.finish = true;
  }
}
