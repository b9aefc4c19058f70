import { LDisplayObject } from '../../../../root/LDisplayObject';
import type { LSprite } from '../../../../root/LSprite';
import type { NPromise } from '../../../../utils/NPromise';
import { RES } from './RES';

/** A part of the call screen, whose own parts count from its corner. */
export class PhoneComponent extends LDisplayObject {
  constructor(width?: number, height?: number) {
    super(width, height);
    this.isUseInnerDiff = false;
  }

  /** Loads pictures; the result comes when none is awaited any more. */
  loadRes(
    group: readonly (readonly [picture: LSprite, url?: string | null, isPlain?: boolean])[],
  ): NPromise<void> {
    const task = RES.createLoadTask();
    for (const [picture, url, isPlain] of group) task.loadRes(picture, url, isPlain);
    return task.startCheckLoad();
  }
}
