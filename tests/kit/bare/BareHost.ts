/**
 * A host as an app would bring its own: it offers players what they may rely on and nothing more, and draws nothing. A
 * built script runs in it with the language alone around it.
 *
 *   const host = new BareHost({ answer: platformOf(work) });
 *   host.run(engine);                                    // the text of a built script
 *   host.scope.startRun(1080, 1920, 'android');
 *   await host.until(() => host.sees('Who is at the door?'));
 *   await host.tapText('Open it');
 *   const later = new BareHost({ answer, store: host.store });   // the same device, the next evening
 *
 * Whoever uses an element that was destroyed, a number that is none, or what isn't there, gets an error, and the reader
 * another one, should it have been caught.
 */

import { createContext, runInContext } from 'node:vm';
import type { HostTouch } from '../../../host/HostApi';
import { SteppedClock } from '../../../host/time/SteppedClock';
import { findLast } from '../../../src/engine/utils/lists';
import { sizeOf } from '../../../works/writer/pictures';
import { BareElement, type Kind } from './BareElement';
import { bareFunctions } from './bareFunctions';

export interface BareRequest {
  url: string;
  method: string;
  headers: Record<string, string>;
  body?: string;
}

/** A number is the status of a failure, 0 for no connection. */
export type BareAnswer = string | Uint8Array | number;

export interface BareOptions {
  answer?: (request: BareRequest) => BareAnswer;
  /** What the device keeps from run to run. */
  store?: Map<string, string>;
  /** Calls back before a call returns, wherever that's allowed; else on a later turn. */
  answersAtOnce?: boolean;
}

const NOT_FOUND = 404;
/** How long `until` waits, in milliseconds of the host's clock. */
const PATIENCE = 10_000;

type HostFunction = (...values: never[]) => unknown;

export class BareHost {
  readonly clock = new SteppedClock();
  readonly store: Map<string, string>;
  /** The script's global object. */
  // biome-ignore lint/suspicious/noExplicitAny: the language, this host's functions, and what the script has put there
  readonly scope: any;
  /** What the player has written to the log. */
  readonly log: string[] = [];
  /** The uses of destroyed elements, of numbers that are none, and of what isn't there. */
  readonly misuses: Error[] = [];
  /** The addresses that were asked for. */
  readonly requests: BareRequest[] = [];
  readonly canvases: BareElement[] = [];
  /** What the canvas calls for each frame. */
  onFrame: (() => void) | null = null;
  isResting = false;

  /** Players get handles that tell them nothing. */
  private readonly _elements = new WeakMap<object, BareElement>();
  private readonly _handles = new WeakMap<BareElement, object>();
  private readonly _files = new Map<string, string | Uint8Array>();
  private readonly _sizes = new Map<string, { width: number; height: number }>();
  private readonly _context = createContext();
  private _pressed: BareElement[] = [];
  private _under: BareElement[] = [];
  private _lastPress = 'nothing was pressed';

  constructor(private readonly _options: BareOptions = {}) {
    this.store = _options.store ?? new Map();
    this.scope = runInContext('globalThis', this._context);
    // Node adds these to the language.
    this.run('delete globalThis.console; delete globalThis.WebAssembly');
    runInContext(OWN_TIME_AND_CHANCE, this._context)(() => this.clock.wallTime());
    this.offer(bareFunctions(this));
    this.clock.onFrame(() => this.isResting || this.onFrame?.());
  }

  /** Puts functions on the global object. They hear no more values than they name, and elements come as such. */
  offer(functions: Record<string, HostFunction | object>): void {
    for (const [name, call] of Object.entries(functions)) {
      this.scope[name] = call;
      if (typeof call !== 'function') continue;
      this.scope[name] = (...values: unknown[]) => {
        const known = values.slice(0, call.length).map(value => this._take(value, name));
        const answer = (call as (...known: unknown[]) => unknown)(...known);
        return answer instanceof BareElement ? this._handles.get(answer) : answer;
      };
    }
  }

  run(script: string, filename = 'player.js'): void {
    runInContext(script, this._context, { filename });
  }

