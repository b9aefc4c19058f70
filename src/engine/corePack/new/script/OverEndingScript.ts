import { wallTime } from '../../../sal/wallTime';
import { upper } from '../../../upper';
import { EndTimeUtil } from '../../ending/Mgr/EndTimeUtil';
import { ChapterInfoList } from '../../file/ChapterInfoList';
import { endingsToFind } from '../../reachedEndings';
import type { NqLabel } from '../new_nq_ui/NqLabel';
import { NoFinishEndingScript } from './NoFinishEndingScript';

/** Room at both ends of the ending's kind, in design pixels. */
const TAG_ROOM = 40;

/** The page of an ending: its kind and name, the date, and how many of the work's endings the reader has found. */
export class OverEndingScript extends NoFinishEndingScript {
  override initView(): void {
    super.initView();
    const { endType = '' } = this._data.endInfo;
    this.owner.writeParts({
      chapterNameLabel: endType ? `${endType}：${this._chapterName}` : this._chapterName,
      endingTypeTagLabel: endType,
    });
    const [label, tag] = [this.part<NqLabel>('endingTypeTagLabel'), this.part('endingTypeTagSp')];
    if (label && tag) tag.width = label.textWidth + TAG_ROOM;
    if (!endType) return;
    upper.coreMgrFun.getEndChapters(chapterIds => {
      if (this.owner.isDispose) return;
      // Chapters may have gone since, and works begin with the list that all of them once shared.
      const endings = ChapterInfoList.instance.getEndChapter() ?? [];
      const reached = endings.filter(({ chapter_id }) => chapterIds.includes(chapter_id));
      this.owner.writeParts({
        overTimeLabel: `达成时间：${EndTimeUtil.format(wallTime(), 'yyyy-MM-dd')}`,
        overEndingNumLabel: `全部结局达成进度：${reached.length}/${endingsToFind()}`,
      });
    });
  }
}
