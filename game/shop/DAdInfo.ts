import type { Command } from '../interpreter/Command';
import type { IMain } from '../interpreter/IMain';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';
import { keepText } from '../runtime/keepText';

/** One record for all works that the device plays. */
const STORED_AS = 'adInfo';
/** What a note asked for, as its parameter begins. */
const OF_A_NOTE = '2';
/** Marks keys whose advert is offered once and never again. */
const ONCE = 'once';
const SECOND = 1000;

const WATCHED = '成功';
const FAILED = '失败';
const NONE = '暂未开启广告功能，敬请期待';

interface StoredRecord {
  /** The second in which the last advert of a key was watched. */
  limit: Record<string, number>;
  /** Keys whose only advert was watched. */
  manual: Record<string, true>;
}

/** The adverts that notes ask for: what is watched for them, and which of them have been watched when. */
export class DAdInfo {
  /** "2,place to return to,key" of the present request; the key may be missing. */
  param = '';
  toast = '';
  curMain: IMain | null = null;
  /** The note that waits for the advert; none when it has been answered, or isn't there any more. */
  private _note: Command | null = null;
  private _watchedAt = new Map<string, number>();
  private _watchedOnce = new Set<string>();

  // Requests

  /** Asks the reader first. */
  showADConfirm(content: string, parameter: string, toast: string, storyMark: string, main: IMain): void {
    this._take(parameter, toast, main);
    rt.tv.canvas.adConfirm.show(content, storyMark);
  }

  openAD(parameter: string, toast: string, storyMark: string, main: IMain): void {
    this._take(parameter, toast, main);
    this.playAD(storyMark);
  }

  private _take(parameter: string, toast: string, main: IMain): void {
    this.param = parameter;
    this.toast = toast;
    this.curMain = main;
    this._note = main.event;
  }

  /** Has the host play an advert for the present request. Its answer may come when the reader is long elsewhere. */
  playAD(storyMark: string): void {
    const note = this._note;
    const inTime = (answer: () => void) => () => {
      if (note && note === this._note && rt.tv?.adInfo === this) answer();
    };
    const success = inTime(() => this.adSuccessCallback());
    const failure = inTime(() => this.adFailCallback());
    host.SAL_showADVideo(success, failure, storyMark);
  }

  /** The note goes on to its reward. */
  adSuccessCallback(): void {
    const { toast } = this;
    const [kind, , key] = this.param.split(',');
    const main = this._settle();
    if (kind === OF_A_NOTE && main) {
      main.event?.skip?.();
      if (key?.includes(ONCE)) this.setManualAuthority(key);
      else if (key !== undefined) this.setTimeLimit(key);
    }
    if (toast) rt.hintMessage.setHint(toast + WATCHED);
  }

  /** No advert, one that was broken off, or none wanted. */
  adFailCallback(): void {
    const { toast } = this;
    const [kind, place] = this.param.split(',');
    const main = this._settle();
    if (kind === OF_A_NOTE && main) this.leaveNote(main, int(place));
    rt.hintMessage.setHint(toast ? toast + FAILED : NONE);
  }

  /** Closes the dialog; answers whose note it was, if that still waits. */
  private _settle(): IMain | null {
    rt.tv.canvas.adConfirm.hide();
    const main = this._note && this.curMain?.event === this._note ? this.curMain : null;
    this._note = null;
    return main;
  }

  /** Leaves a note whose advert didn't come: back to the choice, or on without its reward. */
  leaveNote(main: IMain, position: number): void {
    if (position >= 0) main.jumpToIndex(position);
    else if (rt.tv.storyList.storyList.includes(main)) main.event?.skip?.();
    // The rest of what a tap has begun may be the reward.
    else main.end();
  }

  /** Whoever asked is gone: the screen was closed, or the story begins elsewhere. */
  dropRequest(): void {
    this._note = null;
    rt.tv.canvas.adConfirm.hide();
    this.hideCountDown();
  }

  // What has been watched

  checkManualAuthority(key: string): boolean {
    return this._watchedOnce.has(key);
  }

  /** Seconds since the last advert of a key; -1 without one. */
  getCountDownTime(key: string): number {
    const watchedAt = this._watchedAt.get(key);
    return watchedAt ? now() - watchedAt : -1;
  }

  setManualAuthority(key: string): void {
    this._watchedOnce.add(key);
    this.saveADInfo();
  }

  setTimeLimit(key: string): void {
    this._watchedAt.set(key, now());
    this.saveADInfo();
  }

  saveADInfo(): void {
    const manual = Object.fromEntries([...this._watchedOnce].map(key => [key, true] as const));
    const record: StoredRecord = { limit: Object.fromEntries(this._watchedAt), manual };
    keepText(STORED_AS, JSON.stringify(record));
  }

  /** A record that can't be read counts as none. */
  loadADInfo(text: string): void {
    try {
      const { limit, manual }: StoredRecord = JSON.parse(text);
      const watchedAt = new Map(Object.entries(limit));
      this._watchedOnce = new Set(Object.keys(manual));
      this._watchedAt = watchedAt;
    } catch {
      host.SAL_log(`can't read ${STORED_AS}: ${text}`);
    }
  }

  // The time until a key's next advert

  showCountDown(seconds: number, y: number): void {
    rt.tv.canvas.adCD.show(seconds, y);
  }

  hideCountDown(): void {
    rt.tv.canvas.adCD.hide();
  }

  isCDShowing(): boolean {
    return rt.tv.canvas.adCD.visible;
  }
}

function now(): number {
  return Math.floor(host.SAL_wallTime() / SECOND);
}
