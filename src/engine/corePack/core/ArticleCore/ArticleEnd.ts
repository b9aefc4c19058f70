import { LEventListener } from '../../../root/LEventListener';
import { ScriptCode } from '../../createScript/ScriptCode';
import { BaseDataStore, type StoreForm } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import type { BaseCore } from '../BaseCore';
import type { SwitchChapter } from '../cmdEvent/SwitchChapter';
import type { SwitchChapterList } from '../cmdEvent/SwitchChapterList';

export type Jump = SwitchChapter | SwitchChapterList;

/**
 * The jumps of an article. They wait until the reader leaves it; then they're tried one after another, each with the
 * values of its place on the page, until one leads somewhere. When none does, the chapter has ended.
 */
export class ArticleEnd {
  /** The reader has left: from now on jumps are made. */
  isLeaving = false;
  private readonly _held: { jump: Jump; values: StoreForm }[] = [];
  private _current: Jump | null = null;

  constructor(
    private readonly _core: BaseCore,
    /** Tells the frames, also when the story has stopped. */
    private readonly _clock: LEventListener,
  ) {}

  get hasJumps(): boolean {
    return this._held.length > 0;
  }

  hold(jump: Jump): void {
    this._held.push({ jump, values: DataStore.instance.save() });
  }

  start(): void {
    if (this.isLeaving) return;
    this.isLeaving = true;
    this._clock.addEventListener(LEventListener.ENTER_FREAM, this._step, this);
  }

  private _step(): void {
    const { _core: core, _current: last } = this;
    // The reader or the conditions choose, or the next chapter is on its way.
    if (last && !last.finish) return;
    const chosen = last && this._chosenJump(last);
    if (chosen) {
      this._run(chosen);
      return;
    }
    core.buttonDataStore = null;
    const next = this._held.shift();
    if (!next) {
      this._clock.removeEventListener(LEventListener.ENTER_FREAM, this._step, this);
      core.chapterFinish();
      return;
    }
    core.buttonDataStore = new BaseDataStore();
    core.buttonDataStore.restore(next.values);
    this._run(next.jump);
  }

  private _run(jump: Jump): void {
    this._current = jump;
    // In a loop the same one may stand on the page several times.
    jump.restoreFinish = false;
    this._core.runEvent(jump);
  }

  private _chosenJump(jump: Jump): SwitchChapter | undefined {
    if (jump.code !== ScriptCode.SWITCH_CHAPTER_LIST) return undefined;
    return this._core.getCmd(jump.sid)?.childSq?.[(jump as SwitchChapterList).selectIndex];
  }
}
