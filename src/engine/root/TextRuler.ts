import type { HostElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';

/** Cuts a number after so many decimal places, towards zero. */
export function cutDecimals(value: number, places = 5): number {
  const scaled = value * 10 ** places;
  const whole = Math.round(scaled);
  // What sums of fractions lose or gain in the last bits doesn't count.
  return (Math.abs(scaled - whole) < 1e-6 ? whole : Math.trunc(scaled)) / 10 ** places;
}

/** One host text with the widths that it has answered in its present font. */
interface Scratch {
  element: HostElement;
  size: number;
  family: string;
  widths: Map<string, number>;
}

/** Measures texts by showing them, unseen, to the host. */
export class TextRuler {
  /** One for each weight, since a host text that has been bold stays so. */
  private readonly _scratches = new Map<string, Scratch>();

  /** Width in pixels. */
  measure(text: string, size: number, weight: string, family: string): number {
    const scratch = this._scratches.get(weight) ?? this._make(weight);
    if (scratch.size !== size || scratch.family !== family) {
      SALInterface.SAL_setTextFontSize(scratch.element, size);
      SALInterface.SAL_setTextFont(scratch.element, family);
      scratch.size = size;
      scratch.family = family;
      scratch.widths.clear();
    }
    let width = scratch.widths.get(text);
    if (width === undefined) {
      SALInterface.SAL_resetElement(scratch.element, text);
      width = cutDecimals(SALInterface.SAL_getTextSize(scratch.element)[0]);
      scratch.widths.set(text, width);
    }
    return width;
  }

  dispose(): void {
    for (const { element } of this._scratches.values()) SALInterface.SAL_destroyElement(element);
    this._scratches.clear();
  }

  private _make(weight: string): Scratch {
    const element = SALInterface.SALText('');
    SALInterface.SAL_setTextFontWeight(element, weight);
    const scratch = { element, size: 0, family: '', widths: new Map<string, number>() };
    this._scratches.set(weight, scratch);
    return scratch;
  }
}
