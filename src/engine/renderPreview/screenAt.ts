import { CoreType } from '../config/CoreType';
import type { CommandRecord } from '../corePack/createScript/chapterScript';
import { ScriptCode } from '../corePack/createScript/ScriptCode';
import { collectArticle } from './collectArticle';
import { collectBook } from './collectBook';
import { collectBust } from './collectBust';
import { collectChat } from './collectChat';
import { collectTalk } from './collectTalk';
import type { ChainEntry, ScriptChain } from './ScriptChain';
import { ShownNodes } from './ShownNodes';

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

/** The kinds of pictures that image commands are about, as far as the story replaces them. */
const BACKGROUND = 1;
const FOREGROUND = 5;
const ILLUSTRATION = 6;

const { ADD_IMAGE, DELETE_IMAGE, MOVE_IMAGE, GRADUAL_IMAGE, SCALE_IMAGE, ROTATE_IMAGE, MIRROR_IMAGE } =
  ScriptCode;
const LAYERED: ReadonlySet<number> = new Set([ADD_IMAGE, DELETE_IMAGE]);
const CHANGING: ReadonlySet<number> = new Set([
  MOVE_IMAGE,
  GRADUAL_IMAGE,
  SCALE_IMAGE,
  ROTATE_IMAGE,
  MIRROR_IMAGE,
]);

/** The screen at a node, by the chapter's script alone; at a node that isn't there the chapter's background. */
export function screenAt(chain: ScriptChain, sid?: string): ScreenState {
  const entry = chain.find(sid);
  if (!entry) return { bgId: chain.detail.chapter_bg_image, sidArr: [] };
  const shown = new ShownNodes(chain, entry);
  COLLECT[chain.mode]?.(shown);
  const background = lastOf(chain, entry, ScriptCode.CHANGE_BG);
  return {
    bgId: background ? background.argv.res_id : chain.detail.chapter_bg_image,
    fgId: lastOf(chain, entry, ScriptCode.CHANGE_FG)?.argv.res_id,
    showSuspendBtn: lastOf(chain, entry, ScriptCode.SCENE_SUSPENSION_SWITCH)?.argv.status ?? 0,
    sidArr: shown.entries.map(each => each.sid),
    focusSid: shown.focus.sid,
  };
}

/** The image commands that still count at a node. What was done to a picture ends when another one takes its place. */
export function imageCommandsAt(chain: ScriptChain, sid?: string): CommandRecord[] {
  const replaced = new Set<number>();
  const counting: CommandRecord[][] = [];
  for (const { main, side } of chain.back(chain.find(sid))) {
    if (main?.code === ScriptCode.SHOW_CG) replaced.add(ILLUSTRATION);
    const counts = ({ code, argv }: CommandRecord) =>
      LAYERED.has(code) || (CHANGING.has(code) && !replaced.has(Number(argv.type)));
    counting.unshift(side.filter(counts));
    // A node's own changes are made to the picture that it brings.
    for (const { code } of side) {
      if (code === ScriptCode.CHANGE_BG) replaced.add(BACKGROUND);
      else if (code === ScriptCode.CHANGE_FG) replaced.add(FOREGROUND);
    }
  }
  return counting.flat();
}

function lastOf(chain: ScriptChain, from: ChainEntry, code: number): CommandRecord | undefined {
  for (const { side } of chain.back(from)) {
    const found = side.find(command => command.code === code);
    if (found) return found;
  }
  return undefined;
}
