import type { LSprite } from '../../root/LSprite';
import { WindowStatic } from '../../root/WindowStatic';
import type { ScaleImage } from '../core/cmdEvent/ScaleImage';
import { PictureCourse } from './PictureCourse';

/** One of the two directions in which a picture is scaled. */
interface Axis {
  at: 'x' | 'y';
  scale: 'myScaleX' | 'myScaleY';
  /** Size before the scale that the story sets, in fractions of the screen. */
  full: (picture: LSprite) => number;
}

const ACROSS: Axis = {
  at: 'x',
  scale: 'myScaleX',
  full: picture => (picture.width * picture.scaleX) / WindowStatic.SCREEN_WIDTH,
};

const DOWN: Axis = {
  at: 'y',
  scale: 'myScaleY',
  full: picture => (picture.height * picture.scaleY) / WindowStatic.SCREEN_HEIGHT,
};

/** What keeps its place: the upper left corner of a centred picture, the chosen point of another, or the anchor. */
type Fixed = 'corner' | 'point' | 'anchor';

function fixedOf({ anchorX, anchorY }: LSprite, [x, y]: number[]): Fixed {
  const isCorner = x === 0 && y === 0;
  if (isCorner && anchorX === 0.5 && anchorY === 0.5) return 'corner';
  return !isCorner && anchorX === 0 && anchorY === 0 ? 'point' : 'anchor';
}

/** Scales a picture over time about a point of it. */
export function scalePicture(picture: LSprite, command: ScaleImage): void {
  const { scaleCenter, startScaleX, startScaleY, targetScaleX, targetScaleY, time } = command;
  const [centerX, centerY] = scaleCenter;
  const course = PictureCourse.of(picture);
  const fixed = fixedOf(picture, scaleCenter);
  const scaled = ({ at, scale, full }: Axis, center: number, factor?: number, middle = center) => {
    if (factor == null) return {};
    const [before, after] = [course.end[scale], factor].map(each => each * full(picture));
    const shift = { corner: (after - before) / 2, point: before * center - after * middle, anchor: 0 };
    return { [at]: course.end[at] + shift[fixed], [scale]: factor };
  };
  // With its first scale, its middle lies on the chosen point of the picture as it was.
  const start = { ...scaled(ACROSS, centerX, startScaleX, 0.5), ...scaled(DOWN, centerY, startScaleY, 0.5) };
  if (startScaleX != null || startScaleY != null) course.lead('scale', start, 0);
  const end = { ...scaled(ACROSS, centerX, targetScaleX), ...scaled(DOWN, centerY, targetScaleY) };
  course.lead('scale', end, time);
}
