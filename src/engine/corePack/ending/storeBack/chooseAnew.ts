import { ScriptCode } from '../../../../../codec/ScriptCode';
import { CoreType } from '../../../config/CoreType';
import { GloablData } from '../../../decodeChapterData/GloablData';
import { NqCommon } from '../../../sal/NqCommon';
import { SYSInterface } from '../../../sal/SYSInterface';
import { upper } from '../../../upper';
import type { BaseCore } from '../../core/BaseCore';
import type { CorePath } from '../../core/rebuild/readerPath';
import { EndingStatic } from '../../core/TheEnd/EndingStatic';
import { fadeInSence, fadeOutSence, getGameView, setCurrentCore } from '../../coreLifecycle';
import { errorRestoreChapter, restoreClearView } from '../../coreStart';
import { CustomUIStatic } from '../../customMenuUI/CustomUIStatic';
import { ReplayViewData } from '../../data/ReplayViewData';
import { UploadInterval } from '../../data/UploadInterval';
import type { SaveRecord, StoredRecord } from '../../SaveLoad/SaveRecord';
import { StoryChange } from '../../StoryChange';
import type { ChoicePoint } from './choicePoints';

/** What the reader has chosen at an earlier choice. */
export interface NewChoice {
  selectIndex: number;
  /** The options, as they were shown. */
  titles: string[];
  /** They are chapters. */
  isChapter: boolean;
}

/**
 * Puts the story back on a choice, as loading a save there would, and takes an option there. What had followed the choice
 * is forgotten. The page on which the reader has chosen stays until the story stands behind it.
 */
export async function chooseAnew(point: ChoicePoint, choice: NewChoice): Promise<void> {
  if (NqCommon.isSkipRead) NqCommon.isSkipRead = false;
  // The story has its music and its movements again.
  NqCommon.isStoreBack = false;
  UploadInterval.instance.uploadProjectInfo();
  restoreClearView();
  SYSInterface.sys_reset();
  const change = StoryChange.begin();
  let core: BaseCore;
  try {
    core = await rebuild(recordOf(point, choice), change);
  } catch {
    errorRestoreChapter();
    return;
  }
  // The way to another chapter has a curtain of its own.
  if (!choice.isChapter) await change.wait(new Promise<void>(closed => fadeOutSence(closed)));
  setCurrentCore(core);
  upper.endingFun?.observe.notice(EndingStatic.CLOSE_ALL);
  upper.customFunc?.observe.notice(CustomUIStatic.STORE_BACK_VIEW);
  if (choice.isChapter) core.runLastSwitchEvt();
  else fadeInSence();
  core.cmdMgr.viewMgr.diffButtonMgr?.take(choice.selectIndex);
}

/** The page covers the story meanwhile: it needs no curtain. */
async function rebuild(record: StoredRecord, change: StoryChange): Promise<BaseCore> {
  const isCurtainUsed = NqCommon.isUseFadeScenceAni;
  const giveCurtainBack = () => {
    NqCommon.isUseFadeScenceAni = isCurtainUsed;
  };
  NqCommon.isUseFadeScenceAni = false;
  change.whenGivenUp(giveCurtainBack);
  try {
    return await upper.saveLoad.restoreToData(record, getGameView(), null, change);
  } finally {
    giveCurtainBack();
  }
}

function recordOf(point: ChoicePoint, { titles, isChapter }: NewChoice): StoredRecord {
  const { chapterId, curSid, way, told, page } = point;
  const record: StoredRecord = {
    ...point,
    oldStartId: GloablData.instance.oldStartId,
    playBackArr: ReplayViewData.instance.linesBefore(told, titles, chapterId),
    lockedTerm: [...(upper.termModel.lockedTermArr ?? [])],
    childData: sideStoriesBefore(JSON.parse(way)),
  };
  const mode = upper.chapterInfoList?.getChapterInfo(chapterId)?.expressionId;
  if (mode !== CoreType.ARTICLE_CORE) return record;
  if (!isChapter) return { ...record, jumps: page?.jumps };
  // The reader chooses the next chapter when he leaves the page.
  const { stoodAt, jumps } = page ?? {
    stoodAt: curSid,
    jumps: [{ sid: curSid, code: ScriptCode.SWITCH_CHAPTER_LIST }],
  };
  return { ...record, curSid: stoodAt, isWhole: true, jumps };
}

/** The ways back out of side stories that the reader had entered by then. */
export function sideStoriesBefore({ length }: CorePath): SaveRecord[] {
  const entered = upper.roleStoreRestoreData.save() ?? [];
  return entered.filter(({ way }) => Math.max(JSON.parse(way).length, 1) < length);
}
