/*
 * Changes the size of the screen during a reading and checks that the story goes on at its place,
 * on a canvas of the new size. `open` builds the story and its reader, and `turn` lays out one new
 * size for the player to fetch later. It therefore has to be called before the step that takes the
 * size up: the next chapter, a bookmark or a choice made anew. `isUpright` tells when that has
 * happened and the story waits again.
 */
import { afterEach, expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { choice, goTo, offerChapters } from '../works/writer/flow';
import { closeScene } from '../works/writer/Scene';
import { music, openScene } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { group, label } from '../works/writer/widgets';
import { storyState } from './kit/storyState';
import { openWork, type WorkReader } from './kit/WorkReader';

/** As the player opens on it, and once it's upright. */
const LYING = { width: 540, height: 960 };
const UPRIGHT = { width: 720, height: 1560 };

let reader: WorkReader;

afterEach(() => reader.close());

async function open(
  mode: Mode,
  size: typeof LYING,
  trouble?: (url: string) => number | undefined,
): Promise<void> {
  const work = new Work('Road', { id: '7' });
  const coins = work.number('coins');
  const fox = work.role('Fox', { stands: 'left' });
  const song = work.music('song.mp3');
  const shop = work.scene('Shop');
  shop.shows(
    group({ w: 800, h: 600, color: '#604020' }),
    label(`For ${coins}`, { x: 100, y: 100 }),
    label('Leave', { x: 100, y: 400, tapped: [closeScene()] }),
  );
  // Just the second chapter has the mode under test, so the way to it is alike for all modes.
  const [road, inn] = [work.chapter('Road'), work.chapter('Inn', { mode })];
  road.tells(
    music(song),
    fox.says('One.'),
    coins.add(2),
    openScene(shop),
    fox.says('Two.'),
    choice({ On: ['Good.'], Back: [] }),
    goTo(inn),
  );
  inn.tells(fox.says(`Warm, for ${coins}.`), fox.says('Good night.'));
  reader = await openWork(work, { ...size, drawsOnDemand: true, trouble });
}

/**
 * Nothing changes at this call. The hook removes itself when it is asked, so it gives the new size
 * once.
 */
function turn(): void {
  windowInfo.fitAnew = () => {
    windowInfo.fitAnew = undefined;
    // The work's number, which each start shows, as `openWork` keeps it away.
    const hideNumber = () => reader.engine.PublicWatch.instance.observe.removeAllWatch('showWorkNum');
    // Queued twice, so it runs after the caller is done and after the microtasks that were queued
    // up to then. `reader.engine` is read only at that point.
    queueMicrotask(() => queueMicrotask(hideNumber));
    return UPRIGHT;
  };
}

/** Of all canvases that there are. */
const sizes = () => reader.stage.host.canvases.map(({ width, height }) => ({ width, height }));

const isUpright = () => sizes()[0]?.width === UPRIGHT.width && reader.isWaiting;

/**
 * The first tap leaves "One.", adds 2 coins and opens the shop, which has to be left before "Two."
 * can come. After the choice, the tap on "Good." leads to the inn. The last wait lets the picture
 * come to rest, as its pixels are compared.
 */
async function readToInn(): Promise<void> {
  await reader.tap();
  await reader.stage.tapText('Leave');
  await reader.until(() => reader.line() === 'Two.');
  await reader.tap();
  await reader.choose('On');
  await reader.tap();
  await reader.until(() => isUpright());
  await reader.stage.wait(3000);
}

it.each(['scene', 'chat', 'bust', 'phone', 'pictureBook', 'article'] as const)(
  'the next chapter is on the whole of a turned screen, as if the player had opened there: %s',
  async mode => {
    await open(mode, UPRIGHT);
    await readToInn();
    // A copy, because this reader is closed before the second reading gives its picture.
    const picture = Buffer.from(reader.stage.pixels());
    // `afterEach` closes just the reader that was assigned last, so the first one is closed here.
    reader.close();

    await open(mode, LYING);
    turn();
    await reader.stage.wait(3000);
    // The turn alone has no effect: the first chapter stays on its old canvas even after three
    // seconds.
    expect([reader.line(), sizes()]).toEqual(['One.', [LYING]]);
    await readToInn();
    expect(sizes()).toEqual([UPRIGHT]);
    expect(reader.stage.pixels().equals(picture)).toBe(true);
    if (mode === 'article') return;
    await reader.tap();
    expect(reader.line()).toBe('Good night.');
  },
);

it('a bookmark opens there, too: at its line, with its scene, its music and automatic reading', async () => {
  await open('scene', LYING);
  await reader.tap();
  // Made with the shop open and 2 coins, which is why "For 2" shows later that both are back.
  await reader.bookmark(0);
  await reader.stage.tapText('Leave');
  await reader.until(() => reader.line() === 'Two.');
  // Switched on after the bookmark was made, so the setting can't come out of the bookmark.
  reader.engine.NqCommon.setAutoPlayStory(true);
  turn();
  await reader.openBookmark(0);
  await reader.until(isUpright);
  await reader.until(() => reader.stage.sees('For 2'));
  expect(reader.engine.NqCommon.bAutoPlayStory).toBe(true);
  expect(reader.engine.AudioMgr.getInstance().getAudioSrc(0)?.src).toContain('song');
  await reader.stage.tapText('Leave');
  await reader.until(() => reader.line() === 'Two.');
});

it('a connection that is lost meanwhile costs nobody his place', async () => {
  let isLost = false;
  // The function reads `isLost` whenever it is asked, so the connection can be cut and restored
  // during the reading.
  await open('scene', LYING, () => (isLost ? 0 : undefined));
  await reader.tap();
  await reader.bookmark(0);
  await reader.stage.tapText('Leave');
  await reader.until(() => reader.line() === 'Two.');
  isLost = true;
  turn();
  await reader.openBookmark(0);
  // The connection returns only after the failure has been shown; otherwise the test might pass
  // without one.
  await reader.until(() => reader.stage.sees('作品加载失败'));
  isLost = false;
  await reader.until(() => isUpright() && reader.stage.sees('For 2'));
  await reader.stage.tapText('Leave');
  await reader.until(() => reader.line() === 'Two.');
});

it.each([false, true])(
  'a choice that is made anew counts, also when the connection is lost: %s',
  async isOffline => {
    const work = new Work('Road', { id: '7' });
    const [road, inn, wood] = [work.chapter('Road'), work.chapter('Inn'), work.chapter('Wood')];
    road.tells('One.', offerChapters([inn, wood]));
    inn.tells('Warm.');
    wood.tells('Dark.');
    let isLost = false;
    reader = await openWork(work, { ...LYING, drawsOnDemand: true, trouble: () => (isLost ? 0 : undefined) });
    await reader.tap();
    await reader.choose('Inn');
    // Brings the choice back after "Inn" was taken, so that "Wood" can be tapped instead.
    reader.engine.CustomFunc.instance.observe.notice('store_back_view', 1);
    await reader.stage.wait(3000);
    turn();
    isLost = isOffline;
    await reader.stage.tapText('Wood', true);
    await reader.stage.wait(1000);
    isLost = false;
    await reader.until(() => reader.core && isUpright());
    // Neither "Inn" nor "Warm." is in the backlog: the new choice takes the place of the old one
    // and isn't added behind it.
    expect([reader.line(), storyState(reader).backlog]).toEqual(['Dark.', ['One.', 'Wood', 'Dark.']]);
  },
);
