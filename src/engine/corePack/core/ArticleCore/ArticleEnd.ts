import { ScriptCode } from '../../../../../codec/ScriptCode';
import { LEventListener } from '../../../root/LEventListener';
import { BaseDataStore, type StoreForm } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import { copyOf } from '../../data/storyValues';
import type { SwitchChapter } from '../cmdEvent/SwitchChapter';
import type { SwitchChapterList } from '../cmdEvent/SwitchChapterList';
import type { HeldJump } from '../rebuild/readerPath';
import type { ArticleCore } from './ArticleCore';

export type Jump = SwitchChapter | SwitchChapterList;

/** A jump, and the story as it was at its place. */
interface Held {
  jump: Jump;
  values: StoreForm;
}

/**
 * The jumps of an article. They wait until the reader leaves it; then they're tried one after another, each with the
 * values of its place on the page, until one leads somewhere. When none does, the chapter has ended.
 */
export class ArticleEnd {
  /** The reader has left: from now on jumps are made. */
  isLeaving = false;
  private readonly _held: Held[] = [];
  private _current: Jump | null = null;
  /** The list of which one is to be chosen. */
  private _list: Held | null = null;

  constructor(
    private readonly _core: ArticleCore,
    /** Tells the frames, also when the story has stopped. */
    private readonly _clock: LEventListener,
  ) {}

  get hasJumps(): boolean {
    return this._held.length > 0;
  }

  /** Those that are still to be tried, for saves. */
  get heldJumps(): HeldJump[] {
    let before = '';
    const open = this._list ? [this._list, ...this._held] : this._held;
    return open.map(({ jump: { sid, code }, values }) => {
      const written = JSON.stringify(values);
      const isSame = written === before;
      before = written;
      return isSame ? { sid, code } : { sid, code, values: copyOf(values) };
    });
  }

  hold(jump: Jump, values = DataStore.instance.save()): void {
    this._held.push({ jump, values });
  }

  /** Takes the jumps of a save. */
  restore(saved: readonly HeldJump[]): void {
    let values = DataStore.instance.save();
    for (const { sid, code, values: own } of saved) {
      values = own ?? values;
      const jump = this._core
        .getCmd(sid)
        ?.getAfterCmd()
        ?.find(command => command.code === code);
      if (jump) this.hold(jump as Jump, values);
    }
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
    this._list = null;
    const chosen = last && this._chosenJump(last);
    if (chosen) {
      this._run(chosen);
      return;
    }
    core.buttonDataStore = null;
    const next = this._held.shift();
    if (!next) {
      this._clock.removeEventListener(LEventListener.ENTER_FREAM, this._step, this);
      if (core.isWhole) core.chapterFinish();
      else this._stay();
      return;
    }
    core.buttonDataStore = new BaseDataStore();
    core.buttonDataStore.restore(next.values);
    if (next.jump.code === ScriptCode.SWITCH_CHAPTER_LIST) this._list = next;
    this._run(next.jump);
  }

  /** In a recording there may be more on the page behind a jump that leads nowhere. */
  private _stay(): void {
    this.isLeaving = false;
    this._current = null;
    this._core.passJump();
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
