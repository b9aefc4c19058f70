import { NqCommon } from '../sal/NqCommon';
import { upper } from '../upper';
import { DataObserver } from './data/DataObserver';

/** A short message. Centred ones are shown one after another, the others at once. */
export interface Toast {
  msg: string;
  /** Milliseconds. */
  time: number;
  /** "center", or empty for the view's own place. */
  pos: string;
}

/** A question with two buttons. Its sender closes it early by setting `show` to false. */
export interface Confirm {
  title: string;
  msg: string;
  leftBtnTitle: string;
  rightBtnTitle: string;
  leftCallBack?: () => void;
  rightCallBack?: () => void;
  /** True while the question is on the screen. */
  show?: boolean;
}

/** How long the curtain takes at a chapter change, in milliseconds. */
export interface ChapterFade {
  fadeInTime: number;
  fadeOutTime: number;
}

type ToastWatcher = (msg: string, time: number, pos: string) => void;
type ConfirmWatcher = (confirm: Confirm) => void;
type ChapterChangeWatcher = (
  chapterId: string | undefined,
  sid: string | undefined,
  isEnd: boolean | undefined,
  fadeObj: ChapterFade,
) => void;

const TOAST = 'toast';
const CONFIRM = 'confirm';
// Spelled as its watchers know it.
const CHAPTER_CHANGE = 'changeChapger';
const DEBUG_TOUCH = 'debugTouch';

/** Carries what the story has to say to the page around it: toasts, confirms and chapter changes. */
export class CoreObserver {
  private static _instance?: CoreObserver;
  private readonly _observer = new DataObserver();
  /** Centred toasts; the first one is on the screen. */
  private readonly _toasts: Toast[] = [];

  static get instance(): CoreObserver {
    if (!CoreObserver._instance) {
      CoreObserver._instance = new CoreObserver();
      upper.coreObserver = CoreObserver._instance;
    }
    return CoreObserver._instance;
  }

  /** Forgets the shared observer with its watchers and its waiting toasts. */
  dispose(): void {
    if (CoreObserver._instance !== this) return;
    CoreObserver._instance = undefined;
    upper.coreObserver = undefined;
  }

  /** Makes the observer ready for watchers; asking for `instance` already did. */
  init(): void {}

  watchToast(callBack: ToastWatcher): void {
    this._watchAlone(TOAST, callBack);
  }

  watchConfrim(callBack: ConfirmWatcher): void {
    this._watchAlone(CONFIRM, callBack);
  }

  watchChapterChange(callBack: ChapterChangeWatcher): void {
    this._watchAlone(CHAPTER_CHANGE, callBack);
  }

  watchdebugViewTouch(callBack: (state: unknown) => void): void {
    this._observer.watch(DEBUG_TOUCH, callBack);
  }

  noticeDebugViewTouch(state: unknown): void {
    this._observer.notice(DEBUG_TOUCH, state);
  }

  /** Asks for another chapter; without an id the work starts over. */
  dispachChangerChange(
    chapterId?: string,
    sid?: string,
    isEnd?: boolean,
    fadeObj: ChapterFade = { fadeInTime: 800, fadeOutTime: 800 },
  ): void {
    this._observer.notice(CHAPTER_CHANGE, chapterId, sid, isEnd, fadeObj);
  }

  /** Shows a message. A centred one waits for its turn, and is dropped in fast-forward unless forced. */
  toast(msg: string, time: number, pos = '', isForceShow = false): void {
    const toast = { msg, time, pos };
    if (pos !== 'center') {
      this._show(toast);
      return;
    }
    if (NqCommon.isQuickSkip && !isForceShow) return;
    this._toasts.push(toast);
    if (this._toasts.length === 1) this._show(toast);
  }

  /** The centred toast has been shown for its time: the next one follows. */
  clearTop(): void {
    this._toasts.shift();
    if (this._toasts.length > 0) this._show(this._toasts[0]);
  }

  confirm(
    title: string,
    msg: string,
    leftBtnTitle: string,
    rightBtnTitle: string,
    leftCallBack?: () => void,
    rightCallBack?: () => void,
  ): Confirm {
    const confirm: Confirm = { title, msg, leftBtnTitle, rightBtnTitle, leftCallBack, rightCallBack };
    this._observer.notice(CONFIRM, confirm);
    return confirm;
  }

  private _show({ msg, time, pos }: Toast): void {
    this._observer.notice(TOAST, msg, time, pos);
  }

  private _watchAlone(name: string, callBack: (...args: never[]) => void): void {
    this._observer.removeAllWatch(name);
    this._observer.watch(name, callBack);
  }
}
