import { StoryCode } from '../../codec/StoryCode';
import type { DStory, StoryEvent } from '../data/DStory';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { DLogic, type SavedBlocks, textsOf } from '../saves/FrameInfo';
import type { Command } from './Command';
import { IEventList } from './IEventList';
import { BranchInfo, IFInfo, type IndentRecord, LoopInfo, recordOf } from './IndentRecords';
import { heldBy } from './notes';
import { findPlace, isSaved, savedEvent } from './savedPlace';
import { fetchVoices } from './storyVoices';

/** Where the story is going, for whoever loads its pictures ahead. */
interface PreLoadInfo {
  storyID: number;
  pos: number;
  event: Command | null;
  story: readonly StoryEvent[];
}

/** A loop in which nothing waits gives way to the next frame after so many events. */
const EVENTS_A_FRAME = 10_000;

/** Screens behind which the events of a button don't go on. */
const SYSTEM_SCREENS = ['SReplay', 'SSavefile', 'SSystem', 'SCG', 'SBGM'];

/** Runs the events of one story, of a custom screen or of a floating control, one after another. */
export class IMain {
  /** The command that is at work. */
  event: Command | null = null;
  story: readonly StoryEvent[] = [];
  /** Its place in the story; -1 before the first one. */
  pos = -1;
  /** There is nothing left to run, or nothing yet. */
  isEnd = true;
  /** The blocks around the position, the innermost last. */
  indentStack: IndentRecord[] = [];
  /** The story above this one, while the stack is saved or loaded. */
  subStory: IMain | null = null;
  /** It belongs to a custom screen. */
  isCui = false;
  storyName = '';
  storyId = 0;
  /** The story to which others lead it: for saves it's there already. */
  destination: number | null = null;
  /** False while the voices of the story are fetched. */
  isCanRun = true;
  /** Opens after a load, in place of the one that the story calls: it had led there. */
  private _screen: number | null = null;
  /** Tells the newest story asked for from older ones that arrive late. */
  private _asked = 0;

  // Its steps

  /** A step ends early where it's over. */
  update(isOver?: () => boolean): void {
    if (this.isCanRun) this._step(isOver);
  }

  /** The step of a custom screen; the events of a button end where a system screen opens. */
  UpdateSCUI(isButton = false): void {
    this._step(isButton ? () => this.isEnd || SYSTEM_SCREENS.includes(rt.tv.scene.kind) : undefined);
  }

  /** An event that no command can make sense of is told of; the next frame goes on behind it. */
  private _step(isOver?: () => boolean): void {
    try {
      this._run(isOver);
    } catch (error) {
      host.SAL_log(`story ${this.storyId}, event ${this.pos}: ${error}`);
      this.event = null;
    }
  }

  /** Runs what is done at once, up to the first command that waits. */
  private _run(isOver?: () => boolean): void {
    for (let events = 0; events < EVENTS_A_FRAME; events++) {
      if (isOver?.() || (!this.event && this.isEnd)) return;
      if (this.event && !this.event.finish()) {
        // Asked anew: the answer may have ended or replaced the command.
        (this.event as Command | null)?.update?.();
        return;
      }
      if (!this.event && this.isEnd) return;
      if (this.PosAdd()) return;
    }
  }

  isFinish(): boolean {
    return this.isEnd;
  }

  /** Nothing more of it runs. */
  end(): void {
    this.isEnd = true;
    this.event = null;
  }

  /** Begins the next event; true when it ends the step. */
  PosAdd(): boolean {
    this.pos++;
    rt.isCheckClick = true;
    if (this.pos < this.story.length) return this.MakerEvent(this.story[this.pos]);
    this.end();
    return false;
  }

  /** Makes an event's command the present one; events without a command are passed over. */
  MakerEvent(event: StoryEvent | null): boolean {
    const command = IEventList.MakerEvent(event, this);
    // Before it starts: it may lead the story elsewhere at once.
    this.event = command;
    return command?.init() === true;
  }

  // Its story

  /** Goes on with a story from its beginning as soon as it's there; `done` isn't called when the work lacks it. */
  jumpStory(id: number | string, done?: () => void): void {
    if (!rt.tv.data.hasStory(id)) {
      host.SAL_log(`story id : ${id}, not found`);
      return;
    }
    const asked = ++this._asked;
    rt.tv.data.getStory(id, story => {
      if (asked !== this._asked) return;
      this.callJump(story);
      done?.();
    });
  }

  callJump(story: Pick<DStory, 'Name' | 'ID' | 'events'>): void {
    this.storyName = story.Name;
    this.storyId = story.ID;
    this.loadEvent(story.events);
    this.isCanRun = false;
    const asked = this._asked;
    fetchVoices(story, () => {
      if (asked === this._asked) this.isCanRun = true;
    });
  }

  loadEvent(events: readonly StoryEvent[]): void {
    this._asked++;
    this.destination = null;
    this._screen = null;
    this.story = events;
    this.pos = -1;
    this.indentStack = [];
    this.event = null;
    this.isEnd = false;
    this.isCanRun = true;
  }

  // Its position

  /** The event at a place runs next. */
  jumpToIndex(index: number): void {
    this.event = null;
    this.pos = index - 1;
    if (this.pos >= this.story.length) this.isEnd = true;
  }

  /** Goes on in an option of the choice whose head stands at a depth. */
  jumpToBranchIndex(code: number, indent: number, option: number): void {
    let left = option;
    for (let at = this.pos + 1; at < this.story.length; at++) {
      if (!this._isAt(at, code, indent + 1) || left-- !== 0) continue;
      this.jumpToIndex(at + 1);
      return;
    }
  }

