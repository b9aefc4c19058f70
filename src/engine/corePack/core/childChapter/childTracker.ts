import type { ChildPlot, PathTracker } from '../coreServices';

/** The tracker that follows the reader through a child chapter; the parent's tracker makes it. */
export function childTracker(
  parent: PathTracker,
  { parentCurSid }: ChildPlot,
): PathTracker | null | undefined {
  return parent.getChildDecodeViewBase(parentCurSid);
}
