import type { StoryEvent } from '../../data/DStory';
import { int } from '../../runtime/int';
import type { Command } from '../Command';
import type { IMain } from '../IMain';

/** A command on its event. Unless it says otherwise it's done as soon as it has begun. */
export abstract class EventCommand implements Command {
  constructor(
    readonly data: StoryEvent,
    readonly main: IMain,
  ) {}

  // biome-ignore lint/suspicious/noConfusingVoidType: most commands have nothing to answer
  abstract init(): boolean | void;

  finish(): boolean {
    return true;
  }

  /** For answers that come late: false once the story has been led elsewhere. */
  protected get _isAwaited(): boolean {
    return this.main.event === this;
  }

  /** An argument as a whole number; none when it is no number. */
  protected _int(at: number): number {
    return int(this.data.Argv[at]);
  }
}
