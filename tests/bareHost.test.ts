import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { buildEngine } from '../scripts/build';
import { lastFerry } from '../works/lastFerry';
import { snowyNight } from '../works/snowyNight';
import type { Work } from '../works/writer/Work';
import { BareHost } from './kit/bare/BareHost';
import { platformOf } from './kit/bare/platformOf';
import { FERRY_TAPS } from './kit/ferryTaps';
import { SNOWY_TAPS } from './kit/snowyTaps';

type Point = readonly [x: number, y: number];

const [WIDTH, HEIGHT] = [1080, 1920];
/** In fractions of the screen: where a tap reads on, the menu's button, its sign to close, and the way back to it. */
const EDGE: Point = [0.01, 0.5];
const CLOSE: Point = [0.92, 0.068];
const MENU: Point = [0.92, 0.96];
/** The button of a large card. */
const CLOSES_CARD = '关闭卡片';
/** Where a tap leaves an article. */
const EXIT: Point = [0.01, 0.01];
const BACK: Point = [0.09, 0.07];
/** Milliseconds that a reader looks at what has come. */
const LOOK = 300;
/** No sample takes more taps. */
const MOST_TAPS = 2000;
/** What the page of an ending says. */
const ENDING = '达成时间';

let folder: string;
let engine: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'engine-'));
  engine = readFileSync(await buildEngine(folder), 'utf8');
}, 60_000);

afterAll(() => rmSync(folder, { recursive: true }));

/** Runs the script for apps, with the work that is packaged with it. */
function open(work: Work, answersAtOnce: boolean, store?: Map<string, string>): BareHost {
  const host = new BareHost({ answer: platformOf(work), answersAtOnce, store });
  host.run(engine);
  host.scope.startRun(WIDTH, HEIGHT, 'android');
  return host;
}

const tap = (host: BareHost, [x, y]: Point) => host.tap(x * WIDTH, y * HEIGHT);

/** Reads on until a text is there, and taps these on the way, each in its turn if it's there. */
async function readTo(host: BareHost, text: string, taps: readonly (string | Point)[] = []): Promise<void> {
  let turns = [...taps];
  for (let count = 0; !host.sees(text); count++) {
    if (count === MOST_TAPS) throw new Error(`"${text}" never comes; on show: ${host.texts()}`);
    const texts = host.texts();
    const isThere = (wanted: string) => texts.some(seen => seen.includes(wanted));
    const at = turns.findIndex(each => typeof each !== 'string' || isThere(each));
    const next = turns[at] ?? EDGE;
    turns = [...turns.slice(at + 1), ...turns.slice(0, at + 1)];
    if (typeof next === 'string') await host.tapText(next);
    else await tap(host, next);
    await host.wait(LOOK);
  }
}

/** What the options of a work say. */
function titlesIn(work: Work): string[] {
  const titles = new Set<string>();
  JSON.stringify(
    work.chapters.map(({ script }) => script),
    (key, value) => {
      if (key === 'title' && value) titles.add(value);
      return value;
    },
  );
  return [...titles];
}

/** A finger that rests, or swipes to the right. */
async function gesture(host: BareHost, kind: 'hold' | 'swipe'): Promise<void> {
  const [x, y] = [WIDTH / 2, HEIGHT / 4];
  const to = kind === 'swipe' ? x + 300 : x;
  await host.press(x, y);
  if (kind === 'hold') await host.wait(1500);
  else await host.move(to, y);
  await host.release(to, y);
}

async function openPage(host: BareHost, name: string): Promise<void> {
  await host.wait(LOOK);
  await tap(host, MENU);
  await host.until(() => host.sees(name));
  await host.tapText(name);
}

describe.each([
  ['before it returns', true],
  ['later', false],
])('on a host that answers a call %s', (_when, answersAtOnce) => {
  it('a story is read to its end, left in between, and taken up again at a bookmark', async () => {
    let host = open(snowyNight, answersAtOnce);
    await readTo(host, '什么也没说');
    await host.tapText('什么也没说');
    await readTo(host, '有权利慢九分钟');
    await openPage(host, '存档');
    await host.until(() => host.sees('新建存档'));
    await host.tapText('新建存档');
    await host.until(() => host.sees('覆盖'));
    await tap(host, BACK);
    await host.until(() => host.sees('剧情回顾'));
    await tap(host, CLOSE);
    await readTo(host, '我把抹布晾好', SNOWY_TAPS);

    host = open(snowyNight, answersAtOnce, host.store);
    await host.until(() => host.sees('我把抹布晾好'));
    await readTo(host, '封口糊得很紧', titlesIn(snowyNight));
    await host.wait(LOOK);
    await tap(host, EDGE);
    await host.wait(LOOK);
    await gesture(host, 'swipe');
    await readTo(host, ENDING, titlesIn(snowyNight));

    host = open(snowyNight, answersAtOnce, host.store);
    await host.until(() => host.sees('记忆您上次读到此处'));
    await openPage(host, '读档');
    await host.until(() => host.sees('读取'));
    await host.tapText('读取');
    await host.until(() => !host.sees('读取') && host.sees('有权利慢九分钟'));
  });

  it('chats, calls, books and articles are read', async () => {
    const host = open(lastFerry, answersAtOnce);
    await readTo(host, '按住它', [...FERRY_TAPS, CLOSES_CARD, ...titlesIn(lastFerry)]);
    await host.wait(LOOK);
    await tap(host, EDGE);
    await host.wait(LOOK);
    await gesture(host, 'hold');
    await readTo(host, ENDING, [...FERRY_TAPS, CLOSES_CARD, ...titlesIn(lastFerry), EXIT]);
  });
});

it('a function that the host lacks is noticed, though the player has caught the error', async () => {
  const host = open(lastFerry, true);
  host.scope.SAL_getCanvas = undefined;
  await expect(host.frames()).rejects.toThrow('SAL_getCanvas');
});
