/*
 * Dresses the box for a line and then places everything from the sizes the host reports. Those
 * sizes are 0 until a picture has come, so the layout runs at the end of dressing and again from
 * the callback each picture is given. The box is placed first, because name, face and text take
 * their places from it. Each layout ends by telling the owner, who can then read the text's place
 * anew.
 */
import { OBitmap } from '../display/OBitmap';
import type { OContainer } from '../display/OContainer';
import { rt } from '../runtime/globals';
import { type HostColor, type HostElement, host } from '../runtime/host';
import { bitmapText } from './Letters';
import type { MessageLine, Point } from './messageLine';

/** Within the box's view; higher ones lie above lower ones. */
const LEVELS = { box: 1, border: 2, face: 3, name: 4, nameText: 30 } as const;

/** How a work shows the faces of its speakers. */
const HALF_BODY = 0;
const FRAMED = 1;
const ON_TOP = 2;

/**
 * Where a line's box stands; any other value means the upper edge.
 */
const MIDDLE = 1;
const BOTTOM = 2;

/** The pictures around a line: the box, the speaker's face and name. */
export class MessageFrame {
  readonly box: OBitmap;
  private readonly _border: OBitmap;
  private readonly _face: OBitmap;
  private readonly _name: OBitmap;
  private _nameText: HostElement | undefined;
  /**
   * Undefined until the first line is dressed; until then a picture that comes in lays nothing
   * out.
   */
  private _line: MessageLine | undefined;
  private _isSecondBox = false;

  /** Pictures may come late; then `onMoved` says that the text has another place. */
  constructor(
    private readonly _view: OContainer,
    private readonly _onMoved: () => void,
  ) {
    const picture = (level: number) => {
      const bitmap = new OBitmap('', () => this._layOut());
      _view.setChildIndex(bitmap, level);
      return bitmap;
    };
    this.box = picture(LEVELS.box);
    this._border = picture(LEVELS.border);
    this._face = picture(LEVELS.face);
    this._name = picture(LEVELS.name);
    const { Talk, Name } = rt.tv.data.System.MessageBox;
    show(this.box, UI, Talk.backimage.name);
    show(this._name, UI, Name.backimage.name);
    this._border.setVisible(false);
    this._face.setVisible(false);
  }

  get height(): number {
    return heightOf(this.box);
  }

  /** Where a line begins, on the screen. */
  get textPlace(): Point {
    // Follows the box as it stands now, so a place read before the last layout may be out of date.
    const { textX, textY } = rt.tv.data.System.MessageBox.Talk;
    const { x, y } = this.box;
    return { x: Math.trunc(x + textX + this._roomOfFace), y: Math.trunc(y + textY) };
  }

  /** A half-body figure on the left has its place beside the text. */
  private get _roomOfFace(): number {
    // Only a visible figure takes room, and its width is 0 while it loads: the text starts at the
    // usual place and shifts right when the figure has come.
    const isBeside = rt.tv.data.System.MessageBox.FaceStyle === HALF_BODY && this._line?.isFaceLeft;
    return isBeside && this._face.visible ? widthOf(this._face) : 0;
  }

  /** Dresses the box for a line. The name comes as the reader sees it. */
  dress(line: MessageLine, name: string, nameColor: HostColor, isSecondBox: boolean): void {
    // Set before any picture changes, so that a layout set off by one of them already works with
    // the new line.
    this._line = line;
    this._isSecondBox = isSecondBox;
    const { FaceStyle, Talk, Name } = rt.tv.data.System.MessageBox;
    show(this.box, UI, line.extra?.box ?? Talk.backimage.name);
    this.box.setVisible(line.hasBox);
    if (name) show(this._name, UI, line.extra?.name ?? Name.backimage.name);
    this._name.setVisible(line.hasBox && name !== '');
    this._writeName(name, nameColor);
    const isFramed = FaceStyle === FRAMED && line.face !== '';
    if (isFramed) show(this._border, UI, Talk.FaceBorderImage.name);
    this._border.setVisible(isFramed);
    if (line.face) show(this._face, 'Graphics/Face/', line.face);
    this._face.setVisible(line.face !== '');
    this._layOut();
  }

  private _writeName(name: string, color: HostColor): void {
    if (!name) {
      this.hideName();
      return;
    }
    if (!this._nameText) {
      this._nameText = bitmapText(name, color);
      this._view.setChildIndex(this._nameText, LEVELS.nameText);
    }
    host.SAL_resetElement(this._nameText, name);
    host.SAL_setTextColor(this._nameText, color);
    host.SAL_setElementVisible(this._nameText, true);
  }

  hideName(): void {
    host.SAL_resetElement(this._nameText, '');
    host.SAL_setElementVisible(this._nameText, false);
  }

