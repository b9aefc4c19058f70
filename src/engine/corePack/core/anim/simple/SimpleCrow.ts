/*
 * Writes a crow's flight as a single performance script: two wing pictures take turns while the
 * sprite crosses the screen. Nothing depends on the preset's values or on state kept between
 * calls.
 */
import { ScriptCode } from '../../../../../../codec/ScriptCode';
import type { BaseCore } from '../../BaseCore';
import { ExSpriteEvent } from '../../cmdEvent/ExSpriteEvent';
import { presetFile } from '../../cmdEvent/presetFiles';
import type { PresetPerformance } from '../../cmdEvent/presetRegistry';
import { scriptLine as line } from '../../cmdEvent/scriptLine';

/** Milliseconds. */
const FLIGHT = 3000;
const WING_BEAT = 400;

const CROW = 1;

/** A crow flies across the screen, from right to left. */
export class SimpleCrow implements PresetPerformance {
  createEvent(core: BaseCore): ExSpriteEvent[] {
    return [new ExSpriteEvent({ code: ScriptCode.EX_SPRITE, argv: { scripts: this.createScript() } }, core)];
  }

  createScript(): string[] {
    const wingsUp = presetFile('crowWingsUp');
    const wingsDown = presetFile('crowWingsDown');
    // The crow goes from x 1080 to -1536, far enough to leave on the left. The wait lasts as long
    // as the move, so the finish doesn't cut the flight short.
    return [
      line('show_sprite', CROW, wingsUp, 0, 0, 0),
      line('play_se', 1, presetFile('crowCall')),
      line('move', CROW, 1080, -45),
      line('move_to', CROW, -1536, -45, FLIGHT),
      line('registFrameAnim', CROW, [wingsUp, wingsDown], WING_BEAT),
      line('wait', FLIGHT),
      line('event_finish'),
    ];
  }
}
