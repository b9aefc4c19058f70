/*
 * Builds the record of one overlay slot, in `show` from a talk command and in `setData` from a
 * given record.
 */
import { BaseDataStatus } from './BaseDataStatus';
import { isBlank, type OverlayRecord, type TalkCommand } from './talkRecords';

/** The illustration, or the narration, over the scene. */
export class CgAsideDataStatus extends BaseDataStatus<OverlayRecord> {
  /** Without desktop data the figures are treated as by the text before. */
  show(text?: string | null, sid?: string | null, cgSrc: string | null = '', command?: TalkCommand): void {
    // Only null or undefined flags give way to true, so an explicit false survives. With an empty
    // slot and no desktop data, all four come out undefined.
    const flags = command?.argv?.pc_desktop_data;
    const { isUseBlackDefault, show_black, isChapterAni, show_ani } = flags
      ? {
          ...flags,
          isUseBlackDefault: flags.isUseBlackDefault ?? true,
          isChapterAni: flags.isChapterAni ?? true,
        }
      : (this._record ?? {});
    this._record = {
      hideMsg: isBlank(text),
      isCurrent: true,
      text,
      sid,
      cgSrc,
      isUseBlackDefault,
      show_black,
      isChapterAni,
      show_ani,
    };
  }

  /**
   * Unlike `show`, this fills in all four flags: a record without them is stored with true, false,
   * true, false.
   */
  override setData(record?: OverlayRecord | null): void {
    this._record = record
      ? {
          ...record,
          isUseBlackDefault: record.isUseBlackDefault ?? true,
          show_black: record.show_black ?? false,
          isChapterAni: record.isChapterAni ?? true,
          show_ani: record.show_ani ?? false,
        }
      : null;
  }
}
