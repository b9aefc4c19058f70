import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { whenMeasured } from '../display/whenMeasured';
import { awaitPictures } from '../runtime/awaitPictures';
import { fileListFato } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';

/** On the canvas: above all but toasts. */
const DEPTH = 10001;

/** Shows a picture over the whole game until the reader taps: the one that he has asked for last. */
export class PictureView {
  /** Whose picture is on show, or on its way. */
  private _owner: object | null = null;
  private _view: OContainer | null = null;

  open(path: string, owner: object): void {
    if (this._owner === owner) return;
    this.close();
    this._owner = owner;
    const { scene } = rt.tv;
    awaitPictures([fileListFato(path), paths.autoSaveMaskPath].filter(Boolean), progress => {
      if (progress !== 1 || this._owner !== owner || this._view) return;
      const picture = new OBitmap(path);
      whenMeasured([picture], () => {
        // A reader who has opened a screen meanwhile doesn't wait for it any more.
        if (picture.width && this._owner === owner && rt.tv.scene === scene) {
          this._show(picture);
        } else {
          picture.dispose();
          this.close(owner);
        }
      });
    });
  }

  private _show(picture: OBitmap): void {
    const { gGameWidth: width, gGameHeight: height } = rt;
    const shade = new OBitmap(paths.autoSaveMaskPath);
    shade.setSize(width, height);
    const scale = Math.min(1, width / picture.width, height / picture.height);
    picture.setSize(picture.width * scale, picture.height * scale);
    picture.setPosition(Math.floor((width - picture.width) / 2), Math.floor((height - picture.height) / 2));
    const view = new OContainer(width, height);
    view.addChild(shade);
    view.addChild(picture);
    view.setBlockTouch(true);
    view.addEvent('click', () => {
      rt.onTouchClick = false;
      this.close();
    });
    host.SAL_setElementIndex(rt.g, view.element, DEPTH);
    this._view = view;
  }

  /** Takes away what somebody has asked for, or whatever there is. */
  close(owner = this._owner): void {
    if (owner !== this._owner) return;
    this._owner = null;
    this._view?.dispose();
    this._view = null;
  }
}
