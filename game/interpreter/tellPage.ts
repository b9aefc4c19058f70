import { rt } from '../runtime/globals';
import { host } from '../runtime/host';

/** A page may follow what the reader has read. */
declare global {
  var showMessageCallback: ((line: { message: string }) => void) | undefined;
}

/** Tells the page of a text that the reader has read; whatever comes of it, the story goes on. */
export function tellPage(text: string | undefined): void {
  try {
    globalThis.showMessageCallback?.({ message: rt.utils.getShowText(text) });
  } catch (error) {
    host.SAL_log(`showMessageCallback: ${error}`);
  }
}
