import type { Machine } from '../Machine';
import { Pen } from './Pen';

/** Characters from here on count as wide while widths are fixed. */
const FIRST_WIDE_CODE = 0x2e80;

/** Measures characters, by their font or, for layouts that are the same on every machine, by rule. */
export class Ruler {
  /** Each code unit from U+2E80 on is as wide as the font size, every other half as wide. */
  fixedWidths = false;
  private _pen: Pen | null = null;

  constructor(private readonly _machine: Machine) {}

  measure(character: string, font: string): TextMetrics {
    this._pen ??= Pen.on(this._machine.createCanvas(1, 1));
    this._pen.setFont(font);
    return this._pen.context.measureText(character);
  }

  fixedWidth(character: string, size: number): number {
    let width = 0;
    for (let i = 0; i < character.length; i++) {
      width += character.charCodeAt(i) >= FIRST_WIDE_CODE ? size : size / 2;
    }
    return width;
  }
}