  /** Goes on behind the next event of a kind at a depth. */
  jumpToOverCodeIndex(code: number, indent: number): void {
    const place = this.placeAhead(code, indent);
    if (place >= 0) this.jumpToIndex(place + 1);
  }

  /** Where the next event of a kind stands at a depth, before some other place; -1 for none. */
  placeAhead(code: number, indent: number, end = this.story.length): number {
    for (let at = this.pos + 1; at < end; at++) if (this._isAt(at, code, indent)) return at;
    return -1;
  }

  /** Where the last one stands. */
  placeBehind(code: number, indent: number): number {
    for (let at = this.pos - 1; at >= 0; at--) if (this._isAt(at, code, indent)) return at;
    return -1;
  }

  private _isAt(place: number, code: number, indent: number): boolean {
    const { Code, Indent } = this.story[place];
    return Code === code && Indent === indent;
  }

  /** Takes the innermost condition off the stack, and whatever stands open within it. */
  auxFetchIfinfo(): IFInfo | null {
    return this._close(IFInfo);
  }

  auxFetchLoopinfo(): LoopInfo | null {
    return this._close(LoopInfo);
  }

  auxFetchBranchinfo(): BranchInfo | null {
    return this._close(BranchInfo);
  }

  private _close<T extends IndentRecord>(kind: new (...given: never[]) => T): T | null {
    while (this.indentStack.length) {
      const block = this.indentStack.pop();
      if (block instanceof kind) return block;
    }
    return null;
  }

  // Saves

  saveData(logic: DLogic): void {
    logic.Depth = rt.allDepth++;
    logic.StoryId = this.destination ?? this.storyId;
    logic.IsHaveSub = this.subStory ? 1 : 0;
    if (this.subStory) {
      logic.SubStory = new DLogic();
      this.subStory.saveData(logic.SubStory);
    }
    // A story that is still on its way begins when it comes.
    if (this.destination === null) this._savePlace(logic);
    else logic.IndentStack = { length: 0 };
  }

  private _savePlace(logic: DLogic): void {
    const place = this._placeToSave();
    logic.Pos = place;
    logic.Event = savedEvent(this.story, place);
    const screen = this._openScreen();
    if (screen !== null) logic.Screen = screen;
    logic.IndentStack = { length: this.indentStack.length };
    this.indentStack.forEach((block, at) => {
      logic.IndentStack[at] = block.saveText();
    });
  }

  /** The custom screen that the story waits for, or will: it has only just been loaded. */
  private _openScreen(): number | null {
    if (this._screen !== null) return this._screen;
    return this.event && this._isMenuCall(this.pos) ? rt.tv.customScreen : null;
  }

  /** Which screen the present event opens, unless it's the one that it names. */
  takeScreen(): number | null {
    const screen = this._screen;
    this._screen = null;
    return screen;
  }

  private _isMenuCall(place: number): boolean {
    return this._eventAt(place)?.Code === StoryCode.OPEN_SCREEN;
  }

  /** The event that a load runs again; of all screens only the work's own are opened once more. */
  private _placeToSave(): number {
    // A call that a load has brought back isn't over. Else, between two events, the next one is still to come.
    const isCalling = this.subStory && this._eventAt(this.pos)?.Code === StoryCode.CALL_STORY;
    if (!this.event && !this.isEnd && !isCalling) return this.pos + 1;
    const isOver = this._isMenuCall(Math.max(0, this.pos)) && this._openScreen() === null;
    // Behind its last screen a called story leads back, but the main one would be at its end.
    const isMore = this.pos + 1 < this.story.length || this !== rt.tv.inter;
    return isOver && isMore ? this.pos + 1 : this.pos;
  }

  /** The event of a place, also when a note holds it. */
  private _eventAt(place: number): StoryEvent | undefined {
    const event = this.story[place];
    return event && (heldBy(event) ?? event);
  }

  /** The stories of the whole chain are there by now, so it stands when the call returns. */
  loadCloudData(logic: DLogic): void {
    this.storyId = int(logic.StoryId);
    const hasSub = int(logic.IsHaveSub) !== 0;
    // A story that the work has no more is over at once.
    this.loadEvent([]);
    this.jumpStory(this.storyId, () => {
      const place = findPlace(this.story, int(logic.Pos), logic.Event);
      const isSame = isSaved(this.story[place], logic.Event);
      const isCalling = hasSub && isSame && this._eventAt(place)?.Code === StoryCode.CALL_STORY;
      this.jumpToIndex(isCalling ? place + 1 : place);
      if (logic.Screen !== undefined && isSame && this._isMenuCall(place)) this._screen = int(logic.Screen);
      this.indentStack = this.uniquerIndentStack(logic.IndentStack).flatMap(text => recordOf(text) ?? []);
    });
    if (!hasSub || !logic.SubStory) return;
    this.subStory = new IMain();
    this.subStory.loadCloudData(logic.SubStory);
  }

  /** The texts of saved blocks; of equal ones only the last. */
  uniquerIndentStack(blocks: SavedBlocks | undefined): string[] {
    const texts = textsOf(blocks);
    return texts.filter((text, at) => texts.lastIndexOf(text) === at);
  }

  // Questions

  getPreLoadInfo(): PreLoadInfo {
    const { storyId: storyID, pos, event, story } = this.subStory ?? this;
    return { storyID, pos, event, story };
  }

  /** None between two events. */
  getCurEvent(): StoryEvent | null {
    const story = this.subStory ?? this;
    return (story.event && story._eventAt(story.pos)) ?? null;
  }
}
