import { rt } from '../runtime/globals';
import { textsOf } from './FrameInfo';

/** Lines that are kept beside the newest. */
const BEFORE = 50;
/** A line, and a message that is sent into a chat. */
const TOLD_AGAIN = [100, 221];

/** The lines that the reader has read, oldest first. */
export class saveReplay {
  replay: string[] = [];
  /** How many of them belong to the line or message that the story is at. */
  ofMessage = 0;

  /** Values in the line stay as they are now. */
  Add(line: string): void {
    if (this.replay.length > BEFORE) this.replay.shift();
    this.replay.push(rt.utils.madeString(line));
  }

  addMessage(...lines: string[]): void {
    for (const line of lines) this.Add(line);
    this.ofMessage = lines.length;
  }

  /** A load tells the newest message again, and its lines with it. */
  saveData(target: Record<string, string | number>): void {
    const event = rt.tv.storyList.currentStory.getCurEvent();
    const isTelling = event !== null && TOLD_AGAIN.includes(event.Code);
    const lines = this.replay.slice(0, this.replay.length - (isTelling ? this.ofMessage : 0));
    Object.assign(target, lines, { length: lines.length });
  }

  loadData(source: Record<string, string | number>): void {
    this.replay = textsOf(source);
  }
}
