import { ScriptCode } from '../createScript/ScriptCode';
import type { BaseCore } from './BaseCore';
import { EventCenter } from './BustCoreView/EventCenter';

/** Their texts can be read on while the scene still shakes. */
const ON_BANDS: ReadonlySet<number> = new Set([ScriptCode.SHOW_CG, ScriptCode.SHOW_ASIDE]);

/**
 * The reader taps the scene of a mode. Only what shows the core's current command takes the tap, and only once it's
 * on show: while a fade or a picture is awaited, a tap must not end what nobody has seen.
 */
export function tapScene(core: BaseCore): void {
  const command = core.current_cmd;
  if (!command?.onTap || command.finish) return;
  const isOnBand = ON_BANDS.has(command.code);
  if (!isOnBand && !core.isAllowClick) return;
  command.onTap();
  if (!isOnBand) EventCenter.dispatchEvent(EventCenter.CANVAS_CLICK);
}
