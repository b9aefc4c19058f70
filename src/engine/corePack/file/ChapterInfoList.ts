import { ScriptCode } from '../../../../codec/ScriptCode';
import { Dictionary } from '../../../lib/Dictionary';
import { upper } from '../../upper';
import { checkFile } from '../../utils/checkFile';
import type { BaseCore } from '../core/BaseCore';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import type { CommandRecord } from '../createScript/chapterScript';
import { makeEvent } from '../createScript/makeEvent';
import {
  ChapterInfoDetail,
  type ChapterListFile,
  type ChapterRecord,
  NEEDED_OF_CHAPTER,
} from './ChapterInfoDetail';
import { ChapterTypeEnum } from './ChapterTypeEnum';

const FILE = 'chapterinfo.bin';

/** The work's chapters, in the order of their file. */
export class ChapterInfoList {
  private static _instance?: ChapterInfoList;
  /** The chapter that the work starts with. */
  startChapterId?: string;
  /** The chapter that the live preview shows. */
  curChapterId = '';
  private readonly _chapters = new Dictionary<ChapterInfoDetail>();
  private readonly _idsByNumber = new Dictionary<string>();

  static get instance(): ChapterInfoList {
    ChapterInfoList._instance ??= upper.chapterInfoList = new ChapterInfoList();
    return ChapterInfoList._instance;
  }

  /** Adds the chapters of a file; those that are already there are replaced in place. */
  init(file?: ChapterListFile | null): void {
    for (const [place, record] of Object.entries(file?.chapter_list ?? {})) {
      if (!checkFile(FILE, `chapter_list.${place}`, record, NEEDED_OF_CHAPTER)) continue;
      const { chapterType, chapter_id } = this.addChapterDetail(record);
      if (chapterType === ChapterTypeEnum.INIT) this.startChapterId = chapter_id;
    }
  }

  addChapterDetail(record: ChapterRecord): ChapterInfoDetail {
    const detail = new ChapterInfoDetail(record);
    this._chapters.insert(detail.chapter_id, detail);
    if (Number(detail.num_id) !== 0) this._idsByNumber.insert(detail.num_id, detail.chapter_id);
    return detail;
  }

  /** Without an id, the chapter that the live preview shows. */
  getChapterInfo(chapterId?: string | null): ChapterInfoDetail | undefined {
    return this._chapters.getValue(chapterId || this.curChapterId);
  }

  /** The chapter that the system package knows by this number. */
  getChapterIdByNumId(storyId: number | string): string | undefined {
    return this._idsByNumber.getValue(storyId);
  }

  /** The endings; null when the work has none. */
  getEndChapter(): ChapterInfoDetail[] | null {
    const endings = this._ofType(ChapterTypeEnum.ENDING);
    return endings.length > 0 ? endings : null;
  }

  /** The ids of all child chapters. */
  getAllChildChapter(): string[] {
    return this._ofType(ChapterTypeEnum.CHILD).map(({ chapter_id }) => String(chapter_id));
  }

  /** The records of the commands that show a chapter's picture and start its music. */
  getChapterEventData(chapterId: string): CommandRecord[] {
    const { chapterBgImage, chapterBgMusic } = this._chapters.getValue(chapterId) ?? {};
    const events: CommandRecord[] = [];
    if (chapterBgImage) {
      const argv = { res_id: chapterBgImage, status: 1, animation_fadein: -1 };
      events.push({ code: ScriptCode.CHANGE_BG, argv });
    }
    if (chapterBgMusic) {
      const argv = {
        often_index: -1,
        res_id: chapterBgMusic,
        status: '',
        bgm_url: '',
        time: '0',
        volume: undefined,
      };
      events.push({ code: ScriptCode.PLAY_BGM_VL, argv });
    }
    return events;
  }

  /** The commands themselves, for a core. */
  getChapterEventById(chapterId: string, core: BaseCore): BaseEvent[] {
    return this.getChapterEventData(chapterId).map(record => makeEvent(record, core, core.firstId));
  }

  /** The next use starts with an empty table. */
  dispose(): void {
    if (ChapterInfoList._instance !== this) return;
    ChapterInfoList._instance = undefined;
    upper.chapterInfoList = undefined;
  }

  private _ofType(type: number): ChapterInfoDetail[] {
    return this._chapters.values.filter(({ chapterType }) => chapterType === type);
  }
}
