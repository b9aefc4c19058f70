import { LList } from '../../../root/LList';
import type { CorePath } from '../../core/rebuild/readerPath';
import type { ChapterDetail } from '../../createScript/chapterScript';
import { LoadWorkFile } from '../../file/LoadWorkFile';
import { askAfterFailure } from '../../file/loadFailure';
import type { ChoicePoint } from './choicePoints';
import type { EndingRestoreUI } from './EndingRestoreUI';

type Take = (detail: ChapterDetail) => void;

/** A chapter on its way, or there. */
interface Load {
  callBacks: Take[];
  data?: ChapterDetail;
}

/** The choices to which the reader can go back, side by side: the oldest first. Each is built once it's looked at. */
export class StoreBackList extends LList {
  private readonly _loads = new Map<string, Load>();

  /** The records stand in the opposite order of the items. */
  constructor(
    private readonly _records: readonly ChoicePoint[],
    width: number,
    height: number,
  ) {
    super(width, height, false);
  }

  /** Its place on the page is scaled, and it's scaled back: the finger moves what stands in it by its own way. */
  override get allParentScaleX(): number {
    return 1;
  }

  override get allParentScaleY(): number {
    return 1;
  }

  drawCanvasIndex(index: number): void {
    const record = this._records[this._records.length - 1 - index];
    if (!record || this._itemAt(index)?.isInit) return;
    this.getDataByChapterId(record.chapterId, detail => {
      const way: CorePath = JSON.parse(record.way);
      this._itemAt(index)?.initData(detail, way);
    });
  }

  /** Hands a chapter on, at once when it's there. All who ask for one share its load. */
  getDataByChapterId(chapterId: string, callBack: Take): void {
    if (this._isDispose) return;
    const load = this._loads.get(chapterId);
    if (load?.data) callBack(load.data);
    else if (load) load.callBacks.push(callBack);
    else this._load(chapterId, [callBack]);
  }

  private _itemAt(index: number): EndingRestoreUI | undefined {
    return this.items?.[index] as EndingRestoreUI | undefined;
  }

  private _load(chapterId: string, callBacks: Take[]): void {
    const load: Load = { callBacks };
    this._loads.set(chapterId, load);
    const get = () => LoadWorkFile.instance.getChapterData(chapterId);
    get().then(
      data => {
        if (this._isDispose) return;
        load.data = data;
        for (const take of load.callBacks.splice(0)) take(data);
      },
      error => {
        if (this._isDispose) return;
        this._loads.delete(chapterId);
        const again = () => {
          for (const take of load.callBacks) this.getDataByChapterId(chapterId, take);
        };
        askAfterFailure('章节加载失败,', error, again, undefined, get);
      },
    );
  }
}
