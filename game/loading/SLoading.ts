import { OBitmap } from '../display/OBitmap';
import { rt } from '../runtime/globals';
import { type HostElement, host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

const LEVEL = 7000;
const TURN_MS = 1000;

/** Covers the screen while the player waits for an answer; the scene below stands still. */
export class SLoading {
  loading = false;
  private readonly _cover: HostElement;

  constructor() {
    const { gGameWidth: width, gGameHeight: height } = rt;
    this._cover = host.SALContainer(width, height);
    host.SAL_setElementSize(this._cover, width, height);
    host.SAL_setElementIndex(rt.g, this._cover, LEVEL);
    host.SAL_setElementBlockTouch(this._cover, true);
    host.SAL_addTouchDown(this._cover, () => {});
    const mask = host.SALGraphic(0, [0, 0, width, height], host.SALColor(0, 0, 0, 128));
    host.SAL_addElement(this._cover, mask);
    this._addSpinner(width, height);
    this.hideMask();
  }

  private _addSpinner(width: number, height: number): void {
    const spinner = new OBitmap(paths.ROTATE_LOADING_URL);
    const center = () => spinner.setPosition((width - spinner.width) / 2, (height - spinner.height) / 2);
    spinner.successCB = center;
    center();
    host.SAL_addElement(this._cover, spinner.element);
    spinner.rotateImage(360, TURN_MS, 0, 0, true);
  }

  showMask(): void {
    this.loading = true;
    host.SAL_setElementVisible(this._cover, true);
  }

  hideMask(): void {
    this.loading = false;
    host.SAL_setElementVisible(this._cover, false);
  }

  update(): void {}

  dispose(): void {
    host.SAL_destroyElement(this._cover);
  }
}
