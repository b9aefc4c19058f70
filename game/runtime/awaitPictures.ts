import { rt } from './globals';
import { host } from './host';
import { inThisRun } from './inThisRun';
import { Patience } from './Patience';
import { Wanted } from './Wanted';

const FAILED = -1;

/** More pictures than this are slow together: each of them is still worth waiting for. */
const FEW = 5;

/** Whether the host doesn't hold a picture yet. */
export const isMissing = (address: string) => !host.SAL_checkSRCPreloaded(rt.g, address);

/** Whether a picture is still to come that somebody has waited for in vain. */
export const isLate = (address: string) => rt.latePictures.has(address) && isMissing(address);

/**
 * Fetches pictures for somebody who waits for them, and tells how far they are: 1 when they have come or got lost, or
 * when nothing more comes. What shows a picture asks for it again; nobody waits twice for one that never comes.
 */
export function awaitPictures(
  addresses: readonly string[],
  reported: (progress: number) => void,
  channel?: number,
): void {
  const awaited = addresses.filter(address => !isLate(address));
  const tell = inThisRun(reported);
  const patience = new Patience(() => {
    const missing = awaited.filter(isMissing);
    if (missing.length <= FEW) for (const address of missing) rt.latePictures.add(address);
    reported(1);
  });
  const heard = (progress: number) => {
    if (progress === 1 || progress === FAILED) patience.end();
    else if (!patience.isOver) {
      patience.renew();
      tell(progress);
    }
  };
  host.SAL_preload(rt.g, awaited, heard, channel);
}

/** Asks for a picture until the host holds it; one that has just got lost after a pause. */
export function wantPicture(address: string, come: () => void, isLost = false): Wanted {
  return new Wanted(
    (found, lost) => {
      const answer = (tell: () => void) => () => {
        tell();
        host.SAL_destroyElement(picture);
      };
      const picture = host.SALSprite('', answer(found), answer(lost));
      host.SAL_resetElement(picture, address);
    },
    come,
    { isLost },
  );
}
