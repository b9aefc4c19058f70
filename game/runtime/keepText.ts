import { host } from './host';

/** What is kept under a key, or an empty text. */
export function storedText(key: string): string {
  let found = '';
  host.SAL_getStorage(key, text => {
    found = text ?? '';
  });
  return found;
}

/** Keeps a text beyond the run. When the store is full the player goes on without. */
export function keepText(key: string, text: string): void {
  try {
    host.SALlocalStorage.setItem(key, text);
  } catch (error) {
    host.SAL_log(`can't keep ${key}: ${error}`);
  }
}