  make(kind: Kind, values: Partial<BareElement> = {}): BareElement {
    const element = Object.assign(new BareElement(kind), values);
    const handle = Object.freeze({});
    this._elements.set(handle, element);
    this._handles.set(element, handle);
    return element;
  }

  /** Calls back before the present call returns, or on a later turn. */
  reply(callback?: (() => void) | null): void {
    if (!callback) return;
    if (this._options.answersAtOnce) callback();
    else this.clock.setTimeout(callback, 1);
  }

  ask(request: BareRequest): BareAnswer {
    this.requests.push(request);
    return this._options.answer?.(request) ?? NOT_FOUND;
  }

  /** Whether a file is there. */
  has(url: string): boolean {
    return this._files.has(url);
  }

  /** Fetches files, and tells of each what part of them is done then. */
  preload(urls: string[], onFile?: ((part: number, item: object) => void) | null): void {
    let done = 0;
    for (const url of urls) {
      const success = this._fetch(url) !== null;
      this.reply(() => onFile?.(++done / urls.length, { success, url }));
    }
  }

  /** How large a picture is; null when it can't be had. */
  measure(url: string): { width: number; height: number } | null {
    const file = this._fetch(url);
    if (!file) return null;
    let size = this._sizes.get(url);
    if (!size) {
      const { width, height } = sizeOf(file);
      size = { width, height };
      this._sizes.set(url, size);
    }
    return size;
  }

  // What the reader sees

  /** The texts on show, each as a whole: what stands letter by letter in one container is one. */
  texts(): string[] {
    return this._paragraphs().map(textOf);
  }

  sees(text: string): boolean {
    return this.find(text) !== undefined;
  }

  /** The middle of a text. */
  find(text: string): HostTouch | undefined {
    const wanted = squeeze(text);
    const paragraphs = this._paragraphs();
    const found =
      findLast(paragraphs, each => squeeze(textOf(each)) === wanted) ??
      findLast(paragraphs, each => squeeze(textOf(each)).includes(wanted));
    if (!found) return undefined;
    const letters = found.flatMap(piece =>
      Array.from({ length: squeeze(piece.content).length }, () => piece),
    );
    const start = squeeze(textOf(found)).indexOf(wanted);
    return letters[start + Math.floor(wanted.length / 2)].middle;
  }

  /** The middle of the topmost picture whose address has this in it. */
  findPicture(part: string): HostTouch | undefined {
    const isShown = ({ kind, content }: BareElement) =>
      (kind === 'picture' || kind === 'button') && content.includes(part);
    return findLast(this._seen(), isShown)?.middle;
  }

  // What the reader does

  async tap(x: number, y: number): Promise<void> {
    await this.press(x, y);
    await this.release(x, y);
  }

  async tapText(text: string): Promise<void> {
    const point = this.find(text);
    if (!point) throw new Error(`no text "${text}" to tap\n${this._onShow()}`);
    await this.tap(point.x, point.y);
  }

  async press(x: number, y: number): Promise<void> {
    this._under = this._reached(x, y);
    this._pressed = this._under;
    this._lastPress = `the last press, at ${Math.round(x)}, ${Math.round(y)}, reached ${this._under.length} elements`;
    this._touch('down', this._under, { x, y });
    await this.frames();
  }

  async move(x: number, y: number): Promise<void> {
    const under = this._reached(x, y);
    const left = this._under.filter(element => !under.includes(element));
    this._under = under;
    this._pressed = this._pressed.filter(element => under.includes(element));
    this._touch('cancel', left, { x, y });
    this._touch('move', under, { x, y });
    await this.frames();
  }

  async release(x: number, y: number): Promise<void> {
    const under = this._reached(x, y);
    const clicked = this._pressed.filter(element => under.includes(element));
    this._pressed = [];
    this._under = [];
    this._touch('up', under, { x, y });
    this._touch('click', clicked, { x, y });
    await this.frames();
  }

