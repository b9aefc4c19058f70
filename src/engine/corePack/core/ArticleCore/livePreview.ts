import { ScriptCode } from '../../../../../codec/ScriptCode';
import { WindowStatic } from '../../../root/WindowStatic';
import { makeEvent } from '../../createScript/makeEvent';
import type { BaseCore } from '../BaseCore';
import type { ChangeBg } from '../cmdEvent/ChangeBg';
import type { ShowAside } from '../cmdEvent/ShowAside';
import { changePictures } from '../rebuild/rebuiltPictures';
import type { LivePreviewRecord } from '../ViewManager';
import type { ArticleView } from './ArticleView';
import { showNode } from './ArticleViewRestore';

/** How many texts follow the node at which the author points, so that it stands in a page. */
const AHEAD = 20;

/** The part of the record that tells the page's nodes, in their order; the last is the one that the author means. */
interface PageRecord {
  sidArr?: string[];
  focusSid?: string;
}

/** Shows the page around a node, with that node in the middle. */
export function restoreRealData(view: ArticleView, { data, screen }: LivePreviewRecord): void {
  const core = view.viewCore;
  const { sidArr = [], focusSid } = data as PageRecord;
  changePictures(view, screen?.().imgCmds ?? []);
  view.diffButtonMgr.clearEx();
  view.clearPage();
  if (view.chapterPicture) {
    const argv = { res_id: view.chapterPicture, status: 1, animation_fadein: -1 };
    view.change_bg(makeEvent({ code: ScriptCode.CHANGE_BG, argv }, core, '') as ChangeBg);
  } else view.addTitle();
  for (const sid of sidArr) showNode(core, sid, sid === focusSid);
  if (focusSid) showWhatFollows(core, focusSid);
  view.body.drawItems();
  if (focusSid) scrollTo(view, focusSid);
}

function showWhatFollows(core: BaseCore, focusSid: string): void {
  const passed = new Set([focusSid]);
  let count = 0;
  for (let sid = nodeAfter(core, focusSid); sid && count < AHEAD; sid = nodeAfter(core, sid)) {
    // The end of a loop leads back to its beginning.
    if (passed.has(sid)) return;
    passed.add(sid);
    showNode(core, sid, false);
    if (isText(core, sid)) count++;
  }
}

function nodeAfter(core: BaseCore, sid: string): string | null {
  const node = core.getCmd(sid);
  if (!node?.isCoreDiff) return core.getNextSId(sid);
  return core.getChildFirstSId(sid, (node.core![0] as unknown as { selectIndex: number }).selectIndex);
}

function isText(core: BaseCore, sid: string): boolean {
  const main = core.getCmd(sid)?.core?.[0];
  return Boolean(main && core.checkIsCoreEvent(main.code) && !(main as ShowAside).isNullText);
}

function scrollTo({ body }: ArticleView, sid: string): void {
  const { SCREEN_HEIGHT } = WindowStatic;
  const top = body.topOf(sid);
  const half = body.contentHeight / 2 / SCREEN_HEIGHT;
  if (top < half) return;
  if (body.realyHeight / SCREEN_HEIGHT - top < half) body.setBottom();
  else body.srcollViewY = half - top;
}
