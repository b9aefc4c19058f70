import { BaseDataStatus } from './BaseDataStatus';
import { isBlank, type SpeakerRecord, type TalkLine } from './talkRecords';

/** A place where a figure stands, or the main character's box. */
export class TalkDataStatus extends BaseDataStatus<SpeakerRecord> {
  get roleId(): string | null | undefined {
    return this._record?.roleId;
  }

  setTalkData(line: TalkLine): void {
    this._record = {
      hideMsg: isBlank(line.text),
      isCurrent: true,
      sid: line.sid,
      roleId: line.roleId,
      talkStatus: 'talk',
      talkBackType: line.argv?.talk_back_index,
      imageBeanId: line.imageId,
      moodId: line.moodId,
      status: line.status,
      text: line.text,
      name: line.roleImageName,
      rolePic: line.rolePic,
      posStatus: line.status,
      bubbleSrc: line.bubbleSrc,
      bubbleExpIndex: line.bubbleExpIndex,
      emoijAnimType: line.emoijAnimType,
      isBlack: line.isBlack,
      isUseBlackDefault: line.isUseBlackDefault,
      show_black: line.show_black,
      show_ani: line.show_ani,
      isChapterAni: line.isChapterAni,
      text_pos: line.text_pos,
    };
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
