import { SystemViewStatic } from '../tool/SystemViewStatic';

interface Band {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Bands reach a little under the scene and over the screen's edge, so that no seam shows. */
const UNDER_THE_SCENE = 2;
const SECOND_BEFORE = 3;
const SECOND_LARGER = 10;

const NO_BAND: Band = { x: 0, y: 0, width: 0, height: 0 };

/** What a scene leaves free of a screen, at its sides or above and below it. */
export function letterbox(screenWidth: number, screenHeight: number): { isTall: boolean; bands: Band[] } {
  const width = Math.round(screenWidth);
  const height = Math.round(screenHeight);
  const above = (height - SystemViewStatic.BASE_UI_HEIGHT) / 2;
  if (above >= 1) {
    const top = { x: 0, y: 0, width, height: above + UNDER_THE_SCENE };
    const bottom = { x: 0, y: height - above - SECOND_BEFORE, width, height: above + SECOND_LARGER };
    return { isTall: true, bands: [top, bottom] };
  }
  const beside = (width - SystemViewStatic.BASE_UI_WIDTH) / 2;
  if (beside < 1) return { isTall: false, bands: [NO_BAND, NO_BAND] };
  const band = beside + UNDER_THE_SCENE;
  const left = { x: 0, y: 0, width: band, height };
  const right = { x: width - band - SECOND_BEFORE, y: 0, width: band + SECOND_LARGER, height };
  return { isTall: false, bands: [left, right] };
}
