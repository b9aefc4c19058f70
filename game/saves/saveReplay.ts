import { StoryCode } from '../../codec/StoryCode';
import { rt } from '../runtime/globals';
import { textsOf } from './FrameInfo';

/** Lines that are kept beside the newest. */
const BEFORE = 50;
/** A line, and a message that is sent into a chat. */
const TOLD_AGAIN: readonly number[] = [StoryCode.LINE, StoryCode.CHAT_MESSAGE];

/** The lines that the reader has read, oldest first. */
export class saveReplay {
  replay: string[] = [];
  /** How many of them belong to the line or message that the story is at, and how many were said beside it since. */
  private _ofMessage = 0;
  private _since = 0;
  private _isBeside = false;
  /** The line that comes next may be the last one here. */
  private _hasNext = false;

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

  /** A line: its speaker, its text, and a gap. What nobody says is never there twice. */
  addLine(name: string, text: string): void {
    const isNameAgain = !name || (this._hasNext && this.replay.at(-3) === name);
    const isAgain = isNameAgain && this.replay.at(-2) === text;
    this._hasNext = false;
    if (!isAgain) this.addMessage(...(name ? [name] : []), ...(text ? [text, ' '] : []));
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

  /** Saves of other players have the line that the load begins again. */
  loadData(source: Record<string, string | number>, isOfOthers = false): void {
    this.replay = textsOf(source);
    this._hasNext = isOfOthers;
  }
}
