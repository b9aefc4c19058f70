import { BitmapFont } from '../display/BitmapFont';
import { OBitmap } from '../display/OBitmap';
import type { ODisplayObject } from '../display/ODisplayObject';
import { OFlowText } from '../display/OFlowText';
import { ONButton } from '../display/ONButton';
import { OScrollBar } from '../display/OScrollBar';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import type { HostColor } from '../runtime/host';
import { DigitStrip } from './DigitStrip';
import { picturesOf } from './SystemScreen';

/** What stands on a screen of the work's own or floats over the story, and shows what the story's values say. */
export interface Control<View extends ODisplayObject = ODisplayObject> {
  readonly view: View;
  /** Shows what they say now. */
  refresh(): void;
}

const PICTURES = 'Graphics/Other/';

/** Shows a value at once, and again each time it's found changed. */
function following<View extends ODisplayObject, T>(
  view: View,
  read: () => T,
  show: (value: T) => void,
): Control<View> {
  let shown = read();
  show(shown);
  const refresh = () => {
    const value = read();
    if (value === shown) return;
    shown = value;
    show(value);
  };
  return { view, refresh };
}

export function pictureControl(name: () => string): Control<OBitmap> {
  const view = new OBitmap();
  return following(view, name, shown => view.setUrl(PICTURES + shown));
}

/** Several lines, if the text has breaks; its codes may change the colour on the way. */
export function textControl(text: () => string, color: HostColor): Control<OFlowText> {
  const { effectStyle, effectColor } = rt.tv.data.System;
  const view = new OFlowText('', true);
  // Lines of a larger font would run into one another.
  view.lineHeight = Math.max(view.lineHeight, BitmapFont.getInstance().fontHeight);
  view.setTextStyle(effectStyle, effectColor);
  return following(view, text, shown => {
    view.setColor(color);
    view.setText(shown);
  });
}

export function numberControl(value: () => number, color: HostColor, size: number): Control<OText> {
  const { effectStyle, effectColor } = rt.tv.data.System;
  const view = new OText('', true, size);
  view.setColor(color);
  view.setTextStyle(effectStyle, effectColor);
  return following(view, value, shown => view.setText(shown));
}

/** A number written with the digits of a picture. */
export function digitsControl(value: () => number, picture: () => string): Control<DigitStrip> {
  const view = new DigitStrip();
  return following(view, value, shown => view.show(PICTURES + picture(), String(shown)));
}

export function barControl(
  back: string,
  fill: string,
  value: () => number,
  most: () => number,
): Control<OScrollBar> {
  const view = new OScrollBar(PICTURES + back, PICTURES + fill, value(), most());
  const refresh = () => {
    view.setValue(value(), most());
    view.update();
  };
  return { view, refresh };
}

/** A button in one of the work's styles; a number that no style has gives one that can't be seen. */
export function buttonControl(styleIndex: () => number): Control<ONButton> {
  const view = new ONButton();
  view.setTransparencyFiltering(true);
  return following(view, styleIndex, index => {
    const [normal, pressed] = picturesOf(index) ?? ['', ''];
    view.setInfo(normal, pressed, '');
  });
}
