import { LSprite } from '../../../../root/LSprite';
import { NPromise } from '../../../../utils/NPromise';

/** Waits until a group of pictures is there. One that can't be had keeps nobody waiting. */
export class ResLoadTask {
  private _resLength = 0;
  private _resolve: (() => void) | null = null;

  /** Takes a picture in. With `isPlain` it's loaded here, otherwise by whoever owns it. */
  loadRes(picture: LSprite, url: string | null | undefined, isPlain = true): void {
    this._resLength++;
    const ended = () => {
      picture.removeEventListener(LSprite.LOAD_COMPLETE, ended);
      picture.removeEventListener(LSprite.LOAD_ERROR, ended);
      this._resLength--;
      this._goOn();
    };
    picture.addEventListener(LSprite.LOAD_COMPLETE, ended);
    picture.addEventListener(LSprite.LOAD_ERROR, ended);
    if (isPlain) picture.src = url;
  }

  startCheckLoad(): NPromise<void> {
    return new NPromise(resolve => {
      this._resolve = resolve;
      this._goOn();
    });
  }

  private _goOn(): void {
    if (this._resLength > 0) return;
    const resolve = this._resolve;
    this._resolve = null;
    resolve?.();
  }
}

export const RES = {
  createLoadTask: () => new ResLoadTask(),
};
