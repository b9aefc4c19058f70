import { CoreType } from '../../../config/CoreType';
import { readCode, tokensOf } from '../../../root/textMarkup';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { CommandRecord } from '../../createScript/chapterScript';
import { UploadInterval } from '../../data/UploadInterval';
import type { BaseCore } from '../BaseCore';
import type { TalkLine } from '../HalfCoreView/talkRecords';
import { VoicedEvent } from './VoicedEvent';

/** Moods that share a head background; all others have the usual one, 0. */
const MOOD_GROUPS: Record<number, number | undefined> = { 1: 1, 4: 1, 2: 2, 3: 3, 6: 3, 10: 3 };

/** The most characters that auto-play waits for, by mode. */
const LONGEST_TEXTS: Record<number, number | undefined> = {
  [CoreType.HALFCORE]: 80,
  [CoreType.BUSTCORE]: 68,
};

/** Where a speaker stands. */
const CENTRE = 1;
const MAIN_CHARACTER = 3;

/** The mood in a role picture's address; a picture published at several resolutions has its width behind it. */
const MOOD = /_[^_]*_[^_]*()$/;
const MOOD_BEFORE_WIDTH = /_[^_]*_[^_]*(_[^_]*)$/;

/** A line of dialogue. */
export class ShowText extends VoicedEvent implements TalkLine {
  /** The line is empty and only carries the side commands of its node. */
  readonly isNullShow: boolean;
  /** It's an earlier message, pulled in from above a chat. */
  isHistory = false;
  /** Half-body and phone: 0 left, 1 centre, 2 right, 3 the main character's box. */
  status = 0;
  /** The role's picture and its address. */
  imageId?: string | null;
  rolePic?: string | null = '';
  /** A mood picture that a chat sends with the line. */
  expressPic?: string | null = '';
  /** The speaker's name. */
  roleImageName = '';
  /** The emotion bubble, and how it comes in. */
  bubbleSrc = '';
  emoijAnimType = 0;
  private readonly _coreType?: number;

  /** A line made outside a core is told its mode. */
  constructor(record: CommandRecord, core?: BaseCore | null, coreType?: number) {
    super(record, core);
    this._coreType = core?.coreType ?? coreType;
    this.isNullShow = record.cmd_type_ver === 'addtionEvent' || isEmpty(this.argv);
    if (this.isNullShow) this.text = '';
    else this._readSpeaker();
  }

  /** The address of a role's picture without its mood; the same address when it shows none. */
  static getDefaultHeadUrl(src: string): string {
    return src.replace(/_(?:1080|720|540)/.test(src) ? MOOD_BEFORE_WIDTH : MOOD, '_0_0$1');
  }

  get roleId(): string | undefined {
    return this.argv.role_id;
  }

  /** The height of the speech box: 0 its usual one, 1 near the top, 2 beside the menu button. */
  get text_pos(): number {
    return this.argv.talk_pos ?? 0;
  }

  /** The speaker is drawn as a silhouette. */
  get isBlack(): number | boolean {
    return this.argv.pc_desktop_data?.use_sketch ?? 0;
  }

  get pic_express_id(): string | undefined {
    return this.argv.pic_express_id;
  }

  get hasEmoij(): boolean {
    return this.bubbleSrc !== '';
  }

  get bubbleExpIndex(): number {
    return this.argv.bubble_exp_index ?? 0;
  }

  /** The group of the speaker's mood. */
  get moodId(): number {
    return MOOD_GROUPS[this._moodId] ?? 0;
  }

  /** Falls back on the picture without a mood, for one that can't be loaded. */
  get defaultHeadSrc(): string | null | undefined {
    this.rolePic = this._pictureOf(this.imageId);
    return this.rolePic;
  }

  /** Whether the main character speaks, wherever the line would stand. */
  checkIsMain(): boolean {
    return this._coreType === CoreType.PHONE_CORE && this.status === 0;
  }

  /** A phone shows nobody but the main character. */
  override getSrc(resId: string, moodId?: number | string): string | null | undefined {
    const isHidden = this._coreType === CoreType.PHONE_CORE && this._scriptedStatus !== 0;
    return isHidden ? null : upper.fileMap?.getSrc(resId, moodId, this._size());
  }

  override resetEvent(): void {
    this.clearAssets();
    if (this.isNullShow) return;
    this._findPictures();
    this.pushAssets(this.bubbleSrc);
    this._pushPictures();
  }

  protected override _ended(): void {
    UploadInterval.instance.refreshHourGlass();
    super._ended();
  }

  protected override _isHurried(): boolean {
    return NqCommon.isQuickSkip && !this.core?.isRestoring;
  }

  protected override _longestText(): number {
    return (this.core && LONGEST_TEXTS[this.core.coreType]) ?? super._longestText();
  }

  private get _moodId(): number {
    return Number(this.argv.mood_id ?? 0);
  }

  private get _scriptedStatus(): number {
    return this.argv.status ?? 0;
  }

  private _readSpeaker(): void {
    const { role_id, image_id, image_bean_id } = this.argv;
    this.status = this._scriptedStatus;
    if (this._coreType === CoreType.PHONE_CORE) this.status = this.status === 0 ? MAIN_CHARACTER : CENTRE;
    this.imageId = image_bean_id ? upper.roleList?.getImageIdByImageBeanId(role_id, image_bean_id) : image_id;
    if (role_id)
      this.roleImageName = plainText(upper.roleList?.getImageNameByImageBeanId(role_id, image_bean_id));
    this._findPictures();
    this._pushPictures();
  }

  private _findPictures(): void {
    this.rolePic = this._pictureOf(this.imageId, this._moodId);
    this.expressPic = this._pictureOf(this.pic_express_id);
    const bubble = this.argv.bubble_exp_res_id;
    if (!bubble) return;
    this.bubbleSrc = this.getSrc(bubble) ?? '';
    this.emoijAnimType = Number(upper.fileMap?.getV3Item(bubble)?.configJson?.emotionAnimationType ?? 0);
  }

  private _pushPictures(): void {
    this.pushAssets(this.rolePic);
    this.pushAssets(this.expressPic);
  }

  private _pictureOf(resId?: string | null, moodId = 0): string | null | undefined {
    return resId ? this.getSrc(resId, moodId) : null;
  }

  private _size(): string | undefined {
    switch (this._coreType) {
      case CoreType.CHATCORE:
      case CoreType.BOOKCORE:
        return 'f';
      case CoreType.HALFCORE:
        return this.status === MAIN_CHARACTER ? 'm' : 'l';
      case CoreType.BUSTCORE:
      case CoreType.PHONE_CORE:
        return 'm';
    }
  }
}

/** A name without the codes that tell how to show it; those of values stay, for they're filled in later. */
function plainText(name = ''): string {
  if (!name.includes('#')) return name;
  return tokensOf(name)
    .filter(token => !readCode(token))
    .join('');
}

function isEmpty(record: object): boolean {
  for (const _ in record) return false;
  return true;
}
