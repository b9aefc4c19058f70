import type {
  ChildPlot,
  CorePath,
  Drawing,
  RoundScreen,
  Telling,
  WayChapter,
  WayChoice,
} from '../../corePack/core/rebuild/readerPath';
import { stillShown } from '../../corePack/core/rebuild/toldValues';
import type { StoreForm } from '../../corePack/data/BaseDataStore';
import { copyOf } from '../../corePack/data/storyValues';
import { GloablData } from '../GloablData';
import { JUMP_CHAPTER, PathPlace } from '../PathPlace';

/** A decoder's copy of the reader's path, and the place of its chapter there. */
export class ReaderWay {
  chapters = wayOn();
  /** The jumps that led here from the chapter of the last entry; none in that chapter itself. */
  private _jumps: string[] = [];
  /** The chapter has been left by a jump. */
  private _isLeft = false;

  constructor(
    private readonly _chapterId: string,
    private readonly _hasNode: (sid: string) => boolean,
  ) {}

  /** Takes a new list of the same entries: what is chosen later is seen by everybody who holds them. */
  take(chapters: CorePath): void {
    this.chapters = [...chapters];
    this._isLeft = false;
  }

  /** This is the way through a child chapter that was entered at a node of its parent. */
  startFrom(parent: ReaderWay, jumpSid: string): void {
    this.take(parent.chapters);
    this._jumps = [...parent._jumps, jumpSid];
  }

  publish(): void {
    GloablData.instance._wayKey = [...this.chapters];
  }

  /** None before anything is recorded in the chapter. */
  get place(): PathPlace | null {
    return this._placeIn(this.chapters);
  }

  /**
   * The path as it led to a node of this chapter, as JSON text. What has just been chosen there, and the jump that is under
   * way, aren't part of it: after a load they come again. Nor is what belongs to the nodes that were read since.
   */
  textTo(sid: string, since?: ReadonlySet<string>): string {
    const chapters = this.chapters.map(chapter => chapter && copyRecord(chapter));
    if (this._isLeft) chapters.pop();
    const place = this._placeIn(chapters);
    if (since) place?.goBackBefore(since);
    place?.forgetNode(sid);
    if (place?.isEmpty) chapters.splice(-1, 1, ...(chapters.length > 1 ? [null] : []));
    return JSON.stringify(chapters);
  }

  /** The node at which the reader left the parent chapter. */
  get enteredAt(): string | undefined {
    return this._jumps.at(-1);
  }

  /**
   * What the reader has chosen in this chapter, in order. In older saves the choices of a chapter that was entered without
   * a jump stand among those of the one before.
   */
  get choices(): WayChoice[] {
    return (this.place ?? PathPlace.top(this.chapters))?.choices ?? [];
  }

  /** Another choice at a known node takes back all that followed it. */
  record(sid: string, selectIndex: number | string, diffType?: string): void {
    const place = this._openPlace();
    const at = place.choices.findIndex(choice => choice.sid === sid);
    const known = place.choices[at];
    if (known?.selectIndex === selectIndex) {
      if (diffType) known.diffType = diffType;
      // A loop entered once more is in its first round.
      delete known.round;
      if (sid !== JUMP_CHAPTER) return;
    } else {
      if (known) place.goBackTo(at);
      place.choices = [...place.choices, diffType ? { sid, selectIndex, diffType } : { sid, selectIndex }];
    }
    if (sid === JUMP_CHAPTER) {
      // The slot of the chapter that the jump leads to.
      this.chapters.push(null);
      this._isLeft = true;
    }
    this.publish();
  }

  /** The tellings on the screen of the chapter. */
  get told(): Telling[] {
    return (this.place ?? PathPlace.top(this.chapters))?.screenOwner.told ?? [];
  }

  /** Notes the values that the texts of a node show. */
  tell(sid: string, values: Telling['values']): void {
    this._openPlace().tell(sid, values);
    this.publish();
  }

  /** Notes what the story knows as the chapter begins. */
  begin(values: StoreForm): void {
    this._openPlace().knownBefore = values;
    this.publish();
  }

  /** Notes how a picture was changed. */
  draw(drawing: Omit<Drawing, 'choicesBefore'>): void {
    this._openPlace().draw(drawing);
    this.publish();
  }

  /**
   * Another round of a loop begins. What was chosen and entered in the last one goes, so that an endless loop doesn't
   * lengthen the path; the screen that it has left stays.
   */
  beginRound(loopSid: string, screen: RoundScreen): void {
    const { place } = this;
    const at = place?.choices.findIndex(choice => choice.sid === loopSid) ?? -1;
    if (!place || at < 0) return;
    const loop = place.choices[at];
    const { linked, told } = place;
    place.goBackTo(at);
    const before = new Set(place.told);
    const inLoop = told.filter(telling => !before.has(telling));
    const round: RoundScreen = { ...screen, linked };
    if (inLoop.length > 0) round.told = stillShown(inLoop, screen.renderData);
    place.choices = [...place.choices, { ...loop, round }];
    this.publish();
  }

  /** The screen with which the present round of a loop began; none in the first one. */
  roundOf(loopSid: string): RoundScreen | undefined {
    return this.choices.find(choice => choice.sid === loopSid)?.round;
  }

  enterChild(plot: Pick<ChildPlot, 'parentCurSid' | 'isIndependent' | 'chapterId'>): void {
    this._openPlace().enter(plot);
    this.publish();
  }

  private _placeIn(chapters: CorePath): PathPlace | null {
    if (this._jumps.length === 0) return PathPlace.of(chapters, this._chapterId);
    let place = PathPlace.top(chapters);
    for (const jumpSid of this._jumps) place = place?.childAt(jumpSid) ?? null;
    return place;
  }

  private _openPlace(): PathPlace {
    const { place } = this;
    if (place) return place;
    const value = this.choices.filter(({ sid }) => this._hasNode(sid));
    this._jumps = [];
    this.chapters = [...this.chapters.filter(chapter => chapter), { chapterId: this._chapterId, value }];
    return PathPlace.top(this.chapters)!;
  }
}

/**
 * A copy of the path. Chapters may be read over and over: of those that were left before the last one, only the one to
 * whose choice the reader may go back keeps its screens.
 */
function wayOn(): CorePath {
  const { instance } = GloablData;
  const chapters = copyOf(instance._wayKey ?? []);
  for (const [at, left] of chapters.slice(0, -2).entries()) {
    if (!instance.hasChoiceAt(at - chapters.length)) PathPlace.top([left])?.forgetScreen();
  }
  return chapters;
}

/** A copy that can go back. It shares the lists, which may be long: whoever goes back replaces them. */
function copyRecord<T extends WayChapter | ChildPlot>(record: T): T {
  return { ...record, childPlot: record.childPlot?.map(copyRecord) };
}
