import type { DButtonIndex, DFileName } from '../data/DRecords';
import { OBitmap } from '../display/OBitmap';
import type { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { OText } from '../display/OText';
import type { HostColor } from '../runtime/host';
import { picturesOf } from '../screens/SystemScreen';

// What both shops are put together from

export interface Place {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly w: number;
  readonly h: number;
}

/** Without a font or colour a text has those of the player. */
export interface ShopFont {
  readonly fontSize: number;
  readonly font: string;
  readonly fontColor?: HostColor;
}

/** A file of "Graphics/UI/", in the size that the shop gives it; nothing without a name. */
export function pictureAt(
  parent: OContainer,
  file: DFileName,
  place: Place,
  size?: Size,
): OBitmap | undefined {
  if (file.IsNil) return undefined;
  const picture = new OBitmap(`Graphics/UI/${file}`);
  picture.setPosition(place.x, place.y);
  if (size && size.w > 0 && size.h > 0) {
    const resize = () => picture.setSize(size.w, size.h);
    picture.successCB = resize; // it takes its own size when it comes
    resize();
  }
  parent.addChild(picture);
  return picture;
}

export function textAt(parent: OContainer, text: string, look: ShopFont, place: Place): OText {
  const line = new OText(text);
  if (look.font) line.setFont(look.font);
  if (look.fontColor) line.setColor(look.fontColor);
  if (look.fontSize > 0) line.setTextSize(look.fontSize);
  line.setPosition(place.x, place.y);
  parent.addChild(line);
  return line;
}

/** One of the work's buttons, which the caller adds; nothing when the work has no such style. */
export function shopButton(
  { index, x, y }: DButtonIndex,
  clicked?: () => void,
  corner: Place = { x: 0, y: 0 },
): ONButton | undefined {
  const pictures = picturesOf(index);
  if (!pictures) return undefined;
  const button = new ONButton(...pictures);
  button.setPosition(corner.x + x, corner.y + y);
  if (clicked) button.addClick(clicked);
  return button;
}
