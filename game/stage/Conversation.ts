import { Speech } from './Speech';

/** All who tell and ask on the stage: whoever breaks in is seen alone, and the others find theirs as they left it. */
export class Conversation {
  /** The last one is on show. */
  private readonly _speeches = [new Speech()];

  get speech(): Speech {
    return this._speeches[this._speeches.length - 1];
  }

  /** From the story's own to the one on show. */
  get all(): readonly Speech[] {
    return this._speeches;
  }

  /** The story's own, and those of some who have broken in. */
  speechesOf(speakers: readonly object[]): Speech[] {
    return this._speeches.filter(({ speaker }) => !speaker || speakers.includes(speaker));
  }

  /** Somebody who has broken in already goes on with what he has. */
  breakIn(speaker: object): void {
    if (this._speeches.some(speech => speech.speaker === speaker)) return;
    this.speech.setAside();
    this._speeches.push(new Speech(speaker));
  }

  /** Somebody has done, or never broke in. */
  leave(speaker: object): void {
    const at = this._speeches.findIndex(speech => speech.speaker === speaker);
    if (at < 0) return;
    const isOnShow = at === this._speeches.length - 1;
    this._speeches[at].dispose();
    this._speeches.splice(at, 1);
    if (isOnShow) this.speech.comeBack();
  }

  /** Only the story is left, with nothing to say. */
  clear(): void {
    for (const { speaker } of this._speeches.slice(1)) this.leave(speaker!);
    this.speech.clear();
  }

  dispose(): void {
    for (const speech of this._speeches) speech.dispose();
  }
}
