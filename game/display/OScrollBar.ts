import { fileListFato } from '../runtime/files';
import { host } from '../runtime/host';
import { isWorkPath } from './OBitmap';
import { ODisplayObject } from './ODisplayObject';
import { PlainPicture } from './PlainPicture';

/** Touchable, yet not seen. */
const FAINTEST = 0.01;

/** A bar that a second picture fills from the left. */
export class OScrollBar extends ODisplayObject {
  private readonly _pictures: PlainPicture[] = [];
  private readonly _ground: PlainPicture | undefined;
  private readonly _fill: PlainPicture | undefined;
  private _drawn: { value: number; max: number };
  private _loading = 0;
  private _isTouched = false;

  /** Pictures are addresses or paths of the work; a bar without the one that fills it is never seen. */
  constructor(
    image1: string,
    image2: string,
    public value: number,
    public max: number,
    enableEdit = false,
  ) {
    super();
    this._drawn = { value: Number.NaN, max };
    this.element = host.SALContainer();
    host.SAL_setElementVisible(this.element, false);
    const [ground, fill] = [image1, image2].map(addressOf);
    if (!fill) return;
    this._loading = ground ? 2 : 1;
    if (ground) this._ground = this._picture(ground);
    this._fill = this._picture(fill);
    if (enableEdit) this._addTouchArea(fill);
  }

  private _picture(address: string, onLoaded = () => this._loaded()): PlainPicture {
    const picture = new PlainPicture(onLoaded);
    this._pictures.push(picture);
    host.SAL_addElement(this.element, picture.element);
    picture.show(address);
    return picture;
  }

  private _addTouchArea(address: string): void {
    const { element: area } = this._picture(address, () => {});
    host.SAL_setElementBlockTouch(area, false);
    host.SAL_setTransparencyFiltering(area, true);
    host.SAL_setElementOpacity(area, FAINTEST);
    host.SAL_addTouchDown(area, () => this.hold());
  }

  /** A finger has taken it. */
  hold(): void {
    this._isTouched = true;
  }

  private _loaded(): void {
    if (--this._loading) return;
    const measured = (this._ground ?? this._fill)?.element;
    this.width = host.SAL_getElementWidth(measured);
    this.height = host.SAL_getElementHeight(measured);
    this.update();
    host.SAL_setElementVisible(this.element, this.visible);
  }

  private get _isShown(): boolean {
    return this._fill !== undefined && this._loading <= 0;
  }

  override leave(): void {
    super.leave();
    for (const picture of this._pictures) picture.leave();
  }

  /** Draws the bar anew when it stands elsewhere. */
  update(): void {
    const { value, max } = this;
    if (!this._isShown || (value === this._drawn.value && max === this._drawn.max)) return;
    this._drawn = { value, max };
    const part = value === 0 ? 0 : Math.min(1, Math.max(0, value / max));
    const height = Math.max(this.height, host.SAL_getElementHeight(this._fill?.element));
    host.SAL_setElementClip(this._fill?.element, this.width * part, height);
  }

  /** Takes up what the finger points at, if it's this bar that it holds. */
  updateValue(value: number): boolean {
    if (!this._isShown || !this._isTouched) return false;
    this.value = Math.min(this._drawn.max, Math.max(0, value));
    return true;
  }

  resetTouch(): void {
    this._isTouched = false;
  }

  setValue(value: number, max: number): void {
    this.value = value;
    this.max = max;
  }

  /** Until its pictures are there the bar stays hidden. */
  override setVisible(visible: boolean): void {
    if (this._isShown) super.setVisible(visible);
    else this.visible = visible;
  }
}

function addressOf(image: string): string {
  const address = isWorkPath(image) ? fileListFato(image) : image;
  return address.endsWith('/') ? '' : address;
}
