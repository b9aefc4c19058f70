import { NqScroller } from './NqScroller';

/** Hands vertical moves on in place of moving anything. The receiver stops at its ends by itself. */
export class NqInfiniteScroller extends NqScroller {
  moveYCallback: (step: number) => void = () => {};

  override moveY(step: number): boolean {
    this.moveYCallback(step);
    return false;
  }
}
