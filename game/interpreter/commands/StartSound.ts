import { int } from '../../runtime/int';
import { EventCommand } from './EventCommand';

const USUAL_VOLUME = '80';

/** Starts a sound on its channel, at once or with a rising volume; without a file it ends what plays there. */
export abstract class StartSound extends EventCommand {
  init(): void {
    const [file, volume] = this.data.Argv;
    const loudness = int(volume || USUAL_VOLUME);
    if (!file) this._end();
    else if (this.data.Argv[4] === '1') this._rise(`Audio/${file}`, loudness, this._int(5));
    else this._play(`Audio/${file}`, loudness);
  }

  protected abstract _end(): void;
  protected abstract _play(path: string, volume: number): void;
  protected abstract _rise(path: string, volume: number, frames: number): void;
}
