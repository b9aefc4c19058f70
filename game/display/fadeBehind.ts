import { rt } from '../runtime/globals';
import { isDisplayObject, OContainer } from './OContainer';
import type { ODisplayObject } from './ODisplayObject';
import { OSlideContainer } from './OSlideContainer';

/** Below all screens, and above what stands on the stage. */
const LEVEL = 5990;
/** Between two looks at the screen that comes. */
const LOOK_MS = 50;
const FADE_MS = 400;

/** Another screen takes the place of this one, which is seen until that has come: else the story would flash between. */
export function fadeBehind(screen: OContainer, dispose: () => void): void {
  const stay = () => screen.fadeTo(screen.alpha, LOOK_MS, look);
  const look = () => {
    if (rt.tv?.scene.waits) stay();
    else screen.fadeTo(0, FADE_MS, dispose);
  };
  screen.setIndex(LEVEL);
  deafen(screen);
  stay();
}

/** It takes no touches any more, nor does anything in it. */
function deafen(view: ODisplayObject): void {
  view.setMouseEnable(false);
  if (!(view instanceof OContainer || view instanceof OSlideContainer)) return;
  for (const child of view.childList) if (isDisplayObject(child)) deafen(child);
}
