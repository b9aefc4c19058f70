import type { HostTouch } from '../../../../../host/HostApi';

/** A page that is scrolled, with options over it or below it. */
export interface PageBehind {
  press(touch: HostTouch): void;
  drag(touch: HostTouch): void;
  handleTouchUp(touch: HostTouch): void;
}
