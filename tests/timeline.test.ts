/*
 * Takes a story back to an earlier moment by its timeline and checks that it is the same there, in
 * six modes. `story` builds a work whose number, music and background change after a choice, and
 * `moment` turns the state and the picture into one comparable value. The test notes a moment,
 * reads on, looks at the timeline without using it, then goes back and compares. The tap helpers
 * work on the shared `reader`, so it has to be opened before them.
 */
import { createHash } from 'node:crypto';
import { afterEach, describe, expect, it } from 'vitest';
import type { Mode } from '../works/writer/Chapter';
import { choice, goTo } from '../works/writer/flow';
import { background, music } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { storyState } from './kit/storyState';
import { openWork, type WorkReader } from './kit/WorkReader';
import { picturesOf } from './stories/pictures';

const MODES: Mode[] = ['chat', 'scene', 'bust', 'pictureBook', 'phone', 'article'];

/** Canvas pixels: the menu button, and on the timeline the middle of the bar, the sign that closes it and a picture. */
const MENU = { x: 997, y: 1847 };
const POINT = { x: 510, y: 1630 };
const CLOSE = { x: 915, y: 1630 };
const PICTURE = { x: 510, y: 1200 };

let reader: WorkReader;

afterEach(() => reader.close());

async function tap({ x, y }: { x: number; y: number }): Promise<void> {
  await reader.stage.tap(x, y);
}

async function openTimeline(): Promise<void> {
  // The menu has to be open first, since the entry is found by its text. The wait lets the
  // timeline settle before taps at fixed points.
  await tap(MENU);
  await reader.stage.tapText('时间线');
  await reader.stage.wait(300);
}

/**
 * The number tells the places apart: 3 before the choice, 13 at "Left", 14 at "Sand" and 1014 at
 * "On".
 */
function story(mode: Mode): Work {
  const work = new Work('Shore');
  const steps = work.number('steps');
  const ann = work.role('Ann', { stands: 'left', picture: work.figure('ann.png') });
  const [day, night] = [work.background('day.png'), work.background('night.png')];
  const [calm, storm] = [work.music('calm.mp3'), work.music('storm.mp3')];
  work.chapter('Shore', { mode, background: day, music: calm }).tells(
    steps.set(3),
    ann.says('Steps: #V[0].'),
    choice({
      Left: [steps.add(10), ann.says('Left #V[0].'), music(storm), background(night), steps.add(1), 'Stones.', ann.says('Sand #V[0].')],
      Right: ['Grass.'],
    }),
    steps.add(1000),
    ann.says('On #V[0].'),
    'Evening.',
  );
  return work;
}

/** What the reader meets, and what the story remembers of the way there. The backlog goes on as it was. */
async function moment() {
  // The hash covers all pixels, so anything still moving would make equal moments differ.
  await reader.stage.wait(3000);
  const { backlog: _read, snapshots: _kept, ...state } = storyState(reader);
  return { ...state, picture: createHash('sha1').update(reader.stage.pixels()).digest('hex') };
}

describe.each(MODES)('the timeline: %s', mode => {
  it('takes the story back to a moment as it was', async () => {
    const work = story(mode);
    reader = await openWork(work, { drawsOnDemand: true, files: picturesOf(work) });
    while (reader.options().length === 0) await reader.tap();
    await reader.choose('Left');
    const there = await moment();
    reader.picture(`tl-${mode}-there.png`);
    // Three taps lead from "Left 13." past "Stones." and "Sand 14." to "On 1014."; a page ends
    // them sooner.
    for (let taps = 0; taps < 3 && !reader.isOnPage; taps++) await reader.tap();
    const left = await moment();
    const { backlog } = storyState(reader);
    await openTimeline();
    await tap(POINT);
    await reader.stage.wait(1000);
    reader.picture(`tl-${mode}-point.png`);
    await tap(CLOSE);
    // Picking a point and closing the timeline must leave the story where it was.
    expect(await moment()).toEqual(left);
    await openTimeline();
    await tap(POINT);
    // Kept for comparison: the old core may still be waiting, so `isWaiting` alone could end the
    // wait before the story has gone back.
    const { core } = reader;
    await tap(PICTURE);
    await reader.until(() => reader.core !== core && reader.isWaiting);
    reader.picture(`tl-${mode}-back.png`);
    expect(await moment()).toEqual(there);
    expect(storyState(reader).backlog).toEqual(backlog);
  });
});
