import { isEmptyBubble, type ShownNodes } from './ShownNodes';

const ITEMS = 8;

/** A picture book: the last items of the page. */
export function collectBook(shown: ShownNodes): void {
  for (const entry of shown.before()) {
    if (shown.entries.length === ITEMS) return;
    if (!isEmptyBubble(entry)) shown.add(entry);
  }
}
