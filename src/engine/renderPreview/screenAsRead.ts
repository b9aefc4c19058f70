import { type CommandRecord, type NodeEntry } from '../corePack/createScript/chapterScript';
import { firstIdOf } from '../corePack/createScript/DecodeData';
import { ScriptCode } from '../corePack/createScript/ScriptCode';
import { decoderRegistry } from '../decodeChapterData/decoderRegistry';
import type { RenderRecord } from '../decodeChapterData/exeCmdCore/RenderRecord';
import type { ChainEntry, ScriptChain } from './ScriptChain';

/** The screen of a reader who has come to a node through the first options; none for a node that isn't there. */
export function screenAsRead(chain: ScriptChain, sid?: string): RenderRecord | null {
  const entry = chain.find(sid);
  const Decoder = decoderRegistry.get(chain.mode);
  if (!entry || !Decoder) return null;
  const decoder = new Decoder(chain.detail.chapter_id);
  for (const node of wayTo(chain, entry)) decoder.exe(node);
  const { bg, fg, imgCmds = [], renderData } = decoder.getRenderData(true, true);
  return { sid: entry.sid, frameType: 'KeyFrame', isShow: true, bg, fg, cmds: [], imgCmds, renderData };
}

function wayTo(chain: ScriptChain, last: ChainEntry): NodeEntry[] {
  const nodes: NodeEntry[] = [];
  let next: ChainEntry | undefined;
  for (const entry of chain.back(last)) {
    nodes.unshift(nodeOf(entry.sid, next ? chosen(entry.main, next.option) : entry.main, entry.side));
    next = entry;
  }
  const res_id = chain.backgroundAt();
  const opening = res_id ? [{ code: ScriptCode.CHANGE_BG, argv: { res_id, status: 1 } }] : [];
  return [nodeOf(firstIdOf(chain.detail.chapter_id), null, opening), ...nodes];
}

const nodeOf = (s_id: string, main: ChainEntry['main'], side: readonly CommandRecord[]): NodeEntry => ({
  s_id,
  i_id: '',
  cmd_event: main ?? null,
  cmd_list: [...side],
});

/** A choice that has been made tells which option was taken. */
function chosen(main: ChainEntry['main'], selectIndex = 0): ChainEntry['main'] {
  if (main?.code !== ScriptCode.SHOW_TEXT_DIFF) return main;
  return { ...main, argv: { ...main.argv, selectIndex } };
}
