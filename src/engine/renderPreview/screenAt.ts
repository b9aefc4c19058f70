import { ScriptCode } from '../../../codec/ScriptCode';
import { CoreType } from '../config/CoreType';
import { collectArticle } from './collectArticle';
import { collectBook } from './collectBook';
import { collectBust } from './collectBust';
import { collectChat } from './collectChat';
import { collectTalk } from './collectTalk';
import type { ScriptChain } from './ScriptChain';
import { ShownNodes } from './ShownNodes';
import { stillShown } from './stillShown';

/** What a screen shows at a node. */
export interface ScreenState {
  /** Resource keys of the background and foreground. */
  bgId?: string;
  fgId?: string;
  /** 0 hides the floating scene button. */
  showSuspendBtn?: number;
  /** The nodes whose main commands make up the rest, in the order in which they're told. */
  sidArr: string[];
  /** The one of them that was told last. */
  focusSid?: string;
}

const COLLECT: Record<number, ((shown: ShownNodes) => void) | undefined> = {
  [CoreType.CHATCORE]: collectChat,
  [CoreType.HALFCORE]: collectTalk,
  [CoreType.BUSTCORE]: collectBust,
  [CoreType.BOOKCORE]: collectBook,
  [CoreType.PHONE_CORE]: collectTalk,
  [CoreType.ARTICLE_CORE]: collectArticle,
};

/** The screen at a node, by the chapter's script alone; at a node that isn't there the chapter's background. */
export function screenAt(chain: ScriptChain, sid?: string): ScreenState {
  const entry = chain.find(sid);
  if (!entry) return { bgId: chain.backgroundAt(), sidArr: [] };
  const shown = new ShownNodes(chain, entry);
  COLLECT[chain.mode]?.(shown);
  return {
    bgId: chain.backgroundAt(entry),
    fgId: chain.foregroundAt(entry),
    showSuspendBtn: chain.lastOf(entry, ScriptCode.SCENE_SUSPENSION_SWITCH)?.argv.status ?? 0,
    sidArr: stillShown(shown).map(each => each.sid),
    focusSid: shown.focus.sid,
  };
}
