import { RowItem } from '../RowItem';

export interface TermEntry {
  /** Its place among the work's terms. */
  id: number;
  /** "1. " for the first one. */
  index: string;
  name: string;
  content: string;
  /** The reader has met the term. */
  lock: boolean;
}

/** A term in the list of all of them. Those that the reader hasn't met yet show no more than their number. */
export class TermItem extends RowItem<TermEntry> {
  /** Call it once: it builds the row. */
  override renderData({ index, name, content, lock }: TermEntry): void {
    this.skinName = lock ? 'term_list_item_lock' : 'term_list_item_unlock';
    this.writeParts({
      indexLabel: index,
      termNameLabel: name,
      termValueLabel: content,
      unLockLabel: index + content,
    });
  }
}
