import type { TextSpeed } from '../../game/runtime/textSpeeds';
import { readerStore } from '../ReaderStore';
import { player } from './player';

const KEPT = 'textSpeed';
/** Lines are told as their authors want them. */
const USUAL: TextSpeed = 'low';

/** Gives the player the speed that the reader has chosen last, and keeps what he chooses in the settings. */
export function offerTextSpeeds(): void {
  player.WebFontSpeedControl(readerStore.get(KEPT) ?? USUAL);
  globalThis.keepTextSpeed = speed => readerStore.set(KEPT, speed);
}
