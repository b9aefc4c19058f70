import { rt } from '../runtime/globals';
import { int } from '../runtime/int';

/** What a condition asks of a finger: an area ("x,y,width,height") for kind "0", else a layer; then a gesture. */
type AskedTouch = readonly [kind: string, where: string, gesture: string];

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Where the finger has to be; nowhere for a layer without a picture. */
function areaOf(kind: string, where: string): Area | undefined {
  if (kind !== '0') return rt.tv.canvas.GamePictrue[int(where)]?.getRect();
  const [x, y, width, height] = where.split(',').map(int);
  return { x, y, width, height };
}

/** The left and top edges of an area are outside. Whoever doesn't ask for a press says what he asks for instead. */
function isTouched([kind, where, gesture]: AskedTouch, isUnpressed: boolean, hasFarEdges = true): boolean {
  const area = areaOf(kind, where);
  if (!area || !(int(gesture) === 0 ? isUnpressed : rt.onTouchImageClick)) return false;
  const right = rt.onTouchX - area.x;
  const below = rt.onTouchY - area.y;
  const isBefore = (distance: number, length: number) =>
    distance > 0 && (distance < length || (hasFarEdges && distance === length));
  return isBefore(right, area.width) && isBefore(below, area.height);
}
