import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Longer waits take the message box away. */
const LONG = 30;

/** Lets some frames pass. */
export class IWait extends EventCommand {
  private _frames = 1;

  init(): void {
    this._frames = Math.max(1, this._int(0) || 0);
    const { message, msgIndex } = rt.tv.canvas;
    if (this._frames >= LONG && !message[msgIndex].isRoll) message[msgIndex].msgBoxFadeOut();
  }

  update(): void {
    this._frames--;
  }

  override finish(): boolean {
    if (rt.onTouchLong) this._frames = Math.min(1, this._frames);
    return this._frames <= 0;
  }
}
