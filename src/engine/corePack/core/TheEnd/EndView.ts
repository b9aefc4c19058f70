import { LSprite } from '../../../root/LSprite';
import { isOnWorkPage } from '../../../sal/workPage';
import type { ChapterInfoDetail } from '../../file/ChapterInfoDetail';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { ChapterTypeEnum } from '../../file/ChapterTypeEnum';
import { endingsToFind, saveEndChapterIdToLocal } from '../../reachedEndings';
import { EndingFun } from './EndingFun';
import { EndingMgr } from './EndingMgr';
import { EndingStatic } from './EndingStatic';
import { type EndInfo, EndState, endInfos, REACHED_ENDED, REACHED_UPDATING } from './endStates';

/** What the ending pages get. */
export interface EndingData {
  chapterInfo?: ChapterInfoDetail;
  endInfo: EndInfo;
  /** Address of the last screen's picture. */
  screenShot: string;
}

/** The end of a chapter that ends the reading: finds out what was reached, and holds the pages that tell it. */
export class EndView extends LSprite {
  private _status: number = EndState.UPDATEING_NO_END;

  constructor(
    chapterId: string,
    readonly screenShot: string,
  ) {
    super();
    EndingFun.instance.observe.watch(EndingStatic.CLOSE_ALL, this.dispose, this);
    this.init(chapterId);
  }

  /** The player isn't told whether a work is complete: it counts as one that goes on. */
  init(chapterId: string): void {
    const info = ChapterInfoList.instance.getChapterInfo(chapterId);
    const endType = Number.parseInt(String(info?.endSetting?.end_type ?? 0), 10);
    const open = () => this.initText(info);
    this.checkDetail(info?.chapterType, true, endType, endingsToFind() > 0, isReached => {
      if (isReached) saveEndChapterIdToLocal(chapterId, open);
      else open();
    });
  }

  /** Finds the state, and tells whether an ending was reached. */
  checkDetail(
    chapterType: number | undefined,
    updating: boolean,
    endType: number,
    isHaveEnd: boolean,
    callback?: (isReached: boolean) => void,
  ): void {
    const isReached = isHaveEnd && chapterType === ChapterTypeEnum.ENDING;
    if (!isHaveEnd) this._status = updating ? EndState.UPDATEING_NO_END : EndState.ENDED_NO_END;
    else if (!isReached) {
      this._status = updating ? EndState.UPDATEING_HAVE_END_NO_COMPLETE : EndState.ENDED_HAVE_END_NO_COMPLETE;
    } else if (updating) this.updatingHaveEndComplete(endType);
    else this.endedHaveEndComplete(endType);
    callback?.(isReached);
  }

  /** An unknown type leaves the state as it is. */
  updatingHaveEndComplete(endType: number): void {
    this._status = REACHED_UPDATING[endType] ?? this._status;
  }

  endedHaveEndComplete(endType: number): void {
    this._status = REACHED_ENDED[endType] ?? this._status;
  }

  /** Comes in a later turn, when the view has its place on the stage. */
  async getText(): Promise<EndInfo> {
    const info = endInfos.find(({ id }) => id === this._status) ?? endInfos[0];
    // Its hint is to make the work a favourite, which nobody can elsewhere.
    const isIdle = info.id === EndState.UPDATEING_NO_END && !isOnWorkPage();
    return isIdle ? { ...info, tips: info.title } : info;
  }

  /** Opens the page, unless the reader has left meanwhile. */
  initText(chapterInfo?: ChapterInfoDetail): void {
    this.getText().then(endInfo => {
      if (this._isDispose) return;
      this.addChild(new EndingMgr());
      const data: EndingData = { chapterInfo, endInfo, screenShot: this.screenShot };
      EndingFun.instance.openType({ type: EndingStatic.ViewType.EndingMainView, data });
    });
  }
}
