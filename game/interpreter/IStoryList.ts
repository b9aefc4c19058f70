import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import type { IMain } from './IMain';

/** Events beside the stories for which they stand still. */
interface Guest {
  events: IMain;
  /** They lead elsewhere: nobody else may come between. */
  isLeading: boolean;
  isOver(): boolean;
}

/**
 * Whose turn it is on the stage: that of the main story or of the last one that was called, unless a control has
 * something to tell or to ask, or leads elsewhere.
 */
export class IStoryList {
  storyList: IMain[] = [];
  private _guest: Guest | null = null;
  /** By controls: such a story breaks in on the others. */
  private readonly _calledBeside = new Set<IMain>();

  get length(): number {
    return this.storyList.length;
  }

  get currentStory(): IMain {
    return this.storyList[this.storyList.length - 1];
  }

  addStory(story: IMain): void {
    this.storyList.push(story);
  }

  /** The story of a level was called by a control: what those below it tell and ask waits for its end. */
  breakIn(level: number): void {
    const story = this.storyList[level];
    if (!story) return;
    this._calledBeside.add(story);
    rt.tv.canvas.conversation.breakIn(story);
  }

  /** One frame. A story that ends gives way to the one that called it at once. */
  update(): void {
    if (!this.isFree()) return;
    if (this.length) this._step();
    // The step may have led back to the title, which has a stack of its own, or out of the player.
    while (rt.tv?.storyList === this) {
      if (this.length && !this.currentStory.isFinish()) return;
      const ended = this.storyList.pop();
      if (!this.length) {
        higher.backToMainMenu();
        return;
      }
      if (ended && this._calledBeside.delete(ended)) rt.tv.canvas.conversation.leave(ended);
      this._step();
    }
  }

  /** A load or a call may put another story in its place. */
  private _step(): void {
    const story = this.currentStory;
    story.update(() => this.currentStory !== story);
  }

  // Who else has the turn

  /** Whether the stories may go on; they have the stage as they left it. */
  isFree(): boolean {
    if (!this._guest) return true;
    if (!this._guest.isOver()) return false;
    this._dismiss();
    return true;
  }

  private _dismiss(): void {
    if (this._guest) rt.tv.canvas.conversation.leave(this._guest.events);
    this._guest = null;
  }

  /** Somebody tells or asks something. Events beside the stories have the turn until they're over. */
  speak(events: IMain): void {
    if (this.storyList.includes(events)) return;
    if (this._guest?.events !== events) this._dismiss();
    rt.tv.canvas.conversation.breakIn(events);
    this._guest = { events, isLeading: false, isOver: () => events.isFinish() };
  }

  /** Somebody leads elsewhere: the stories stand still until that's over. */
  follow(events: IMain, isOver: () => boolean): void {
    if (this.storyList.includes(events)) return;
    this._dismiss();
    this._guest = { events, isLeading: true, isOver };
  }

  /** What goes round and round is no speech: the stories go on beside it. */
  goRound(events: IMain): void {
    if (this._guest?.events === events) this._guest.isOver = () => true;
  }

  hasTurn(events: IMain | null): boolean {
    return this._guest !== null && this._guest.events === events && !this._guest.isOver();
  }

  get isLed(): boolean {
    return this._guest?.isLeading === true && !this._guest.isOver();
  }

  // Saves

  /** Links each story to the one above it, so that the first can save them all. */
  saveData(): void {
    this.storyList.forEach((story, level) => {
      story.subStory = this.storyList[level + 1] ?? null;
    });
  }

  /** Takes the stories that hang on the main one, and ends their links. */
  loadData(): void {
    this.storyList = [];
    for (let story: IMain | null = rt.tv.inter; story; ) {
      const above: IMain | null = story.subStory;
      this.storyList.push(story);
      story.subStory = null;
      story = above;
    }
  }
}
