/** Width by height of the screen on a desktop, and the widest window that still counts as a phone's. */
const PHONE = 9 / 16;
const WIDEST_PHONE = 3 / 4;

/** Most pixels across. Works are drawn for 1080; a graphics chip has some to spare for the screens of tablets. */
const WIDEST = { withChip: 1536, without: 1080 };

/** Screens of phones and tablets have more pixels than this for each of the page's. */
const DESKTOP_DENSITY = 1.9;

export interface ScreenSize {
  width: number;
  height: number;
}

/** Held in the hand, and turned to its side. */
export const isLying = () => innerWidth > innerHeight && matchMedia('(pointer: coarse)').matches;

/**
 * Fills a phone's window, stands as a phone's screen in any other; answers the canvas size in pixels. What lies is soon
 * turned to be read: it's fitted for that.
 */
export function fitScreen(element: HTMLElement, hasChip: boolean): ScreenSize {
  const [windowWidth, windowHeight] = isLying() ? turnedWindow() : [innerWidth, innerHeight];
  const ownProportion = windowWidth / windowHeight;
  const proportion = ownProportion <= WIDEST_PHONE ? ownProportion : PHONE;
  element.style.setProperty('--proportion', String(proportion));
  const widest = hasChip ? WIDEST.withChip : WIDEST.without;
  const shown = Math.min(windowWidth, windowHeight * proportion) * devicePixelRatio;
  // Windows of a desktop grow: drawn twice as fine as it's shown now, the story stays sharp then.
  const isDoubled = devicePixelRatio < DESKTOP_DENSITY && shown * 2 <= widest;
  const width = isDoubled ? shown * 2 : Math.min(shown, widest);
  return { width: Math.round(width), height: Math.round(width / proportion) };
}

/** The window of a lying phone as it will be, if the browser's own bars are as high then. */
function turnedWindow(): [width: number, height: number] {
  const [short, long] = [Math.min(screen.width, screen.height), Math.max(screen.width, screen.height)];
  const bars = Math.max(short - innerHeight, 0);
  return [short, long - bars];
}
