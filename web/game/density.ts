/** A graphics chip has no trouble with it, and more is hardly seen. */
const FINEST = 2;
/** Glyphs then begin on whole pixels. */
const STEP = 1 / 4;

const sides = (width: number, height: number) => [Math.min(width, height), Math.max(width, height)];

/** Pixels of the screen for each of a work's, once the work fills it; a phone is turned to how the work lies. */
export function densityFor(work: { width: number; height: number }): number {
  const [short, long] = sides(screen.width, screen.height);
  const [workShort, workLong] = sides(work.width, work.height);
  const shown = Math.min(short / workShort, long / workLong) * devicePixelRatio;
  return Math.min(Math.max(Math.ceil(shown / STEP) * STEP, 1), FINEST);
}
