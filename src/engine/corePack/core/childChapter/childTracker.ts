import { ScriptCode } from '../../createScript/ScriptCode';
import type { ChildPlot, PathTracker } from '../coreServices';

/**
 * The tracker that follows the reader through a child chapter. While it passes a jump list with one entry the
 * parent's tracker makes it by itself; for any other jump it's made here, as if the jump stood in such a list.
 */
export function childTracker(parent: PathTracker, plot: ChildPlot): PathTracker | null | undefined {
  const { parentCurSid, chapterId, isIndependent } = plot;
  const known = parent.getChildDecodeViewBase(parentCurSid);
  if (known) return known;
  const jump = { code: ScriptCode.SWITCH_CHAPTER, argv: { id: chapterId } };
  parent.switchChapterList({
    code: ScriptCode.SWITCH_CHAPTER_LIST,
    sid: parentCurSid,
    argv: { is_plotIndependent: isIndependent, data: [{ sequence_list: [jump] }] },
  });
  return parent.getChildDecodeViewBase(parentCurSid);
}