  /** Runs whole frames: the timers that fall into each, then the frame itself. */
  async frames(count = 1): Promise<void> {
    for (let i = 0; i < count; i++) {
      await settled();
      while (this.clock.fireTimer()) await settled();
      this.clock.drawFrame();
      await settled();
      // The player may have caught it.
      if (this.misuses.length > 0) throw this.misuses[0];
    }
  }

  /** Runs the frames of this many milliseconds. */
  async wait(milliseconds: number): Promise<void> {
    const end = this.clock.now() + milliseconds;
    while (this.clock.now() < end) await this.frames();
  }

  /** Runs frames until something holds; fails after `patience` milliseconds with what is on show. */
  async until(condition: () => unknown, patience = PATIENCE): Promise<void> {
    const end = this.clock.now() + patience;
    while (!condition()) {
      if (this.clock.now() >= end) {
        throw new Error(`still not so after ${patience} ms: ${condition}\n${this._onShow()}`);
      }
      await this.frames();
    }
  }

  private _fetch(url: string): string | Uint8Array | null {
    const held = this._files.get(url);
    if (held !== undefined) return held;
    const [, data] = url.split(';base64,', 2);
    const file = data ? Buffer.from(data, 'base64') : this.ask({ url, method: 'GET', headers: {} });
    if (typeof file === 'number') return null;
    this._files.set(url, file);
    return file;
  }

  /** What the player hands over, with elements in place of their handles. */
  private _take(value: unknown, name: string): unknown {
    if (Array.isArray(value)) return value.map(each => this._take(each, name));
    if (Number.isNaN(value)) this.refuse(`${name} with what is no number`);
    const element = typeof value === 'object' && value ? this._elements.get(value) : undefined;
    if (!element) return value;
    if (element.isDestroyed) this.refuse(`${name} of a destroyed ${element.kind} ${element.content}`);
    return element;
  }

  /** What no host has promised to take. */
  refuse(what: string): never {
    const misuse = new Error(what);
    this.misuses.push(misuse);
    throw misuse;
  }

  private _reached(x: number, y: number): BareElement[] {
    return this.canvases.at(-1)?.reachedAt(x, y) ?? [];
  }

  private _touch(kind: string, elements: BareElement[], touch: HostTouch): void {
    for (const element of elements) {
      for (const listener of [...element.listeners]) {
        if (listener.kind !== kind || !element.listeners.includes(listener)) continue;
        const { callback, caller, parameter } = listener;
        callback.apply(caller, parameter === undefined ? [touch] : [parameter, touch]);
      }
    }
  }

  private _seen(): BareElement[] {
    const withChildren = (element: BareElement): BareElement[] =>
      element.isVisible && element.opacity > 0 ? [element, ...element.children.flatMap(withChildren)] : [];
    return this.canvases.flatMap(withChildren).filter(element => element.isSeen);
  }

  private _paragraphs(): BareElement[][] {
    const texts = this._seen().filter(({ kind, content }) => kind === 'text' && content);
    const parents = new Set(texts.map(({ parent }) => parent));
    return [...parents]
      .map(parent => texts.filter(each => each.parent === parent))
      .filter(pieces => textOf(pieces).trim());
  }

  private _onShow(): string {
    const texts = this.texts().map(text => `"${text}"`);
    const lines = this.log.slice(-5);
    return [`on show: ${texts.join(', ') || 'no text'}`, this._lastPress, 'the log ends with', ...lines].join(
      '\n',
    );
  }
}

const textOf = (pieces: BareElement[]) => pieces.map(({ content }) => content).join('');
const squeeze = (text: string) => text.replace(/\s+/g, '');

/** All that promises have led to has happened. */
const settled = () => new Promise(setImmediate);

/** The host's clock is the one of the language, too, and chance falls the same way in every run. */
const OWN_TIME_AND_CHANCE = `(now => {
  globalThis.Date = class extends Date {
    constructor(...values) {
      super(...(values.length > 0 ? values : [now()]));
    }
    static now() {
      return now();
    }
  };
  let state = 1;
  Math.random = () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
})`;
