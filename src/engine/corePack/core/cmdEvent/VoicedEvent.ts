import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { filterVTX } from '../../../utils/textCodes';
import type { CommandRecord } from '../../createScript/chapterScript';
import { DataObserver } from '../../data/DataObserver';
import type { BaseCore } from '../BaseCore';
import { EventCenter } from '../BustCoreView/EventCenter';
import { BaseEvent } from './BaseEvent';
import type { PlayVoiceVl } from './PlayVoiceVl';

/** Shared by all texts without a voice; nobody writes to it. */
const NO_VOICE: PlayVoiceVl['play_finish'] = { finish: true };

/**
 * A text that the reader reads at leisure: a tap ends it, or auto-play, or fast-forward, but never before its voice
 * releases it. Chapters have thousands of them, so what only some need is worked out when it's asked for.
 */
export abstract class VoicedEvent extends BaseEvent {
  /** As the script has it; when the command runs, with the story's values in it. */
  text: string;
  /** The voice of the node, which gives its own record as `voiceEventFinish`. */
  voiceEvent: PlayVoiceVl | null = null;
  voiceEventFinish = NO_VOICE;
  /** Somebody has ended the text while its voice still held it. */
  tempFinsh = false;
  /** Those who watch have been told of fast-forward. */
  isSendQuick = false;
  private _observer?: DataObserver;
  private _autoSpeedTextLength?: number;

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    this.argv ??= {};
    this.text = this.argv.text ?? '';
  }

  /** Notices "eventquick" at the first frame of fast-forward, and "eventfinish" at the end. */
  get observer(): DataObserver {
    this._observer ??= new DataObserver();
    return this._observer;
  }

  /** The text without the codes that tell how to show it. */
  get filterSpecialText(): string {
    return filterVTX(this.text);
  }

  /** What auto-play goes by: the length of the text as written, up to what the mode shows at once. */
  get autoSpeedTextLength(): number {
    this._autoSpeedTextLength ??= Math.min(filterVTX(this.argv.text ?? '').length, this._longestText());
    return this._autoSpeedTextLength;
  }

  /** The other roles are shaded as their chapter says; otherwise `show_black` decides. */
  get isUseBlackDefault(): boolean {
    return this.argv.pc_desktop_data?.isUseBlackDefault ?? true;
  }

  get show_black(): boolean {
    return this.argv.pc_desktop_data?.show_black ?? false;
  }

  /** Roles come and go as their chapter says; otherwise `show_ani` decides whether that is animated. */
  get isChapterAni(): boolean {
    return this.argv.pc_desktop_data?.isChapterAni ?? true;
  }

  get show_ani(): boolean {
    return this.argv.pc_desktop_data?.show_ani ?? false;
  }

  override get finish(): boolean {
    return super.finish;
  }

  override set finish(finished: boolean) {
    this.tempFinsh = finished && !this.voiceEventFinish.finish;
    if (this.tempFinsh) return;
    // The voice of an empty text is meant for what follows.
    if (finished && !super.finish && this.voiceEvent && this.text.trim()) upper.audioMgr.leaveLine();
    super.finish = finished;
    if (finished) this._ended();
  }

  override update(): void {
    if (this.tempFinsh) this.finish = true;
    if (!this.finish) this.isQuick();
    if (!this.finish) this._autoPlay();
  }

  /** The step of fast-forward: a text that is shown whole stays for a few frames more. */
  isQuick(): void {
    if (!this._isHurried()) return;
    if (!this.isSendQuick) {
      this.isSendQuick = true;
      this._observer?.notice('eventquick');
      EventCenter.dispatchEvent('eventquick');
    }
    if (this.showComplete) this.skipTime++;
    if (this.skipTime > NqCommon.quickFrame) this.finish = true;
  }

  /** What follows when the text has ended. */
  protected _ended(): void {
    this.noticeAutoSave();
    this._observer?.notice('eventfinish');
  }

  protected _isHurried(): boolean {
    return NqCommon.isQuickSkip;
  }

  protected _longestText(): number {
    return Number.POSITIVE_INFINITY;
  }

  /** A text with a voice ends with it, whatever its length. */
  private _autoPlay(): void {
    if (!this.voiceEvent) this.autoSkip(false, this.autoSpeedTextLength);
    else if (NqCommon.bAutoPlayStory) this.finish = true;
  }
}
