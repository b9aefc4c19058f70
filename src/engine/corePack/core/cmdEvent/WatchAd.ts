import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import type { OptionEntry } from '../../createScript/chapterScript';
import { BranchEvent } from './BranchEvent';

const WATCHED = 0;
const NOT_WATCHED = 1;

/** Offers an advert: on into branch 0 when the reader has watched it, into branch 1 otherwise. */
export class WatchAd extends BranchEvent {
  override selectIndex = WATCHED;
  private readonly _onWatched = () => this.jumpIf();
  private readonly _onMissed = () => this.jumpElse();

  get data(): OptionEntry[] {
    return this.argv.data;
  }

  override get finish(): boolean {
    return super.finish;
  }

  /** The reader may also have gone back to a choice meanwhile: the next time he sees an advert of its own. */
  override set finish(finished: boolean) {
    this._stopListening();
    super.finish = finished;
  }

  /** Only the apps show adverts. */
  init(): void {
    if (!SALInterface.SAL_isAndroid() && !SALInterface.SAL_isIOS()) {
      this.jumpElse();
      return;
    }
    NqCommon.observer.watch('watchAdSuccess', this._onWatched);
    NqCommon.observer.watch('watchAderror', this._onMissed);
    NqCommon.watchAd();
  }

  jumpIf(): void {
    this._jump(WATCHED);
  }

  jumpElse(): void {
    this._jump(NOT_WATCHED);
  }

  override dispose(): void {
    this._stopListening();
    super.dispose();
  }

  private _jump(branch: number): void {
    if (this.finish) return;
    this.selectIndex = branch;
    this.finish = true;
  }

  private _stopListening(): void {
    NqCommon.observer.removeWatch('watchAdSuccess', this._onWatched);
    NqCommon.observer.removeWatch('watchAderror', this._onMissed);
  }
}
