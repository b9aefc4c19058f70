import { ChangeBg, isSideways } from '../../corePack/core/cmdEvent/ChangeBg';
import type { CommandRecord } from '../../corePack/createScript/chapterScript';
import { findLast } from '../../utils/lists';

const ENDLESS = 0;

/** Whether a command leaves the picture there that the last one has brought. */
export function keepsPicture(last: CommandRecord | null | undefined, next: CommandRecord): boolean {
  return last?.argv.res_id === next.argv.res_id && new ChangeBg(next).isAtOnce;
}

/**
 * The one command that leaves the background as the last two do. A picture that is shown at once, and is there already,
 * stays as it stands: only the camera may go on from there.
 */
export function joinedBackground(last: CommandRecord | null | undefined, next: CommandRecord): CommandRecord {
  if (!last || !keepsPicture(last, next)) return next;
  const [before, after] = [new ChangeBg(last), new ChangeBg(next)];
  const leg = after.animationTween.at(-1);
  // An endless move stops anywhere.
  if (!leg) return before.twExeTime === ENDLESS ? next : last;
  const stands_at = findLast(before.animationTween, earlier => isSideways(earlier) !== isSideways(leg));
  const animation_tween = { ...next.argv.animation_tween, stands_at };
  return { ...next, argv: { ...next.argv, animation_tween } };
}
