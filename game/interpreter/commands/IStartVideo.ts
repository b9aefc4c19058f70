import { fileListFato } from '../../runtime/files';
import { rt } from '../../runtime/globals';
import { host, type MaybeElement } from '../../runtime/host';
import { EventCommand } from './EventCommand';

/** Plays a video over the scene. The story waits for its end. */
export class IStartVideo extends EventCommand {
  /** None without a file. */
  private _video: MaybeElement;

  init(): void {
    const [file] = this.data.Argv;
    if (!file) return;
    const video = host.SALVideo();
    rt.tv.canvas.showVideo(video);
    host.SAL_setPosition(video, this._value(1, 2), this._value(1, 3));
    host.SAL_setElementSize(video, this._value(4, 5), this._value(4, 6));
    const address = fileListFato(`graphics/${file}`);
    if (address) host.SAL_playVideo(video, address);
    this._video = video;
  }

  /** A number, or one of the story's values when the flag is 1. */
  private _value(flag: number, at: number): number {
    return this._int(flag) === 1 ? rt.tv.system.vars.getVar(this.data.Argv[at]) : this._int(at);
  }

  override finish(): boolean {
    return rt.tv.canvas.isVideoOver(this._video);
  }
}
