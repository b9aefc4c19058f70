import { SystemInterface } from '../../../../engine/corePack/SystemInterface';
import { BaseEvent } from '../BaseEvent';

const WATCHED = 'watchAdSuccess';
const MISSED = 'watchAderror';

/** Shows an advert; the script goes on in one list when the reader has watched it, and in another one when not. */
export class WatchAd extends BaseEvent {
  // Of this event alone: listeners go by their functions, and other scripts may wait for adverts, too.
  private _watched?: () => void;
  private _missed?: () => void;

  override exe(): void {
    const app = SystemInterface.instance;
    if (app.device !== 'app') {
      this.runEvent(false);
      return;
    }
    this.lock();
    const onWatched = this.later(() => this.watchSuccess());
    const onMissed = this.later(() => this.watchAderror());
    this._watched = () => this._hear(onWatched);
    this._missed = () => this._hear(onMissed);
    app.watchNqCommonMsg(WATCHED, this._watched);
    app.watchNqCommonMsg(MISSED, this._missed);
    app.NqCommonwatchAd();
  }

  watchSuccess(): void {
    this.runEvent(true);
  }

  watchAderror(): void {
    this.runEvent(false);
  }

  runEvent(isWatched: boolean): void {
    this.eventManagerT.unlock();
    this.eventManagerT.watchAd(isWatched);
  }

  removeAllWatch(): void {
    const app = SystemInterface.instance;
    if (this._watched) app.removeNqCommonMsg(WATCHED, this._watched);
    if (this._missed) app.removeNqCommonMsg(MISSED, this._missed);
  }

  dispose(): void {
    this.removeAllWatch();
  }

  /** The first outcome counts, also when nobody waits for it any more. */
  private _hear(act: () => void): void {
    this.removeAllWatch();
    act();
  }
}
