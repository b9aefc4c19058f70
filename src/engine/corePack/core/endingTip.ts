import { PublicWatch } from '../../root/PublicWatch';
import type { CmdSquecence } from '../createScript/CmdSquecence';
import type { BaseCore } from './BaseCore';
import type { ConditionHolder } from './cmdEvent/operations';
import type { ShowText } from './cmdEvent/ShowText';
import type { SwitchChapterList } from './cmdEvent/SwitchChapterList';
import { isTrueResult, VarCompare } from './cmdEvent/VarCompare';

/**
 * Sees to it that the reader is warned when the node's jump list can lead to an ending: its conditions are tested
 * as soon as the main command is reached. A list in a node of mere side commands counts for the node before it.
 */
export function armEndingTip(core: BaseCore, node: CmdSquecence): SwitchChapterList | null {
  let list = node.getAfterChapterList;
  let carrier: CmdSquecence | null = null;
  if (!list) {
    const next = core.getNextCmd(node.s_id);
    if (!(next?.core?.[0] as ShowText | undefined)?.isNullShow) return null;
    carrier = next;
    list = next!.getAfterChapterList;
  }
  if (!list) return null;
  const tipped = list;
  const mayEnd = tipped.data?.some((_entry: unknown, at: number) => tipped.checkTipEndChapter(at));
  if (!mayEnd) return list;
  node.exeCoreCallBack = () => {
    core.runExeCoreCallBack(tipped);
    // Its own start must not test the list a second time.
    if (carrier) carrier.isExeCoreCB = true;
  };
  return list;
}

/** Tests all entries of a jump list, and shows the tip when one that holds leads to an ending. */
export function testEndingTip(core: BaseCore, list: SwitchChapterList): void {
  const tests = (list.data ?? []).map((entry: ConditionHolder) => new VarCompare(entry));
  core._varCompareArr = tests;
  Promise.all(tests.map((test: VarCompare) => test.init())).then(results => {
    if (core.isDispose) return;
    if (core._varCompareArr === tests) core._varCompareArr = null;
    const endsNow = results.some((result, at) => isTrueResult(result) && list.checkTipEndChapter(at));
    if (endsNow) noticeEndingTip(true);
  });
}

/** The tip that an ending is near. */
export function noticeEndingTip(isShown: boolean): void {
  PublicWatch.instance.observe.notice('changeJumpEndChapterTip', isShown);
}
