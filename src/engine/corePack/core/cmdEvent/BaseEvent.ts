import { CoreType } from '../../../config/CoreType';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import type { TextValues } from '../../../utils/textCodes';
import type { CommandArguments, CommandRecord } from '../../createScript/chapterScript';
import { copyOf } from '../../data/storyValues';
import type { BaseCore } from '../BaseCore';
import type { BaseEventConfig } from './chatEntrance';

type Callback = () => void;

/** What a scene call needs before it can open: the scene and the pictures that its inputs name. */
export interface SceneAsset {
  id: string;
  paramsInRes: unknown[];
}

export interface Asset {
  /** "img", "sound" or "scene". */
  type: string;
  value: string | SceneAsset;
}

/** Frames that auto-play gives a line: so many for each character, and some more for the line itself. */
const FRAMES_PER_CHARACTER = 9;
const FRAMES_PER_LINE = 60;
const FRAMES_WITHOUT_TEXT = 80;

/** Which size of a picture a mode shows. */
const SIZE_LETTERS: Record<number, string | undefined> = {
  [CoreType.CHATCORE]: 'f',
  [CoreType.BOOKCORE]: 'f',
  [CoreType.HALFCORE]: 'l',
  [CoreType.BUSTCORE]: 'm',
};

/**
 * A command of a chapter while it is played. Its node starts it, steps it once per frame and moves on once its
 * `finish` flag is set; views set `showComplete` when everything of it is on show. Its parameters are public under the
 * names that apps know, also those that no view reads.
 */
export class BaseEvent {
  code: number;
  /** The record's own arguments, not a copy. */
  argv: CommandArguments;
  core: BaseCore;
  protected _sid!: string;
  protected _showComplete = false;
  protected _finish = false;
  /** Frames counted by auto-play and fast-forward since the command began. */
  skipTime = 0;
  /** Run again while a saved place is put back: finishing it saves nothing. */
  isRead = false;
  /** What a tap on the scene does. Whoever shows the command says so as soon as it's on show; see `tapScene`. */
  onTap?: Callback | null;
  completeCallBack?: Callback;
  completeCallBacks?: Callback[];
  callBackArr?: Callback[];
  /** What its text shows; without any, the values of the story now. */
  values?: TextValues | null;
  /** Files to fetch before the node runs. */
  assets?: Asset[];
  config?: BaseEventConfig;

  /** Commands made only to evaluate something have no core. */
  constructor(record: CommandRecord, core?: BaseCore | null) {
    this.code = record.code;
    this.argv = record.argv;
    this.core = core as BaseCore;
  }

  /** Stores the finish flag and does nothing else. */
  set restoreFinish(finished: boolean) {
    this._finish = finished;
  }

  addCompleteCallBack(callback: Callback): void {
    this.completeCallBacks ??= [];
    this.completeCallBacks.push(callback);
  }

  /** Removes this callback, or the one added last when it isn't in the list or none is named. */
  removeCompleteCallBack(callback?: Callback): void {
    const list = this.completeCallBacks;
    if (!list) return;
    const at = callback ? list.indexOf(callback) : -1;
    list.splice(at < 0 ? list.length - 1 : at, 1);
    if (list.length === 0) this.completeCallBacks = undefined;
  }

  removeAllCompleteCallBack(): void {
    this.completeCallBacks = undefined;
  }

  setCompleteCallBack(callback?: Callback): void {
    this.completeCallBack = callback;
  }

  /** Each assignment of true runs the completion callbacks, also when it was true before. */
  setShowComplete(complete: boolean): void {
    this._showComplete = complete;
    if (!complete) return;
    this.completeCallBack?.();
    // By position in the live list: a callback that removes itself moves the next one into its place.
    const list = this.completeCallBacks;
    for (let at = 0; list && at < list.length; at++) list[at]();
  }

  getShowComplete(): boolean {
    return this._showComplete;
  }

  /** Whether the reader has all of it before him. */
  get showComplete(): boolean {
    return this.getShowComplete() && !this.core?.isHidden;
  }

  set showComplete(complete: boolean) {
    this.setShowComplete(complete);
  }

  pushAssets(src: string | SceneAsset | null | undefined, type = 'img'): void {
    if (!src) return;
    this.assets ??= [];
    this.assets.push({ type, value: src });
  }

  clearAssets(): void {
    this.assets = [];
  }

  /** The address of a role's or other picture in the size of the mode; none for an empty id. */
  getSrc(resId: string, moodId?: number | string): string | null | undefined {
    return upper.fileMap?.getSrc(resId, moodId, this.core ? SIZE_LETTERS[this.core.coreType] : undefined);
  }

  setFinish(finished = true): void {
    this._storeFinish(finished);
  }

  getFinish(): boolean {
    return this._finish;
  }

  get finish(): boolean {
    return this._finish;
  }

  set finish(finished: boolean) {
    this._storeFinish(finished);
  }

  get sid(): string {
    return this._sid;
  }

  set sid(sid: string) {
    this._sid = sid;
  }

  initData(): void {}

  setIsRead(isRead: boolean): void {
    this.isRead = isRead;
  }

  noticeAutoSave(): void {
    if (!this.isRead) this.core?.noticeAutoSave();
  }

  /**
   * Called once per frame: finishes the command when auto-play has shown it long enough. With a text the count
   * runs from its first frame on, without one from the moment when everything is on show.
   */
  autoSkip(_isVoiceEvent = false, textNum?: number): void {
    if (!NqCommon.bAutoPlayStory) return;
    if (!textNum && !this.showComplete) return;
    this.skipTime++;
    const limit = textNum ? FRAMES_PER_CHARACTER * textNum + FRAMES_PER_LINE : FRAMES_WITHOUT_TEXT;
    if (this.skipTime > limit) this.finish = true;
  }

  addFinishCallBack(callback: Callback): void {
    this.callBackArr ??= [];
    this.callBackArr.push(callback);
  }

  /** Runs the finish callbacks that stand there now, then drops the list. */
  exeFinishCallBack(): void {
    const list = this.callBackArr;
    if (!list) return;
    const count = list.length;
    for (let at = 0; at < count; at++) list[at]();
    this.callBackArr = undefined;
  }

  /** A record from which an equal command can be made. */
  save(): CommandRecord {
    return { code: this.code, argv: copyOf(this.argv) };
  }

  /** Computes addresses again after a change of picture size. */
  resetEvent(): void {}

  dispose(): void {}

  /** Called once per frame while the command is the current one of its node. */
  update(): void {}

  /**
   * Marks the command shown, calls the finish callbacks when it's finished, then stores the flag. Both ways to set
   * the flag lead here and not to each other, for commands override one of them alone.
   */
  private _storeFinish(finished: boolean): void {
    if (!this.getShowComplete()) this.showComplete = true;
    if (finished) this.exeFinishCallBack();
    this.skipTime = 0;
    this._finish = finished;
  }
}
