import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** Snow, or its end. */
export class ICWeather extends EventCommand {
  init(): void {
    rt.tv.canvas.startWeather(this._int(0));
  }
}
