import { VoicedEvent } from './VoicedEvent';

/** A bubble in the middle of a chat. */
export class ShowTextMiddle extends VoicedEvent {
  /** It's an earlier message, pulled in from above. */
  isHistory = false;

  get bgImgId(): string | undefined {
    return this.argv.bgImgId;
  }

  /** Auto-play gives all bubbles the same time. */
  override get autoSpeedTextLength(): number {
    return 0;
  }

  protected override _ended(): void {
    this.noticeAutoSave();
  }
}
