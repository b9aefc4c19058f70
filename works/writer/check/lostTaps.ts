import type { Part } from '../script';
import type { Widget } from '../widgets';

/** Pixels of a screen of the work's own; longer phones show more below, but not all are long. */
const WIDTH = 1100;
const HEIGHT = 2200;

interface Place {
  x: number;
  y: number;
}

const placeOf = ({ settings: { x = 0, y = 0 } }: Widget, within: Place): Place => ({
  x: within.x + x,
  y: within.y + y,
});

/** Whether nobody can reach a widget, nor any part of it. */
function isOutOfReach(widget: Widget, within: Place): boolean {
  const { w = Number.POSITIVE_INFINITY, h = Number.POSITIVE_INFINITY, zoom = 1, isHidden } = widget.settings;
  if (isHidden) return true;
  const place = placeOf(widget, within);
  const isOutside = place.x >= WIDTH || place.y >= HEIGHT || place.x + w <= 0 || place.y + h <= 0;
  // The parts of what is larger or smaller than usual lie elsewhere.
  return isOutside && zoom === 1 && widget.children.every(child => isOutOfReach(child, place));
}

/** What taps would do on widgets that are hidden, or lie beside the screen. */
export const lostTaps = (widgets: readonly Widget[], within: Place = { x: 0, y: 0 }): Part[] =>
  widgets.flatMap(widget => {
    if (isOutOfReach(widget, within)) return widget.allTaps;
    return widget.settings.zoom ? [] : lostTaps(widget.children, placeOf(widget, within));
  });
