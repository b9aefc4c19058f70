import { fileListFato } from '../../runtime/files';
import { rt } from '../../runtime/globals';
import { host } from '../../runtime/host';
import { EventCommand } from './EventCommand';

/** Plays a video over the scene. The story waits for its end. */
export class IStartVideo extends EventCommand {
  private readonly _video = host.SALVideo();

  init(): void {
    const [file] = this.data.Argv;
    if (!file) return;
    rt.tv.canvas.showVideo(this._video);
    host.SAL_setPosition(this._video, this._value(1, 2), this._value(1, 3));
    host.SAL_setElementSize(this._video, this._value(4, 5), this._value(4, 6));
    const address = fileListFato(`graphics/${file}`);
    if (address) host.SAL_playVideo(this._video, address);
  }

  /** A number, or one of the story's values when the flag is 1. */
  private _value(flag: number, at: number): number {
    return this._int(flag) === 1 ? rt.tv.system.vars.getVar(this.data.Argv[at]) : this._int(at);
  }

  override finish(): boolean {
    if (!host.SAL_VideoFinish(this._video)) return false;
    host.SAL_destroyElement(this._video);
    return true;
  }
}