  hideFace(): void {
    for (const picture of [this._border, this._face]) {
      // With the path emptied, the next line that shows a face sets its path anew, even if it is
      // the same one.
      picture.setUrl('');
      picture.setVisible(false);
    }
  }

  private _layOut(): void {
    if (!this._line) return;
    this._placeBox(this._line);
    this._placeName(this._line);
    if (this._line.face) this._placeFace(this._line);
    this._onMoved();
  }

  private _placeBox({ extra, place }: MessageLine): void {
    const { backX, backY } = rt.tv.data.System.MessageBox.Talk;
    // A place given by the line itself comes first. A second box with extras takes the work's
    // place as it is, and only the rest heed upper edge, middle or bottom.
    const { boxAt } = extra ?? {};
    if (boxAt) this.box.setPosition(boxAt.x, boxAt.y);
    else if (extra && this._isSecondBox) this.box.setPosition(backX, backY);
    else this.box.setPosition(backX, this._heightOnScreen(place, backY));
  }

  /**
   * With a game height of 720, a box 200 high and an edge of 20, the middle gives 260, the bottom
   * 500 and the upper edge 20.
   */
  private _heightOnScreen(place: number, edge: number): number {
    if (place === MIDDLE) return (rt.gGameHeight - this.height) / 2;
    return place === BOTTOM ? rt.gGameHeight - (edge + this.height) : edge;
  }

  private _placeName({ extra }: MessageLine): void {
    const { backX, backY, isCenter, textX, textY } = rt.tv.data.System.MessageBox.Name;
    const usual = { x: Math.trunc(this.box.x) + backX, y: Math.trunc(this.box.y) + backY };
    const { x, y } = extra?.nameAt ?? usual;
    this._name.setPosition(x, y);
    if (!this._nameText) return;
    const [width, height] = host.SAL_getTextSize(this._nameText);
    // The text isn't a child of the name's picture, so its offset within the picture is added to
    // the picture's place. Centred, a text 80 wide on a picture 200 wide starts 60 from the left.
    const left = isCenter ? Math.trunc((widthOf(this._name) - width) / 2) : textX;
    const top = isCenter ? Math.trunc((heightOf(this._name) - height) / 2) : textY;
    host.SAL_setPosition(this._nameText, x + left, y + top);
  }

  private _placeFace({ isFaceLeft }: MessageLine): void {
    const { FaceStyle, Talk } = rt.tv.data.System.MessageBox;
    const { x, y } = this.box;
    const right = x + widthOf(this.box);
    if (FaceStyle === FRAMED) {
      const { FaceBorderX: inset, FaceBorderY } = Talk;
      const left = isFaceLeft ? x + inset : right - inset - widthOf(this._border);
      this._border.setPosition(left, y + FaceBorderY);
      // Must come before the face's height is read below: the face stands on the frame's lower
      // edge, and its height may change here.
      this._fitFace();
      const bottom = y + FaceBorderY + heightOf(this._border);
      this._face.setPosition(left, bottom - heightOf(this._face));
      return;
    }
    const left = isFaceLeft ? x : right - widthOf(this._face);
    // A half-body figure ends at the box's lower edge, one on top ends where the box begins. Other
    // styles leave the face where it is.
    if (FaceStyle === HALF_BODY) this._face.setPosition(left, y + this.height - heightOf(this._face));
    else if (FaceStyle === ON_TOP) this._face.setPosition(left, y - heightOf(this._face));
  }

  /** Shrinks a face that is larger than its frame. */
  private _fitFace(): void {
    const [width, height] = [widthOf(this._face), heightOf(this._face)];
    // The tighter side decides, which keeps the proportions: a face of 300 by 400 in a frame of
    // 150 by 160 gets 0.4 and becomes 120 by 160. While either picture measures 0, the zoom is 0,
    // infinite or not a number, and the check below leaves the size alone.
    const zoom = Math.min(widthOf(this._border) / width, heightOf(this._border) / height);
    if (zoom > 0 && zoom < 1) this._face.setSize(Math.floor(width * zoom), Math.floor(height * zoom));
  }
}

const UI = 'Graphics/UI/';

/** Nothing is asked of the host for a picture that stays. */
function show(picture: OBitmap, folder: string, name: string): void {
  // An empty name stays empty instead of becoming the bare folder.
  const path = name && folder + name;
  if (picture.url === path) return;
  // Until it's there nothing shows, rather than what belonged to another line.
  picture.setUrl('');
  picture.setUrl(path);
}

/** As the host has it: 0 while the picture is still to come. */
const widthOf = ({ element }: OBitmap) => host.SAL_getElementWidth(element);
const heightOf = ({ element }: OBitmap) => host.SAL_getElementHeight(element);
