import { awaitPictures } from '../../runtime/awaitPictures';
import { fileListFato } from '../../runtime/files';
import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { LayerCommand } from './LayerCommand';

/** Shows a picture on a layer. The story waits until it has come. */
export class IShowPic extends LayerCommand {
  private _isThere = false;
  private _isDone = true;

  protected _begin(depth: number): void {
    const address = fileListFato(this._path);
    if (!address || host.SAL_checkSRCPreloaded(rt.g, address)) {
      this._show(depth);
      return;
    }
    this._isDone = false;
    awaitPictures([address], progress => {
      this._isThere = progress === 1;
    });
  }

  update(): void {
    if (this._isThere) this._show(this._int(0));
  }

  override finish(): boolean {
    return this._isDone;
  }

  private _show(depth: number): void {
    const picture = rt.tv.canvas.pictureOn(depth);
    picture.stopAction();
    picture.setUrl(this._path);
    this._apply(picture);
    this._isDone = true;
  }
}
