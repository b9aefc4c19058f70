import { ScriptCode } from '../../../../codec/ScriptCode';
import { CoreType } from '../../config/CoreType';
import type { TalkLine } from '../../corePack/core/HalfCoreView/talkRecords';
import type { CommandArguments, CommandRecord } from '../../corePack/createScript/chapterScript';
import { upper } from '../../upper';

/** The portraits' moods, in groups that share a frame. */
const MOOD_GROUPS = [
  [0, 5, 7, 11],
  [1, 4],
  [2, 8, 9],
  [3, 6, 10],
];

const MAIN_CHARACTER = 3;

/** A line without arguments, or one that only carries side commands, says nothing and moves nobody. */
export function isSilent({ code, argv, cmd_type_ver }: CommandRecord): boolean {
  if (code !== ScriptCode.SHOW_TEXT) return false;
  return cmd_type_ver === 'addtionEvent' || Object.keys(argv ?? {}).length === 0;
}

/** A dialogue line as the walk through a chapter reads it: names and pictures looked up, never to be played. */
export class ShowText implements TalkLine {
  readonly code: number;
  readonly argv: CommandArguments;
  readonly sid?: string;
  readonly isNullShow: boolean;
  roleId?: string | null;
  text = '';
  text_pos = 0;
  status = 0;
  imageId?: string | null;
  roleImageName = '';
  rolePic?: string | null = '';
  bubbleSrc?: string | null = '';
  emoijAnimType = 0;
  isBlack: number | boolean = 0;
  isUseBlackDefault = true;
  isChapterAni = true;
  show_black = false;
  show_ani = false;
  private _moodId = 0;

  constructor(
    record: CommandRecord,
    readonly coreType: number,
  ) {
    this.code = record.code;
    this.argv = record.argv ?? {};
    this.sid = record.sid;
    this.isNullShow = isSilent(record);
    if (this.isNullShow) return;
    this._readSpeaker();
    this._readBubble();
    this._readDesktopData();
  }

  get moodId(): number {
    return Math.max(
      MOOD_GROUPS.findIndex(group => group.includes(this._moodId)),
      0,
    );
  }

  get bubbleExpIndex(): number {
    return this.argv.bubble_exp_index ?? 0;
  }

  private _readSpeaker(): void {
    const { role_id, text, talk_pos, status, image_id, image_bean_id, mood_id } = this.argv;
    this.roleId = role_id;
    this.text = text ?? '';
    this.text_pos = talk_pos ?? 0;
    this.status = status ?? 0;
    this._moodId = Number(mood_id ?? 0);
    this.imageId = image_bean_id ? upper.roleList?.getImageIdByImageBeanId(role_id, image_bean_id) : image_id;
    if (role_id) this.roleImageName = upper.roleList?.getImageNameByImageBeanId(role_id, image_bean_id) ?? '';
    this.rolePic = this.imageId ? this._getSrc(this.imageId, this._moodId) : null;
  }

  private _readBubble(): void {
    const bubble = this.argv.bubble_exp_res_id;
    if (!bubble) return;
    this.bubbleSrc = this._getSrc(bubble);
    this.emoijAnimType = Number(upper.fileMap?.getV3Item(bubble)?.configJson?.emotionAnimationType ?? 0);
  }

  private _readDesktopData(): void {
    const desktop = this.argv.pc_desktop_data;
    if (!desktop) return;
    this.isBlack = desktop.use_sketch ?? 0;
    this.isUseBlackDefault = desktop.isUseBlackDefault ?? true;
    this.isChapterAni = desktop.isChapterAni ?? true;
    this.show_black = desktop.show_black ?? false;
    this.show_ani = desktop.show_ani ?? false;
  }

  private _getSrc(resId: string, moodId?: number): string | null | undefined {
    return upper.fileMap?.getSrc(resId, moodId, this._size());
  }

  private _size(): string {
    if (this.coreType !== CoreType.HALFCORE) return 'f';
    return this.status === MAIN_CHARACTER ? 'm' : 'l';
  }
}
