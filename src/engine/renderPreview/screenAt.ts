import { CoreType } from '../config/CoreType';
import { type Comer, takenOff } from '../corePack/core/takenOff';
import type { CommandRecord } from '../corePack/createScript/chapterScript';
import { ScriptCode } from '../corePack/createScript/ScriptCode';
import { ImageKind, isImageCommand } from '../decodeChapterData/exeCmdCore/ImageCommands';
import { collectArticle } from './collectArticle';
import { collectBook } from './collectBook';
import { collectBust } from './collectBust';
import { collectChat } from './collectChat';
import { collectTalk } from './collectTalk';
import type { ScriptChain } from './ScriptChain';
import { isLine, isOf, ShownNodes } from './ShownNodes';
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

const { ADD_IMAGE, DELETE_IMAGE, CHANGE_BG, CHANGE_FG, ROLE_FADE_OUT, SCENE_SUSPENSION_SWITCH } = ScriptCode;
const ROLES = [ImageKind.LEFT_ROLE, ImageKind.CENTER_ROLE, ImageKind.RIGHT_ROLE];

/** The screen at a node, by the chapter's script alone; at a node that isn't there the chapter's background. */
export function screenAt(chain: ScriptChain, sid?: string): ScreenState {
  const entry = chain.find(sid);
  if (!entry) return { bgId: chain.backgroundAt(), sidArr: [] };
  const shown = new ShownNodes(chain, entry);
  COLLECT[chain.mode]?.(shown);
  return {
    bgId: chain.backgroundAt(entry),
    fgId: chain.foregroundAt(entry),
    showSuspendBtn: chain.lastOf(entry, SCENE_SUSPENSION_SWITCH)?.argv.status ?? 0,
    sidArr: stillShown(shown).map(each => each.sid),
    focusSid: shown.focus.sid,
  };
}

/** The image commands that still count at a node. What was done to a picture ends when another one takes its place. */
export function imageCommandsAt(chain: ScriptChain, sid?: string): CommandRecord[] {
  const replaced = new Set<number>();
  const counting: CommandRecord[][] = [];
  const counts = ({ code, argv }: CommandRecord) =>
    isImageCommand(code) && (code === ADD_IMAGE || code === DELETE_IMAGE || !replaced.has(Number(argv.type)));
  const replaceRoles = (comer: Comer) => {
    if (takenOff(chain.mode, comer).has('roleChanges')) for (const kind of ROLES) replaced.add(kind);
  };
  for (const entry of chain.back(chain.find(sid))) {
    const { side } = entry;
    if (isOf(entry, ScriptCode.SHOW_CG)) replaced.add(ImageKind.ILLUSTRATION);
    else if (isLine(entry)) replaceRoles('show_text');
    counting.unshift(side.filter(counts));
    // A node's own changes are made to the picture that it brings.
    for (const { code } of side) {
      if (code === CHANGE_BG) replaced.add(ImageKind.BACKGROUND);
      else if (code === CHANGE_FG) replaced.add(ImageKind.FOREGROUND);
      else if (code === ROLE_FADE_OUT) replaceRoles('role_fade_out');
    }
  }
  return counting.flat();
}
