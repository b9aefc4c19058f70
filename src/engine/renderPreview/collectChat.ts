import { ScriptCode } from '../../../codec/ScriptCode';
import type { ChainEntry } from './ScriptChain';
import { isEmptyBubble, isLine, isOf, type ShownNodes, textOf } from './ShownNodes';

const { SHOW_TEXT_DIFF, COMPARE_IF, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_MIDDLE } = ScriptCode;
const MESSAGES = 8;

/** A chat: the last messages, and what lies over them at a choice. */
export function collectChat(shown: ShownNodes): void {
  let isNearest = true;
  for (const entry of shown.before()) {
    if (shown.entries.length === MESSAGES) return;
    const isMessage = isLine(entry) || isOf(entry, SHOW_TEXT_MIDDLE);
    if (isMessage || (isNearest && !isEmptyBubble(entry) && staysUnder(entry, shown.focus))) shown.add(entry);
    isNearest = false;
  }
}

/** Whether an illustration or narration is still there when the next node comes. */
function staysUnder(entry: ChainEntry, next: ChainEntry): boolean {
  const hasText = textOf(entry) !== '';
  if (isOf(next, SHOW_TEXT_DIFF, COMPARE_IF)) {
    if (isOf(entry, SHOW_CG)) return hasText || Boolean(entry.main?.argv.cg_id);
    return isOf(entry, SHOW_ASIDE) && hasText;
  }
  return isOf(next, SHOW_ASIDE) && textOf(next) === '' && isOf(entry, SHOW_CG);
}
