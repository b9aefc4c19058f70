import { rt } from './globals';
import { type HostTouch, host } from './host';

/** Where the touches of the whole canvas are heard: above the scene, below all that takes touches for itself. */
export const TOUCH_LEVEL = 1000;

/** A press of fewer frames is a click when it's let go. */
const CLICK_FRAMES = 21;
/** After so many frames a press hurries the story on, if its ring is full. */
const HURRY_FRAMES = 30;
/** The ring's last picture. */
export const FULL_RING = 8;

/** Paused, or not. */
const RUNNING = 1;
const PAUSED = 2;

/** Begins to hear the touches of the whole canvas; what they mean is asked once a frame. */
export function addEvent(): void {
  const { eventContainer } = rt;
  host.SAL_addTouchDown(eventContainer, mDown);
  host.SAL_addTouchMove(eventContainer, mMove);
  host.SAL_addTouchHover(eventContainer, mMove);
  host.SAL_addTouchUp(eventContainer, mUp);
  host.SAL_addTouchCancel(eventContainer, mUp);
}

export function removeEvent(): void {
  const { eventContainer } = rt;
  host.SAL_removeTouchDown(eventContainer, mDown);
  host.SAL_removeTouchMove(eventContainer, mMove);
  host.SAL_removeTouchHover(eventContainer, mMove);
  host.SAL_removeTouchUp(eventContainer, mUp);
  host.SAL_removeTouchCancel(eventContainer, mUp);
}

function mDown({ x, y }: HostTouch): void {
  rt.countServer.upEffectiveClick();
  rt.downTime = 0;
  rt.onTouchDown = true;
  rt.onTouchClick = false;
  rt.onTouchImageClick = true;
  rt.onTouchX = x;
  rt.onTouchY = y;
}

function mMove({ x, y }: HostTouch): void {
  if (rt.onTouchDown) {
    rt.countServer.upEffectiveClick();
    rt.onTouchMove = true;
  }
  rt.onTouchX = x;
  rt.onTouchY = y;
}

function mUp(): void {
  const isClick = !rt.clickThrough && rt.onTouchDown && rt.downTime < CLICK_FRAMES;
  stopSpeedRead();
  rt.onTouchClick = isClick;
  rt.onTouchX = -1;
  rt.onTouchY = -1;
}

/** Whether the reader has clicked since the last frame. */
export function onClick(): boolean {
  return rt.onTouchClick;
}

/** Ends whatever a touch or key has begun: press, drag and hurrying on. */
export function stopSpeedRead(): void {
  rt.onTouchMove = false;
  rt.onTouchDown = false;
  rt.onTouchClick = false;
  rt.onTouchImageClick = false;
  rt.clickThrough = false;
  rt.onTouchLong = false;
  rt.downTime = 0;
  rt.fastTime = 0;
  host.SAL_setElementVisible(rt.fastImg, false);
  rt.tv?.canvas?.setChatSlideContainer();
}

/** The end of a frame: a click has been seen by everybody, a press has grown older. */
export function endTouchFrame(): void {
  if (rt.onTouchDown) rt.downTime++;
  if (rt.downTime >= HURRY_FRAMES && rt.fastTime === FULL_RING) rt.onTouchLong = true;
  rt.onTouchClick = false;
  if (!rt.isCheckClick) return;
  rt.onTouchImageClick = false;
  rt.isCheckClick = false;
}

export function pauseGame(): void {
  rt.gameState = PAUSED;
}

export function playGame(): void {
  rt.gameState = RUNNING;
}

export function isPaused(): boolean {
  return rt.gameState === PAUSED;
}

/** In the background music rests, and nobody holds a finger on the screen. */
export function visibleChangeCallback(hidden: boolean): void {
  if (hidden) {
    rt.oaudio.pauseBgAudio();
    stopSpeedRead();
  } else {
    rt.oaudio.resumeBgAudio();
  }
}
