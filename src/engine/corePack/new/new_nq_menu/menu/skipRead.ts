import { ScriptCode, WAITING_CODES } from '../../../../../../codec/ScriptCode';
import { NqCommon } from '../../../../sal/NqCommon';
import { upper } from '../../../../upper';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { SkipReadData, tellOfSkip } from '../../../data/SkipReadData';

/** Here the reader acts himself: there is nothing to skip. */
const READERS_TURN: ReadonlySet<number | undefined> = new Set([
  ...WAITING_CODES,
  ScriptCode.SWITCH_CHAPTER_LIST,
]);

/** Closes the menu, and has the story run to the next place that is new or needs the reader. */
export function skipRead(): void {
  upper.dataProgressMgr?.fadeOut(() => {}, false);
  const event = upper.coreMgrFun.getCurrentCore()?.current_cmd;
  const isReadersTurn = !event || READERS_TURN.has(event.code);
  // Closing gives fast-forward back, which skipping takes away again.
  CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
  if (isReadersTurn) tellOfSkip('请先完成这里的操作');
  else if (SkipReadData.instance.checkJump(event.sid)) NqCommon.isSkipRead = true;
  else tellOfSkip('这里还没有读过，不能快进');
}
