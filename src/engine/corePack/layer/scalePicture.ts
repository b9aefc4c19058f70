import type { Box } from '../../root/LDisplayObject';
import type { LSprite } from '../../root/LSprite';
import { Tween } from '../../root/Tween';
import { WindowStatic } from '../../root/WindowStatic';
import type { ScaleImage } from '../core/cmdEvent/ScaleImage';

/** One of the two directions in which a picture is scaled. */
interface Axis {
  at: 'x' | 'y';
  size: 'w' | 'h';
  scale: 'myScaleX' | 'myScaleY';
  /** Unscaled size in screen pixels, before the scale that the story sets. */
  full: (picture: LSprite) => number;
  screen: () => number;
}

const ACROSS: Axis = {
  at: 'x',
  size: 'w',
  scale: 'myScaleX',
  full: picture => picture.width * picture.scaleX,
  screen: () => WindowStatic.SCREEN_WIDTH,
};

const DOWN: Axis = {
  at: 'y',
  size: 'h',
  scale: 'myScaleY',
  full: picture => picture.height * picture.scaleY,
  screen: () => WindowStatic.SCREEN_HEIGHT,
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
  const fixed = fixedOf(picture, command.scaleCenter);
  const [centerX, centerY] = command.scaleCenter;
  const { startScaleX, startScaleY, time } = command;
  if (startScaleX != null) begin(picture, ACROSS, fixed, centerX, startScaleX);
  if (startScaleY != null) begin(picture, DOWN, fixed, centerY, startScaleY);
  const { targetScaleX = picture.myScaleX, targetScaleY = picture.myScaleY } = command;
  const target = {
    x: endOf(picture, ACROSS, fixed, centerX, targetScaleX),
    y: endOf(picture, DOWN, fixed, centerY, targetScaleY),
    myScaleX: targetScaleX,
    myScaleY: targetScaleY,
  };
  // At once, so that the next command begins at the new place.
  if (time === 0) Object.assign(picture, target);
  else Tween.get(picture).to(target, time);
}

/** Gives the picture its first scale. Its middle then lies on the chosen point of the picture as it was. */
function begin(picture: LSprite, axis: Axis, fixed: Fixed, center: number, scale: number): void {
  const before: Box = picture.getRange();
  picture[axis.scale] = scale;
  const after = picture.getRange();
  if (fixed === 'corner') picture[axis.at] += (before[axis.at] - after[axis.at]) / axis.screen();
  else if (fixed === 'point') {
    const middle = before[axis.at] + before[axis.size] * center;
    picture[axis.at] = (middle - after[axis.size] / 2) / axis.screen();
  }
}

/** Where the picture stands at the end. */
function endOf(picture: LSprite, axis: Axis, fixed: Fixed, center: number, scale: number): number {
  if (fixed === 'anchor') return picture[axis.at];
  // From the picture itself: a picture that begins at nothing has no size to go by.
  const shrinking = picture.getRange()[axis.size] - axis.full(picture) * scale;
  return picture[axis.at] + (shrinking * (fixed === 'corner' ? -0.5 : center)) / axis.screen();
}
