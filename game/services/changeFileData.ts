import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { storedText } from '../runtime/keepText';
import { AUTO_SLOT } from '../saves/OperationFrame';
import { withoutTime } from '../saves/valueText';

/** What outlives a playthrough. */
const VALUES = 'varsEx';

/** Gives a guest's saves to the reader who has just logged in, when he has none of his own. */
export function changeFileData(): void {
  const { savekey } = GloableData.getInstance();
  const guest = `save${rt.guid}0`;
  if (savekey === guest) return;
  const slots = Array.from({ length: rt.tv.data.System.SaveData.max }, (_, at) => at + 1);
  if (slots.some(slot => storedText(savekey + slot))) return;
  try {
    for (const name of [...slots, AUTO_SLOT, 'icon']) move(guest + name, savekey + name);
    // The reader's own may lie in the cloud.
    if (!storedText(savekey + VALUES)) move(guest + VALUES, savekey + VALUES, withoutTime);
  } catch (error) {
    // What didn't find room stays the guest's.
    host.SAL_log(`can't move all saves: ${error}`);
  }
}

function move(from: string, to: string, change = (text: string) => text): void {
  const text = storedText(from);
  if (text) host.SAL_setStorage(to, change(text));
  host.SAL_removeStorage(from);
}
