import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Takes all message boxes away. */
export class IDisposeText extends EventCommand {
  init(): void {
    const { canvas } = rt.tv;
    for (const box of canvas.message) {
      box.TerminateMessage();
      box.msgBoxFadeOut();
    }
    canvas.msgIndex = 0;
  }
}
