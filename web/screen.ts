/** Width by height of the screen on a desktop, and the widest window that still counts as a phone's. */
const PHONE = 9 / 16;
const WIDEST_PHONE = 3 / 4;

/** Works are drawn for this width: more pixels cost time and show nothing new. */
const WIDEST_CANVAS = 1080;

export interface ScreenSize {
  width: number;
  height: number;
}

/** Fills a phone's window, stands as a phone's screen in any other; answers the canvas size in pixels. */
export function fitScreen(element: HTMLElement): ScreenSize {
  const proportion = innerWidth / innerHeight;
  element.style.setProperty('--proportion', String(proportion <= WIDEST_PHONE ? proportion : PHONE));
  const box = element.getBoundingClientRect();
  const density = Math.min(devicePixelRatio, WIDEST_CANVAS / box.width);
  return { width: Math.round(box.width * density), height: Math.round(box.height * density) };
}
