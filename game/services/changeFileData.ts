import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { readKept, storedText } from '../runtime/keepText';
import { keptUnder } from '../saves/KeptCopies';
import { AUTO_SLOT, frameIn } from '../saves/OperationFrame';
import { MUSIC, PICTURES, withEntriesOf } from '../saves/saveOther';
import { handedOver, withValuesOf } from '../saves/valueText';

/** What outlives a playthrough: where it lies, how a guest's joins the reader's own, and what the guest keeps of it. */
const OUTLIVING = [
  { keyOf: keptUnder, join: withValuesOf, keep: handedOver },
  { keyOf: PICTURES, join: withEntriesOf, keep: (text: string) => text },
  { keyOf: MUSIC, join: withEntriesOf, keep: (text: string) => text },
];

/**
 * Gives what a guest has to the reader who has just logged in. What outlives a playthrough joins the reader's own. The
 * saves go to one who has none; then nothing stays with the guest.
 */
export function changeFileData(done?: () => void): void {
  const { savekey } = GloableData.getInstance();
  const guest = `save${rt.guid}0`;
  if (savekey === guest) {
    done?.();
    return;
  }
  const isMoved = moveSaves(guest, savekey);
  const keys = [savekey, guest].flatMap(owner => OUTLIVING.map(({ keyOf }) => keyOf(owner)));
  readKept(keys, (...texts) => {
    for (const [at, { join, keep }] of OUTLIVING.entries()) {
      const [own, others] = [at, at + OUTLIVING.length];
      if (!texts[others]) continue;
      const joined = join(texts[own], texts[others]);
      // What doesn't find room stays the guest's.
      trying(() => {
        host.SALlocalStorage.setItem(keys[own], joined);
        host.SALlocalStorage.setItem(keys[others], isMoved ? '' : keep(texts[others]));
      });
    }
    done?.();
  });
}

function moveSaves(guest: string, savekey: string): boolean {
  const slots = Array.from({ length: rt.tv.data.System.SaveData.max }, (_, at) => at + 1);
  if (slots.some(slot => storedText(savekey + slot))) return false;
  return trying(() => {
    for (const name of [...slots, 'icon']) move(guest + name, savekey + name);
    const isOlder = timeOf(guest + AUTO_SLOT) < timeOf(savekey + AUTO_SLOT);
    if (!isOlder) move(guest + AUTO_SLOT, savekey + AUTO_SLOT);
  });
}

const timeOf = (key: string) => Number(frameIn(storedText(key))?.Header.SaveTime) || 0;

function move(from: string, to: string): void {
  const text = storedText(from);
  if (text) host.SAL_setStorage(to, text);
  host.SAL_removeStorage(from);
}

/** Whether the store had room. */
function trying(act: () => void): boolean {
  try {
    act();
    return true;
  } catch (error) {
    host.SAL_log(`can't move all that a guest has: ${error}`);
    return false;
  }
}
