import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { KeptTexts } from '../platform/KeptTexts';
import { COMPARE } from './keptText';
import { ReaderStore } from './ReaderStore';

const MORNING = Date.UTC(2027, 0, 2, 8);
const MINUTE = 60_000;
/** Letters that a page can keep in one text. */
const ROOM = 1000;

type Texts = Record<string, string>;

/** What a browser keeps for one port: its own fields are the texts. */
const newStorage = (): Texts =>
  Object.create({
    getItem(this: Texts, key: string) {
      return Object.hasOwn(this, key) ? this[key] : null;
    },
    setItem(this: Texts, key: string, text: string) {
      if (text.length > ROOM) throw new Error('the quota has been exceeded');
      this[key] = text;
    },
    removeItem(this: Texts, key: string) {
      delete this[key];
    },
  });

let folder: string;
/** The platform's copy, in which all ports meet. */
let copy: KeptTexts;
let page: ReaderStore;
/** What holds the platform's answers up. */
let road: Promise<void>;

beforeEach(() => {
  vi.useFakeTimers({ now: MORNING });
  folder = mkdtempSync(join(tmpdir(), 'kept-'));
  copy = new KeptTexts(folder);
  road = Promise.resolve();
  vi.stubGlobal('localStorage', newStorage());
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }));
  vi.stubGlobal('fetch', async (address: string, { body }: { body: Uint8Array }) => {
    const content = JSON.parse(new TextDecoder().decode(body));
    const answer = address === COMPARE ? copy.compare(content.times) : copy.keep(content);
    await road;
    return Response.json(answer ?? {});
  });
  page = new ReaderStore();
});

afterEach(() => {
  rmSync(folder, { recursive: true });
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Lets all arrive that is on its way. */
const settle = () => vi.advanceTimersByTimeAsync(1);

/** What somebody does at another port. */
const keepElsewhere = (text: string | undefined, time: number) => copy.keep({ key: 'place', time, text });
/** What somebody finds who comes to another port. */
const foundElsewhere = () => copy.compare({}).newer.find(({ key }) => key === 'place')?.text ?? null;

async function showAgain(): Promise<void> {
  document.dispatchEvent(new Event('visibilitychange'));
  await settle();
}

it.each([
  ['later text', 'the door', 1, 'the door'],
  ['later removal', undefined, 1, null],
  ['older text', 'the door', -1, 'the hut'],
  ['older removal', undefined, -1, 'the hut'],
])('of two ports the later change holds: a %s from another one', async (_change, text, minutes, kept) => {
  await page.open();
  page.set('place', 'the hut');
  await settle();
  keepElsewhere(text, MORNING + minutes * MINUTE);
  expect(foundElsewhere()).toBe(kept);
  await showAgain();
  expect([page.get('place'), foundElsewhere()]).toEqual([kept, kept]);
});

it.each([
  ['text', () => page.set('place', 'the hut'), 'the hut'],
  ['removal', () => page.remove('place'), null],
])(
  'a text from another port that arrives late leaves the %s alone that the reader has made meanwhile',
  async (_kind, change, kept) => {
    page.set('place', 'the stove');
    keepElsewhere('the door', MORNING + MINUTE);
    let arrive = () => {};
    road = new Promise(resolve => {
      arrive = resolve;
    });
    const open = page.open();
    await vi.advanceTimersByTimeAsync(2 * MINUTE);
    // Nobody waits for it that long.
    await open;
    change();
    arrive();
    await settle();
    expect(page.get('place')).toBe(kept);
    await showAgain();
    expect([page.get('place'), foundElsewhere()]).toEqual([kept, kept]);
  },
);

it.each([
  ['text', () => page.set('place', 'the hut'), 'the hut'],
  ['removal', () => page.remove('place'), null],
])('a %s counts as the latest change, also when the clock was set back', async (_kind, change, kept) => {
  keepElsewhere('the door', MORNING);
  await page.open();
  expect(page.get('place')).toBe('the door');
  vi.setSystemTime(MORNING - 60 * MINUTE);
  change();
  await settle();
  await showAgain();
  expect([page.get('place'), foundElsewhere()]).toEqual([kept, kept]);
});

it('what finds no room here changes nothing, here or elsewhere', async () => {
  await page.open();
  page.set('place', 'the hut');
  vi.setSystemTime(MORNING + 2 * MINUTE);
  expect(() => page.set('place', 'x'.repeat(ROOM + 1))).toThrow('quota');
  await settle();
  expect([page.get('place'), foundElsewhere()]).toEqual(['the hut', 'the hut']);
  keepElsewhere('the door', MORNING + MINUTE);
  await showAgain();
  expect(page.get('place')).toBe('the door');
});

it('what changes while the last change is on its way follows it', async () => {
  await page.open();
  let arrive = () => {};
  road = new Promise(resolve => {
    arrive = resolve;
  });
  page.set('place', 'the hut');
  await settle();
  page.set('place', 'the door');
  await settle();
  expect(foundElsewhere()).toBe('the hut');
  arrive();
  await settle();
  expect(foundElsewhere()).toBe('the door');
});

it('tells of what is there, and not of what it notes about it', () => {
  for (const key of ['place', 'bookmarks']) page.set(key, 'the hut');
  page.remove('place');
  expect(page.keys()).toEqual(['bookmarks']);
  page.clear();
  expect(page.keys()).toEqual([]);
});
