import type {
  ChildPlot,
  CorePath,
  RoundScreen,
  WayChapter,
  WayChoice,
} from '../../corePack/core/coreServices';
import { copyOf } from '../../corePack/data/storyValues';
import { GloablData } from '../GloablData';

/** Stands in the path for the jump that left a chapter. */
export const JUMP_CHAPTER = 'jumpChapter';

/**
 * A decoder's copy of the reader's path. The last entry is that of the chapter being read; what is chosen in a
 * child chapter goes into the record by which the reader entered it.
 */
export class ReaderWay {
  chapters: CorePath = copyOf(GloablData.instance._wayKey ?? []);

  constructor(private readonly _chapterId: string) {}

  /** Takes a new list of the same entries: what is chosen later is seen by everybody who holds them. */
  take(chapters: CorePath): void {
    this.chapters = [...chapters];
  }

  publish(): void {
    GloablData.instance._wayKey = [...this.chapters];
  }

  /** The entry of the chapter being read; none at the start and right after a jump. */
  get last(): WayChapter | null {
    return this.chapters.at(-1) ?? null;
  }

  /** What the reader has chosen in this chapter, in order. */
  get choices(): WayChoice[] {
    return (this._ownPlot ? this._ownPlot.way : this.last?.value) ?? [];
  }

  /** Another choice at a known node takes back all that followed it. */
  record(sid: string, selectIndex: number | string, diffType?: string): void {
    const choices = this._openChoices();
    const at = choices.findIndex(choice => choice.sid === sid);
    if (choices[at]?.selectIndex === selectIndex) {
      if (diffType) choices[at].diffType = diffType;
      // A loop entered once more is in its first round.
      delete choices[at].round;
      if (sid !== JUMP_CHAPTER) return;
    } else {
      if (at >= 0) choices.length = at;
      choices.push(diffType ? { sid, selectIndex, diffType } : { sid, selectIndex });
    }
    if (sid === JUMP_CHAPTER) {
      this._forgetRounds();
      // The slot of the chapter that the jump leads to.
      this.chapters.push(null);
    }
    this.publish();
  }

  /**
   * Another round of a loop begins. The choices of the last one go, so that an endless loop doesn't lengthen the path;
   * the screen that it has left stays.
   */
  beginRound(loopSid: string, screen: RoundScreen): void {
    const { choices } = this;
    const at = choices.findIndex(choice => choice.sid === loopSid);
    if (at < 0) return;
    choices.length = at + 1;
    choices[at].round = screen;
    this.publish();
  }

  /** The screen with which the present round of a loop began; none in the first one. */
  roundOf(loopSid: string): RoundScreen | undefined {
    return this.choices.find(choice => choice.sid === loopSid)?.round;
  }

  /** The last child chapter is the one that is read. Entered once more, it begins without its earlier choices. */
  enterChild(parentCurSid: string, isIndependent: number | undefined, chapterId: string): void {
    const entry = this._openEntry();
    const others = entry.childPlot?.filter(plot => plot.parentCurSid !== parentCurSid) ?? [];
    entry.childPlot = [...others, { way: null, parentCurSid, isIndependent, chapterId }];
    this.publish();
  }

  /** The record by which the reader came here, when this is a child chapter that was entered from its parent. */
  private get _ownPlot(): ChildPlot | undefined {
    const plot = this.last?.childPlot?.at(-1);
    return String(plot?.chapterId) === String(this._chapterId) ? plot : undefined;
  }

  /** Chapters may be read over and over: the path keeps the screens of the present one alone. */
  private _forgetRounds(): void {
    const { value, childPlot } = this._openEntry();
    const lists = [value, ...(childPlot ?? []).map(plot => plot.way)];
    for (const choice of lists.flat()) delete choice?.round;
  }

  private _openChoices(): WayChoice[] {
    const entry = this._openEntry();
    const plot = this._ownPlot;
    if (plot) {
      plot.way ??= [];
      return plot.way;
    }
    entry.value ??= [];
    return entry.value;
  }

  private _openEntry(): WayChapter {
    if (this.last) return this.last;
    const entry: WayChapter = { chapterId: this._chapterId, value: [] };
    this.chapters = [...this.chapters.filter(chapter => chapter), entry];
    return entry;
  }
}
