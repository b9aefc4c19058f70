import { ScriptCode } from '../../../codec/ScriptCode';
import { CoreType } from '../config/CoreType';
import type { CommandRecord, NodeEntry } from '../corePack/createScript/chapterScript';
import { firstIdOf } from '../corePack/createScript/DecodeData';
import { decoderRegistry } from '../decodeChapterData/decoderRegistry';
import type { RenderRecord } from '../decodeChapterData/exeCmdCore/RenderRecord';
import type { ChainEntry, ScriptChain } from './ScriptChain';
import { isEmptyBubble } from './ShownNodes';

/** Where everything that is told stays, so many nodes fill the highest screen. */
const SCREENFUL = 40;
const STAYS: ReadonlySet<number> = new Set([CoreType.CHATCORE, CoreType.BOOKCORE]);

/** The screen of a reader who has come to a node through the first options. */
export function screenAsRead(chain: ScriptChain, entry: ChainEntry): RenderRecord {
  const decoder = new (decoderRegistry.get(chain.mode)!)(chain.detail.chapter_id);
  for (const node of wayTo(entry, chain)) decoder.exe(node);
  const carried = decoder.getRenderData(true, true);
  return { sid: entry.sid, frameType: 'KeyFrame', isShow: true, cmds: [], imgCmds: [], ...carried };
}

function wayTo(last: ChainEntry, chain: ScriptChain): NodeEntry[] {
  const way: NodeEntry[] = [];
  let room = STAYS.has(chain.mode) ? SCREENFUL : Number.POSITIVE_INFINITY;
  let next: ChainEntry | undefined;
  for (const entry of chain.back(last)) {
    const { sid, main, side } = entry;
    way.push(nodeOf(sid, side, room > 0 ? withAnswer(main, next) : null));
    if (!isEmptyBubble(entry)) room--;
    next = entry;
  }
  const res_id = chain.backgroundAt();
  const opening = res_id ? [{ code: ScriptCode.CHANGE_BG, argv: { res_id, status: 1 } }] : [];
  way.push(nodeOf(firstIdOf(chain.detail.chapter_id), opening));
  return way.reverse();
}

const nodeOf = (
  s_id: string,
  side: readonly CommandRecord[],
  main: ChainEntry['main'] = null,
): NodeEntry => ({
  s_id,
  i_id: '',
  cmd_event: main,
  cmd_list: [...side],
});

/** A choice with the option that leads to the next node; the last node has none. */
function withAnswer(main: ChainEntry['main'], next?: ChainEntry): ChainEntry['main'] {
  if (!next || main?.code !== ScriptCode.SHOW_TEXT_DIFF) return main;
  return { ...main, argv: { ...main.argv, selectIndex: next.option ?? 0 } };
}
