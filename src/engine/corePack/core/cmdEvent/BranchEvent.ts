import { DataObserver } from '../../data/DataObserver';
import { BaseEvent } from './BaseEvent';

/** A main command that leads on into one of its branches; the story takes the one of `selectIndex`. */
export abstract class BranchEvent extends BaseEvent {
  /** -1: none, the story goes on behind the command. */
  selectIndex = -1;
  /** Notices "eventfinish" with the branch, for those who read ahead. */
  observer: DataObserver | null = new DataObserver();

  override get finish(): boolean {
    return super.finish;
  }

  override set finish(finished: boolean) {
    super.finish = finished;
    if (finished) this._decided();
  }

  override dispose(): void {
    this.observer?.removeAllWatch();
    this.observer = null;
  }

  /** What follows once the branch is known. */
  protected _decided(): void {
    this.observer?.notice('eventfinish', this.selectIndex);
  }
}
