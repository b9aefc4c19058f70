import { LList } from './LList';

/** A scrolling list whose items are never hidden for being out of view. */
export class LExList extends LList {
  constructor(width: number, height: number, isDrag?: boolean, padding?: readonly number[]) {
    super(width, height, isDrag, padding);
    this.isNeedOptimize = false;
  }
}
