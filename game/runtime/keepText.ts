import { host } from './host';

/** What is kept under a key, or an empty text. */
export function storedText(key: string): string {
  let found = '';
  host.SAL_getStorage(key, text => {
    found = text ?? '';
  });
  return found;
}

/** Keeps a text beyond the run. When the store is full it answers so, and the player goes on without. */
export function keepText(key: string, text: string): boolean {
  try {
    host.SALlocalStorage.setItem(key, text);
    return true;
  } catch (error) {
    host.SAL_log(`can't keep ${key}: ${error}`);
    return false;
  }
}

/** Reads what is kept under several keys; the device may answer late, but does so in turn. */
export function readKept(keys: readonly string[], callback: (...texts: string[]) => void): void {
  const texts: string[] = [];
  for (const key of keys) {
    host.SALlocalStorage.getItem(key, text => {
      texts.push(text ?? '');
      if (texts.length === keys.length) callback(...texts);
    });
  }
}
