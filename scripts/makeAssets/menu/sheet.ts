import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import type { FrameTable, SheetFrame } from '../../../src/engine/corePack/new/sprite_sheet/NqSpriteSheetData';
import { at, type Paint } from '../draw';

/** A small picture of the menu: its size in design pixels, and how it's painted. */
export type Drawing = readonly [width: number, height: number, paint: Paint];

const SHEET_WIDTH = 1024;
/** Keeps neighbours out of each other's edges when they're scaled. */
const GAP = 2;

/** Puts small pictures side by side in rows, the highest ones first, and tells where each one lies. */
export function packSheet(
  file: string,
  drawings: Record<string, Drawing>,
): { table: FrameTable; picture: Buffer } {
  const frames: Record<string, SheetFrame> = {};
  const rows = Object.entries(drawings).sort(([, [, a]], [, [, b]]) => b - a);
  let [x, y, rowHeight] = [0, 0, 0];
  for (const [name, [w, h]] of rows) {
    if (x + w > SHEET_WIDTH) [x, y, rowHeight] = [0, y + rowHeight + GAP, 0];
    frames[name] = { x, y, w, h, offX: 0, offY: 0, sourceW: w, sourceH: h };
    x += w + GAP;
    rowHeight = Math.max(rowHeight, h);
  }
  const canvas = createCanvas(SHEET_WIDTH, y + rowHeight);
  const context: SKRSContext2D = canvas.getContext('2d');
  for (const [name, [width, height, paint]] of rows) {
    at(context, frames[name].x, frames[name].y, () => paint(context, width, height));
  }
  return { table: { file, frames }, picture: canvas.toBuffer('image/png') };
}
