import { EventCommand } from './EventCommand';

/** An effect that works name and players no longer show. */
export class ILifeLine extends EventCommand {
  init(): void {}
}
