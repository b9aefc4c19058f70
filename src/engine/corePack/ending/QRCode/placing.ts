import { across, down } from '../../../root/designPixels';
import type { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';

/** A role without a picture of its face shows its whole figure, which is as high as a face and narrower. */
export function keepShape(head: LSprite): void {
  const room = head.height;
  head.cancelSizeGrid();
  const { width, height } = head;
  head.sizeGrid([1, 1, 1, 1], (room * width) / height, room);
}

/** Puts elements side by side into the middle of the screen; numbers are the gaps between them. */
export function centre(...parts: (LSprite | number)[]): void {
  const widths = parts.map(part =>
    typeof part === 'number' ? across(part) : part.spWidth / WindowStatic.SCREEN_WIDTH,
  );
  let x = (1 - widths.reduce((sum, width) => sum + width, 0)) / 2;
  for (const [at, part] of parts.entries()) {
    if (typeof part !== 'number') part.x = x;
    x += widths[at];
  }
}

export function alignMiddle(element: LSprite, other: LSprite): void {
  element.y = other.y + (other.spHeight - element.spHeight) / 2 / WindowStatic.SCREEN_HEIGHT;
}

/** Stretches a frame around an element, 2 design pixels wide; its picture's border is given in its own pixels. */
export function frame(border: LSprite, element: LSprite, inset: number): void {
  const wider = 4 * WindowStatic.BASE_RATIO_SCALE;
  border.scale = 1;
  border.sizeGrid([inset, inset, inset, inset], element.spWidth + wider, element.spHeight + wider);
  border.x = element.x - across(2);
  border.y = element.y - down(2);
}
