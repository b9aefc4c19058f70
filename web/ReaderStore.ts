import type { TextStore } from '../host/Machine';
import { PageStore } from '../host/page/PageStore';
import { COMPARE, type Comparison, KEEP, type KeptText } from './keptText';

/** Begins the keys that say when a text was last changed. */
const CHANGED = 'changed:';

/** What players kept before changes were noted. Other pages keep things at the same port, too. */
const WITHOUT_TIME = /^((auto_)?save|S(CG|BGM)Itemsave|(ending_chapter|adInfo|reader|deviceId)$)|_BuyItem$/;
const LONG_AGO = 1;
const NEVER = 0;

/** How long a start waits for the platform's copy, in milliseconds. */
const PATIENCE = 2000;

/** The most bytes that browsers go on sending for a page that is being closed. */
const FOR_CLOSED_PAGE = 60_000;

/**
 * What this browser keeps for its reader. Browsers keep texts by port, readers don't: the platform has a copy that holds
 * for all ports. Where there is no such platform, what the page keeps is all.
 */
export class ReaderStore implements TextStore {
  private readonly _page = new PageStore();
  private _hasCopy = false;
  /** Keys of which a change is on its way. */
  private readonly _leaving = new Set<string>();

  /** Takes over what was changed at other ports: now, and whenever the page is shown again. */
  async open(): Promise<void> {
    document.addEventListener('visibilitychange', () => {
      if (this._hasCopy && !document.hidden) void this._compare();
    });
    await Promise.race([this._compare(), new Promise(resolve => setTimeout(resolve, PATIENCE))]);
  }

  get(key: string): string | null {
    return this._page.get(key);
  }

  /** Throws when the page can't keep it. */
  set(key: string, text: string): void {
    const before = this._timeOf(key);
    this._note(key, after(before));
    try {
      this._page.set(key, text);
    } catch (error) {
      this._note(key, before);
      throw error;
    }
    void this._send(key);
  }

  remove(key: string): void {
    if (this.get(key) === null) return;
    const before = this._timeOf(key);
    this._page.remove(key);
    this._note(key, after(before));
    void this._send(key);
  }

  clear(): void {
    for (const key of this.keys()) this.remove(key);
  }

  keys(): string[] {
    return Object.keys(this._times()).filter(key => this.get(key) !== null);
  }

  /** When each text was last changed, also those that have been removed. */
  private _times(): Record<string, number> {
    const keys = this._page.keys();
    const old = keys.filter(key => WITHOUT_TIME.test(key));
    const noted = keys.filter(key => key.startsWith(CHANGED)).map(key => key.slice(CHANGED.length));
    return Object.fromEntries([...old, ...noted].map(key => [key, this._timeOf(key)]));
  }

  private _timeOf(key: string): number {
    const noted = this.get(CHANGED + key);
    if (noted !== null) return Number(noted);
    return this.get(key) === null ? NEVER : LONG_AGO;
  }

  private _note(key: string, time: number): void {
    this._page.set(CHANGED + key, String(time));
  }

  private async _compare(): Promise<void> {
    const answer = await post<Comparison>(COMPARE, { times: this._times() });
    if (!answer) return;
    this._hasCopy = true;
    for (const change of answer.newer) this._take(change);
    for (const key of answer.wanted) void this._send(key);
  }

  private _take({ key, time, text }: KeptText): void {
    // The reader may have gone on meanwhile.
    if (time <= this._timeOf(key)) return;
    try {
      if (text === undefined) this._page.remove(key);
      else this._page.set(key, text);
      this._note(key, time);
    } catch (error) {
      console.warn(`"${key}" has changed at another port, and finds no room at this one`, error);
    }
  }

  /** Changes that follow each other quickly go as one. What doesn't arrive goes at the next start. */
  private async _send(key: string): Promise<void> {
    if (!this._hasCopy || this._leaving.has(key)) return;
    this._leaving.add(key);
    // All that one step of a story keeps is there then.
    await null;
    for (let time = NEVER; time < this._timeOf(key); ) {
      time = this._timeOf(key);
      const change: KeptText = { key, time, text: this.get(key) ?? undefined };
      if (!(await post(KEEP, change))) break;
    }
    this._leaving.delete(key);
  }
}

/** Later than the last change, also when the clock was set back meanwhile. */
const after = (time: number) => Math.max(Date.now(), time + 1);

/** Answers nothing where there is no platform, or none that can be reached. */
async function post<Answer>(address: string, content: object): Promise<Answer | undefined> {
  const body = new TextEncoder().encode(JSON.stringify(content));
  const keepalive = document.hidden && body.length <= FOR_CLOSED_PAGE;
  const headers = { 'Content-Type': 'application/json' };
  try {
    const reply = await fetch(address, { method: 'POST', headers, body, keepalive });
    return reply.ok ? await reply.json() : undefined;
  } catch {
    return undefined;
  }
}

/** The one store of both players' pages. */
export const readerStore = new ReaderStore();
