import { rt } from '../runtime/globals';
import { textsOf } from './FrameInfo';

/** Lines that are kept beside the newest. */
const BEFORE = 50;
/** A line, and a message that is sent into a chat. */
const TOLD_AGAIN = [100, 221];

/** The lines that the reader has read, oldest first. */
export class saveReplay {
  replay: string[] = [];
  /** How many of them belong to the line or message that the story is at, and how many were said beside it since. */
  private _ofMessage = 0;
  private _since = 0;
  private _isBeside = false;

  /** Somebody begins to say something: the story, or somebody beside it. */
  expectMessage(isBeside: boolean): void {
    this._isBeside = isBeside;
    if (isBeside) return;
    this._ofMessage = 0;
    this._since = 0;
  }

  /** Values in the line stay as they are now. */
  Add(line: string): void {
    if (this.replay.length > BEFORE) this.replay.shift();
    this.replay.push(rt.utils.madeString(line));
  }

  addMessage(...lines: string[]): void {
    for (const line of lines) this.Add(line);
    if (this._isBeside) this._since += lines.length;
    else this._ofMessage = lines.length;
  }

  /** A load tells the newest message again, and its lines with it. */
  saveData(target: Record<string, string | number>): void {
    const event = rt.tv.storyList.currentStory.getCurEvent();
    const isTelling = event !== null && TOLD_AGAIN.includes(event.Code);
    const end = this.replay.length - this._since;
    const start = isTelling ? end - this._ofMessage : end;
    const lines = this.replay.filter((_, at) => at < start || at >= end);
    Object.assign(target, lines, { length: lines.length });
  }

  loadData(source: Record<string, string | number>): void {
    this.replay = textsOf(source);
  }
}
