import { EventCommand } from './EventCommand';

const END = 201;

/** The else mark of a condition. The story only comes here when the condition held: it leads past the rest. */
export class IIfChoice extends EventCommand {
  init(): void {
    this.main.auxFetchIfinfo();
    this.main.jumpToOverCodeIndex(END, this.data.Indent);
  }
}
