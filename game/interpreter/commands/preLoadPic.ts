import { awaitPictures } from '../../runtime/awaitPictures';
import { fileListFato } from '../../runtime/files';
import { rt } from '../../runtime/globals';
import { EventCommand } from './EventCommand';

/** How long the host keeps these pictures. */
const RETENTION = 11;

/** Loads pictures ahead. The story waits for them behind a cover, but never for animations. */
export class preLoadPic extends EventCommand {
  private readonly _cover = rt.sVLoadImg;
  private _isDone = false;

  init(): void {
    const list = this.data.Argv[0] ?? '';
    const pictures = list.split('|').filter(path => !/\.oaf|mp3/i.test(path));
    const addresses = new Set(pictures.map(fileListFato).filter(Boolean));
    this._cover?.show();
    awaitPictures([...addresses], progress => this._report(progress), RETENTION);
    if (list.includes('oaf')) this._report(1);
  }

  private _report(progress: number): void {
    // The cover may hide something else by now.
    if (this._isDone) return;
    if (progress > 0) this._cover?.updateProcess(progress);
    this._isDone = progress === 1;
  }

  override finish(): boolean {
    return this._isDone;
  }
}
