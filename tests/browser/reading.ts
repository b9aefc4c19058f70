import type { Page } from 'playwright-core';

const CHOICE = 105;
const SCENE = 6020;

/** Where a reader is. */
export interface Place {
  chapter: string;
  node: string;
  isChoosing: boolean;
  /** A scene of the work lies over the story. */
  isPlaying: boolean;
  hasEnded: boolean;
}

/** Only looked at: what happens comes from taps and drags alone. */
export const placeOn = (page: Page) =>
  page.evaluate<Place | null>(`(() => {
    const core = globalThis.windowInfo?.coreMgr?.core;
    if (!core?.currentSid) return null;
    const { chapterId: chapter, currentSid: node, current_cmd: shown, _finish: hasEnded } = core;
    return { chapter, node, isChoosing: shown?.code === ${CHOICE} && shown.showComplete, isPlaying: shown?.code === ${SCENE}, hasEnded };
  })()`);

/** Everything that the page complains of from now on. */
export function complaintsOf(page: Page): string[] {
  const complaints: string[] = [];
  page.on('pageerror', error => complaints.push(error.message));
  page.on('console', line => {
    if (['error', 'warning'].includes(line.type())) complaints.push(line.text());
  });
  return complaints;
}
