import { JUMP_CODES, ScriptCode } from '../../../../../codec/ScriptCode';
import type { ArticleDecode } from '../../../decodeChapterData/exeCmdCore/articleDecode/ArticleDecode';
import { PathPlace } from '../../../decodeChapterData/PathPlace';
import { upper } from '../../../upper';
import { CmdSquecence } from '../../createScript/CmdSquecence';
import type { BaseCore } from '../BaseCore';
import type { CorePath, HeldJump } from '../rebuild/readerPath';
import { type RebuildPurpose, type ScreenRecord, sceneCommands } from '../rebuild/rebuiltCommands';
import { changePictures } from '../rebuild/rebuiltPictures';
import { recallValues } from '../rebuild/toldValues';
import type { ArticleView } from './ArticleView';

/** What the view reads of a save. */
export interface ArticleSaveRecord {
  /** 1: the page is rebuilt from the path; otherwise it's told anew. */
  version?: number;
  curSid: string;
  /** The reader's path, as JSON. */
  way?: string;
  isWhole?: boolean;
  scrolled?: number;
  /** Without them, all jumps on the page are still to be tried but those into chapters that were entered. */
  jumps?: HeldJump[];
  /** The music that played. Without it the reader comes back from another chapter, and hears the page's own. */
  bgm?: unknown;
  $config?: { isLastCmd: boolean };
}

/** A page has no lines in its middle. */
const TEXTS: ReadonlySet<number> = new Set([ScriptCode.SHOW_TEXT, ScriptCode.SHOW_CG, ScriptCode.SHOW_ASIDE]);

/** Shows the page of a save, and sets the story onto its node. */
export function restore(
  view: ArticleView,
  record: ArticleSaveRecord,
  isEnd = false,
  done?: () => void,
): Promise<boolean> {
  const core = view.viewCore;
  const { version, curSid, isWhole = false, $config } = record;
  if (version === 1) {
    const way: CorePath = JSON.parse(record.way ?? '[]');
    const screen = core.decodeCoreData?.restore(curSid, way);
    if (screen) {
      changePictures(view, screen.imgCmds);
      const bgm = record.bgm === undefined ? screen.bgm : undefined;
      rebuild(view, { ...screen, bgm }, curSid, { isEnd, ignoreSetVar: $config?.isLastCmd }, record);
    }
    if (isWhole) core.standAtEnd(curSid);
    else core.refreshCurCmd(curSid);
    view.body.stayAt(record.scrolled);
    view.showPage();
  } else {
    // The values of the save come from the same nodes.
    view.countedTo = curSid;
    core.startRun();
  }
  done?.();
  return Promise.resolve(false);
}

/** Shows the page as it was at a node, without the story, for the list of places to go back to. */
export function renderRestore(view: ArticleView, frame: ScreenRecord, done?: () => void): void {
  rebuild(view, frame, frame.sid, { isRender: true });
  view.showPage();
  done?.();
}

/** Unless the page is whole, the story goes on with what follows the text of the last node. */
function rebuild(
  view: ArticleView,
  screen: ScreenRecord,
  sid: string,
  purpose: RebuildPurpose,
  { isWhole, jumps }: Pick<ArticleSaveRecord, 'isWhole' | 'jumps'> = {},
): void {
  const core = view.viewCore;
  const cmds = screen.cmds.filter(({ code }) => !CmdSquecence.cmdAfterStack.includes(code));
  const before = sceneCommands(core, { ...screen, cmds }, purpose);
  for (const command of before) core.runEvent(command, true);
  const nodes = (core.decodeCoreData as ArticleDecode | null | undefined)?.nodesTo(sid) ?? [];
  const entered = childJumps(core);
  // Of the choices only the open one is on the page.
  const isOver = (passed: string, at: number) =>
    at < nodes.length - 1 && core.getCmd(passed)?.core?.[0].code === ScriptCode.SHOW_TEXT_DIFF;
  recallValues(
    core,
    nodes.filter((passed, at) => !isOver(passed, at)),
  );
  nodes.forEach((passed, at) => {
    const isLast = !isWhole && at === nodes.length - 1;
    showNode(core, passed, isLast);
    if (jumps || isLast || entered.has(passed)) return;
    for (const jump of core.getCmd(passed)?.getAfterCmd() ?? []) {
      if (JUMP_CODES.has(jump.code)) core.runEvent(jump, true);
    }
  });
  if (jumps) view.end.restore(jumps);
  const chapters = purpose.isEnd && core.getCmd(sid)?.getAfterChapterList;
  if (chapters) core.cmdMgr.runSwitchChapterList(chapters);
}

/** Puts what a node shows on the page once more. Its choice is only offered where it's still to be made. */
export function showNode(core: BaseCore, sid: string, withChoice: boolean): void {
  const node = core.getCmd(sid);
  const pictures = node?.getBeforeCmd()?.filter(({ code }) => code === ScriptCode.CHANGE_BG) ?? [];
  for (const picture of pictures) core.runEvent(picture, true);
  const main = node?.core?.[0];
  if (!main) return;
  const isOffered = withChoice && main.code === ScriptCode.SHOW_TEXT_DIFF;
  if (isOffered || TEXTS.has(main.code)) core.runEvent(main, true);
}

/** The nodes with jumps into child chapters from which the reader has come back. */
function childJumps({ chapterId }: BaseCore): Set<string> {
  const place = PathPlace.of(upper.gloablData._wayKey, chapterId);
  const made = place?.children.filter(({ plot }) => plot!.isOver !== false) ?? [];
  return new Set(made.map(({ plot }) => plot!.parentCurSid));
}
