import { BaseDataStatus } from './BaseDataStatus';
import { type SpeakerRecord, speakerOf, type TalkLine } from './talkRecords';

/** A place where a figure stands, or the main character's box. */
export class TalkDataStatus extends BaseDataStatus<SpeakerRecord> {
  get roleId(): string | null | undefined {
    return this._record?.roleId;
  }

  setTalkData(line: TalkLine): void {
    this._record = speakerOf(line);
  }

  /** Takes over a figure as a listener. The emotion bubble that hung here last stays with the place. */
  setListenData(speaker: SpeakerRecord): void {
    const { bubbleSrc = null, bubbleExpIndex = null, emoijAnimType = null } = this._record ?? {};
    this._record = {
      ...speaker,
      isCurrent: false,
      talkStatus: 'listen',
      hideMsg: false,
      bubbleSrc,
      bubbleExpIndex,
      emoijAnimType,
    };
  }

  goToStatus(posStatus: number, talkStatus: SpeakerRecord['talkStatus']): void {
    if (this._record) Object.assign(this._record, { posStatus, talkStatus });
  }

  /** The figure stays, its text doesn't. */
  clearMsg(): void {
    if (this._record) Object.assign(this._record, { hideMsg: true, isCurrent: false });
  }

  /** A record without this figure leaves the place as it is. */
  restore(record?: SpeakerRecord | null): void {
    if (record) this.setData(record);
  }
}
