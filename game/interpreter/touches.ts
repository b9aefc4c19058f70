import { rt } from '../runtime/globals';
import { int } from '../runtime/int';

/** What is asked of a finger: kind "0" names an area, "x,y,width,height", others a layer; gesture 0 asks for no press. */
type AskedTouch = readonly [kind: string, where: string, gesture: string];

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** One condition by itself: without a press the finger only has to be there. The press is no tap any more in any case. */
export function meetsTouch(asked: AskedTouch): boolean {
  const isMet = isTouched(asked, true);
  rt.onTouchDown = false;
  return isMet;
}

/** One of several conditions. A touch that meets it is used up: its release is no tap, and holding it hurries nobody. */
export function takesTouch(asked: AskedTouch): boolean {
  if (!isTouched(asked, rt.onTouchMove)) return false;
  rt.clickThrough = true;
  rt.onTouchClick = false;
  rt.onTouchDown = false;
  return true;
}

/** The condition of an option, for which the far edges are outside, too. */
export function offersTouch(asked: AskedTouch): boolean {
  const isMet = isTouched(asked, rt.onTouchMove, isInside);
  rt.onTouchDown = false;
  return isMet;
}

function isTouched([kind, where, gesture]: AskedTouch, isUnpressed: boolean, isThere = isWithin): boolean {
  const area = kind === '0' ? areaIn(where) : rt.tv.canvas.GamePictrue[int(where)]?.getRect();
  const isGesture = int(gesture) === 0 ? isUnpressed : rt.onTouchImageClick;
  return isGesture && area !== undefined && isThere(area);
}

function areaIn(text: string): Area {
  const [x, y, width, height] = text.split(',').map(int);
  return { x, y, width, height };
}

/** The left and top edges are outside. */
function isWithin({ x, y, width, height }: Area): boolean {
  const { onTouchX, onTouchY } = rt;
  return onTouchX > x && onTouchX <= x + width && onTouchY > y && onTouchY <= y + height;
}

function isInside(area: Area): boolean {
  return isWithin(area) && rt.onTouchX < area.x + area.width && rt.onTouchY < area.y + area.height;
}
