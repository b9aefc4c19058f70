import { ScriptCode } from '../../../codec/ScriptCode';
import { CoreType } from '../config/CoreType';
import { type Arrival, type Comer, type ScreenPart, TELLERS, takenOff } from '../corePack/core/takenOff';
import type { CommandRecord } from '../corePack/createScript/chapterScript';
import type { ChainEntry, ScriptChain } from './ScriptChain';
import { isEmptyBubble, type ShownNodes, textOf } from './ShownNodes';

const PARTS: Record<number, ScreenPart | undefined> = {
  [ScriptCode.SHOW_TEXT]: 'speech',
  [ScriptCode.SHOW_CG]: 'illustration',
  [ScriptCode.SHOW_ASIDE]: 'narration',
};

/** What takes something off the screen. */
const COMERS: Record<number, Comer | undefined> = {
  ...TELLERS,
  [ScriptCode.CHANGE_BG]: 'change_bg',
  [ScriptCode.CHANGE_FG]: 'change_fg',
  [ScriptCode.ROLE_FADE_OUT]: 'role_fade_out',
  [ScriptCode.SIMPLE_SHOW]: 'fade_message',
  [ScriptCode.EX_SPRITE]: 'fade_message',
};

/** The nodes of which something is left: side commands behind them may have taken it off. */
export function stillShown({ chain, entries }: ShownNodes): ChainEntry[] {
  const last = entries.at(-1)!;
  const open = new Set(entries);
  const gone = new Set<ScreenPart>();
  const kept: ChainEntry[] = [];
  for (const entry of chain.back(last)) {
    // Roles leave behind their line, everything else comes before it.
    const exits = entry.side.filter(({ code }) => code === ScriptCode.ROLE_FADE_OUT);
    if (entry !== last) takeOff(gone, chain, entry, exits);
    const isGone = gone.has(PARTS[entry.main?.code ?? 0]!);
    if (open.delete(entry) && !isGone) kept.unshift(entry);
    if (open.size === 0) break;
    const others = entry.side.filter(command => !exits.includes(command));
    // What has gone since had taken the texts before it along; what is kept does so when it's shown.
    takeOff(gone, chain, entry, isGone && !isEmptyBubble(entry) ? [entry.main!, ...others] : others);
    // A chat's lines are messages, which stay.
    if (chain.mode === CoreType.CHATCORE) gone.delete('speech');
  }
  return kept;
}

function takeOff(
  gone: Set<ScreenPart>,
  chain: ScriptChain,
  entry: ChainEntry,
  commands: readonly CommandRecord[],
): void {
  for (const { code } of commands) {
    const comer = COMERS[code];
    if (!comer) continue;
    for (const part of takenOff(chain.mode, comer, arrivalAt(chain, entry, code))) gone.add(part);
  }
}

function arrivalAt(chain: ScriptChain, entry: ChainEntry, code: number): Arrival {
  const before = chain.before(entry);
  if (code === entry.main?.code) return { hasText: textOf(entry) !== '' };
  if (code === ScriptCode.CHANGE_BG)
    return { isOther: chain.backgroundAt(before) !== chain.backgroundAt(entry) };
  return { isOther: chain.foregroundAt(before) !== chain.foregroundAt(entry) };
}
