import { AssertCode } from '../../src/engine/assert/AssertCode';
import { CoreMgr } from '../../src/engine/corePack/CoreMgr';
import { CoreMgrFun } from '../../src/engine/corePack/CoreMgrFun';
import type { BaseEvent } from '../../src/engine/corePack/core/cmdEvent/BaseEvent';
import { coreRegistry } from '../../src/engine/corePack/core/coreRegistry';
import type { ChapterDetail } from '../../src/engine/corePack/createScript/chapterScript';
import { DataStore } from '../../src/engine/corePack/data/DataStore';
import { ChapterInfoList } from '../../src/engine/corePack/file/ChapterInfoList';
import { LoadWorkFile } from '../../src/engine/corePack/file/LoadWorkFile';
import { GloablData } from '../../src/engine/decodeChapterData/GloablData';
import { NqCommon } from '../../src/engine/sal/NqCommon';
import type { Stage } from './Stage';
import { addChapters, closeBareStage, openBareStage } from './views/bareStage';
import { PatientCore } from './views/PatientCore';
import type { PlainCore } from './views/PlainCore';

/** Reads a work of a few chapters on a running stage, tap by tap. */
export class StoryReader {
  private constructor(
    readonly stage: Stage,
    private readonly _chapters: Map<string, ChapterDetail>,
  ) {}

  /** The first chapter is the work's start. */
  static async open(...chapters: ChapterDetail[]): Promise<StoryReader> {
    const stage = await openBareStage();
    for (let mode = 1; mode <= 6; mode++) coreRegistry.set(mode, PatientCore);
    NqCommon.isUseFadeScenceAni = false;
    addChapters(...chapters);
    ChapterInfoList.instance.startChapterId = chapters[0].chapter_id;
    DataStore.instance.init({});
    const known = new Map(chapters.map(detail => [detail.chapter_id, detail]));
    LoadWorkFile.instance.getChapterData = async id => {
      const detail = known.get(id ?? '');
      if (!detail) throw AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;
      GloablData.instance.addDetailForDic(detail);
      return detail;
    };
    const reader = new StoryReader(stage, known);
    for (const detail of chapters) GloablData.instance.addDetailForDic(detail);
    return reader;
  }

  get core(): PlainCore {
    return CoreMgrFun.getCurrentCore() as PlainCore;
  }

  /** What waits for the reader: a line, or the options of a choice. */
  get sees(): string {
    const waiting = this.core?.view?.waiting as (BaseEvent & { text?: string }) | null | undefined;
    const options = waiting?.argv?.data;
    if (!options) return waiting?.text ?? '';
    return options.map(({ title }: { title: string }) => title).join(' | ');
  }

  /** Starts a chapter, the first one unless told otherwise. */
  async start(chapterId = [...this._chapters.keys()][0]): Promise<void> {
    void LoadWorkFile.instance.getChapterDataById(chapterId);
    await this.settle();
  }

  /** Takes the reader back to an empty story, as the next run would find it. */
  forget(): void {
    CoreMgrFun.disposeAllCore();
    CoreMgr.instance.clearCore();
    CoreMgr.instance.forgetReading();
    DataStore.instance.init({});
    for (const detail of this._chapters.values()) GloablData.instance.addDetailForDic(detail);
  }

  /** Passes a line, or takes an option. */
  async next(option = 0): Promise<void> {
    if (this.core.view.waiting?.argv?.data) this.core.view.choose(option);
    else this.core.view.tap();
    await this.settle();
  }

  /** Reads on to the end with these options, and answers what was seen. */
  async readOn(options: number[] = []): Promise<string[]> {
    const seen: string[] = [];
    const left = [...options];
    while (this.sees) {
      seen.push(this.sees);
      await this.next(this.core.view.waiting?.argv?.data ? left.shift() : 0);
    }
    return seen;
  }

  async settle(): Promise<void> {
    await this.stage.frames(8);
  }

  close(): void {
    this.forget();
    NqCommon.isUseFadeScenceAni = true;
    LoadWorkFile.instance.dispose();
    closeBareStage(this.stage);
  }
}
