/*
 * Draws evenly spaced marks between the ends of the bar, by percent or by value.
 */
import { across, down } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { TrackLook } from './barLook';

const BY_PERCENT = 1;
const BY_VALUE = 2;
const MOST_PARTS = 100;

/** The scale on the value bar. */
export class ProgressMarkItem extends LSprite {
  constructor(private readonly _look: TrackLook) {
    super();
  }

  /** Marks every so many percent or values from the left end. */
  initMark(max: number, min: number, type: number | string = 0, step: number | string = 0): void {
    const { progressItem, progressMarkItem, maxWidth } = this._look;
    const { width, height, color } = progressMarkItem;
    const { BASE_RATIO_SCALE } = WindowStatic;
    const parts = Math.min(partsOf(Math.trunc(Number(type)), Number(step), max - min), MOST_PARTS);
    // Starts at 1 and stops short of `parts`, so neither end gets a mark; 0 parts, as for an
    // unknown type, draw none.
    for (let i = 1; i < parts; i++) {
      const mark = new LSprite();
      mark.drawRect(width * BASE_RATIO_SCALE, height * BASE_RATIO_SCALE, color);
      mark.x = (i * across(maxWidth)) / parts;
      this.addChild(mark);
    }
    this.y = down(progressItem.y + 1);
  }
}

/**
 * Values aren't rounded: a range of 100 in steps of 30 gives 3.33 parts, so marks stand at 30, 60
 * and 90 percent with a shorter rest. A step of 0 gives infinitely many, which the caller caps.
 */
function partsOf(type: number, step: number, range: number): number {
  if (type === BY_PERCENT) return Math.round(100 / step);
  return type === BY_VALUE ? range / step : 0;
}
