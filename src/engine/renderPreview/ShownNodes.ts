import { ScriptCode } from '../../../codec/ScriptCode';
import type { ChainEntry, ScriptChain } from './ScriptChain';

/** The nodes that make up the screen at another one, in the order in which they're told. */
export class ShownNodes {
  readonly entries: ChainEntry[];

  constructor(
    readonly chain: ScriptChain,
    /** The node that counts as the last one; on the way back an earlier one may take its place. */
    public focus: ChainEntry,
  ) {
    this.entries = [focus];
  }

  add(entry: ChainEntry): void {
    this.entries.unshift(entry);
  }

  /** Adds a node unless there is one of its kind already. */
  addFirstOf(code: number, entry: ChainEntry): void {
    if (!this.entries.some(({ main }) => main?.code === code)) this.add(entry);
  }

  /** The nodes before the focus, from the nearest on. */
  *before(): Generator<ChainEntry> {
    const nearest = this.chain.before(this.focus);
    if (nearest) yield* this.chain.back(nearest);
  }
}

export function isOf(entry: ChainEntry, ...codes: number[]): boolean {
  return codes.includes(entry.main?.code ?? ScriptCode.NULL_EVENT);
}

export function textOf({ main }: ChainEntry): string {
  return String(main?.argv.text ?? '').trim();
}

/** Whether the node only carries side commands. */
export function isEmptyBubble({ main }: ChainEntry): boolean {
  return main?.cmd_type_ver === 'addtionEvent';
}

export function isLine(entry: ChainEntry): boolean {
  return isOf(entry, ScriptCode.SHOW_TEXT) && !isEmptyBubble(entry);
}
