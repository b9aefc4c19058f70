import { BAND_CODES } from '../../../../codec/ScriptCode';
import type { BaseCore } from './BaseCore';
import { EventCenter } from './BustCoreView/EventCenter';
import type { BaseEvent } from './cmdEvent/BaseEvent';

/** Where the story stood when the finger came down. */
let pressed: BaseEvent | null | undefined;

/** A finger comes down, wherever it is. */
export function pressScene(core?: BaseCore | null): void {
  pressed = core?.current_cmd ?? null;
}

/**
 * The reader taps the scene of a mode. The tap belongs to what he saw when his finger came down: a performance or a
 * chapter may end before it lifts. Only what shows the core's current command takes the tap, and only once it's
 * on show: while a fade or a picture is awaited, a tap must not end what nobody has seen.
 */
export function tapScene(core: BaseCore): void {
  const command = core.current_cmd;
  const isMeant = pressed === undefined || pressed === command;
  pressed = undefined;
  if (!isMeant) return;
  if (!command?.onTap || command.finish) return;
  // Texts on bands can be read on while the scene still shakes.
  const isOnBand = BAND_CODES.has(command.code);
  if (!isOnBand && !core.isAllowClick) return;
  command.onTap();
  if (!isOnBand) EventCenter.dispatchEvent(EventCenter.CANVAS_CLICK);
}
