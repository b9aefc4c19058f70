import { ScriptCode } from '../../../codec/ScriptCode';
import { NqCommon } from '../sal/NqCommon';
import type { ChainEntry } from './ScriptChain';
import { isEmptyBubble, isLine, isOf, type ShownNodes } from './ShownNodes';

const { SHOW_TEXT, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF, ROLE_FADE_OUT } = ScriptCode;

/** Where speakers stand: left, in the centre, right, and the main character in a box of his own. */
const CENTRE = 1;
const MAIN = 3;
const EVERYBODY = 3;

/** A half-body scene or a phone call: the line, one of another speaker who is still there, and what lies over them. */
export function collectTalk(shown: ShownNodes): void {
  const free = new Set([0, CENTRE, 2, MAIN]);
  let later = shown.focus;
  for (const entry of shown.before()) {
    if (free.size === 0) return;
    const exit = entry.side.find(({ code }) => code === ROLE_FADE_OUT);
    if (exit && Number(exit.argv.status) === EVERYBODY) return;
    free.delete(Number(exit?.argv.status));
    if (isOf(entry, SHOW_TEXT) && isLine(shown.focus)) {
      if (addSpeaker(shown, entry, later, free)) return;
    } else if (isOf(entry, SHOW_TEXT, SHOW_CG, SHOW_ASIDE, SHOW_TEXT_DIFF)) takeIn(shown, entry);
    else return;
    later = entry;
  }
}

/** An illustration, narration or choice, or a line behind a focus that says nothing. */
function takeIn(shown: ShownNodes, entry: ChainEntry): void {
  const { focus } = shown;
  if (!isLine(focus)) shown.focus = entry;
  if (isOf(focus, SHOW_TEXT) && isOf(entry, SHOW_TEXT)) shown.add(entry);
  else if (!isOf(entry, SHOW_TEXT_DIFF)) shown.addFirstOf(entry.main!.code, entry);
}

/** Answers whether the walk is over: an earlier line is still to be seen, or none can be. */
function addSpeaker(shown: ShownNodes, entry: ChainEntry, later: ChainEntry, free: Set<number>): boolean {
  const place = Number(shown.focus.main!.argv.status ?? MAIN);
  const { status, role_id } = entry.main!.argv;
  const earlierPlace = Number(status);
  if (!NqCommon.isRealPreview) {
    // Fast-forward draws a speaker once.
    if (role_id && role_id === later.main?.argv.role_id) return true;
    if (place === MAIN && earlierPlace === MAIN) return true;
  }
  if (place === CENTRE) return true;
  if (place !== MAIN) free.delete(MAIN);
  free.delete(place);
  if (!free.has(earlierPlace) || isEmptyBubble(entry)) return false;
  shown.add(entry);
  return true;
}
