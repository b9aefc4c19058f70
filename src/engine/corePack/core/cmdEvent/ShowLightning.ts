import { numberOf } from '../../../utils/expression';
import { BaseEvent } from './BaseEvent';

/** A flash over the screen. */
export class ShowLightning extends BaseEvent {
  /** In milliseconds. */
  get time(): number {
    return numberOf(this.argv.time) * 1000;
  }

  /** A colour's text, or its channels. */
  get color(): string | number[] {
    return this.argv.color;
  }

  get isWait(): boolean {
    return numberOf(this.argv.wait_timeout) !== 0;
  }
}
