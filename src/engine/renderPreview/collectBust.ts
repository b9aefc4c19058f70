import { ScriptCode } from '../../../codec/ScriptCode';
import type { ChainEntry } from './ScriptChain';
import { isEmptyBubble, isLine, isOf, type ShownNodes, textOf } from './ShownNodes';

const { SHOW_TEXT_DIFF, COMPARE_IF, SHOW_ASIDE, SHOW_CG } = ScriptCode;
/** Narrations of nothing but such a code are empty, too. */
const BARE_CODES = ['', '#>', '#=', '#w'];

/** A bust dialogue: one text, and the illustration without a text behind it. */
export function collectBust(shown: ShownNodes): void {
  for (const entry of shown.before()) {
    const { focus } = shown;
    const isPicture = isBarePicture(entry);
    if (isOf(focus, SHOW_TEXT_DIFF, COMPARE_IF)) {
      if (!isPicture && !isPassed(entry)) {
        shown.add(entry);
        return;
      }
    } else if (isBareNarration(focus) || isBarePicture(focus) || isEmptyBubble(focus)) {
      if (staysUnder(entry, focus)) {
        shown.add(entry);
        return;
      }
    } else return;
    if (isPicture && !isBarePicture(focus) && !shown.entries.some(isBarePicture)) shown.add(entry);
    shown.focus = entry;
  }
}

const isBarePicture = (entry: ChainEntry): boolean => isOf(entry, SHOW_CG) && textOf(entry) === '';

const isBareNarration = (entry: ChainEntry): boolean =>
  isOf(entry, SHOW_ASIDE) && BARE_CODES.includes(textOf(entry));

/** What nothing is seen of behind a choice. */
const isPassed = (entry: ChainEntry): boolean =>
  isEmptyBubble(entry) ||
  isOf(entry, SHOW_TEXT_DIFF, COMPARE_IF) ||
  (isOf(entry, SHOW_ASIDE) && textOf(entry) === '');

/** Whether a text is still there behind a node that says nothing itself. */
function staysUnder(entry: ChainEntry, next: ChainEntry): boolean {
  const hasText = textOf(entry) !== '';
  if (isLine(entry)) return true;
  if (isOf(entry, SHOW_CG)) return hasText && !isBarePicture(next);
  return isOf(entry, SHOW_ASIDE) && hasText && !isBareNarration(next);
}
