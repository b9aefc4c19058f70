import { afterEach, describe, expect, it } from 'vitest';
import { MemoryStore } from '../host/node/MemoryStore';
import { choice, goTo, repeat } from '../works/writer/flow';
import { music } from '../works/writer/scenery';
import { Work } from '../works/writer/Work';
import { readerState } from './kit/storyState';
import { openWork, type WorkReader } from './kit/WorkReader';

let reader: WorkReader;

afterEach(() => reader.close());

const state = () => readerState(reader);

/**
 * Reads a work to its end, always taking the first option, with a bookmark at each moment. Then another reader opens each
 * of them and reads one step further. Answers what was read.
 */
async function readTwice(work: Work, options: string[] = []): Promise<string[]> {
  const store = new MemoryStore();
  reader = await openWork(work, { store, withoutViews: true });
  const moments: ReturnType<typeof state>[] = [];
  const taken = [...options];
  const choices: (string | undefined)[] = [];
  while (!reader.hasEnded) {
    await reader.bookmark(moments.length);
    moments.push(state());
    choices.push(reader.options().length > 0 ? (taken.shift() ?? reader.options()[0]) : undefined);
    await reader.next(choices.at(-1));
  }
  reader = await reader.reopen();
  for (const [slot, moment] of moments.entries()) {
    await reader.openBookmark(slot);
    expect.soft(state(), `the bookmark at "${moment.shown}"`).toEqual(moment);
    await reader.next(choices[slot]);
    const next = moments[slot + 1];
    if (next) expect.soft(state(), `the moment after "${moment.shown}"`).toEqual(next);
    else expect.soft(reader.hasEnded, 'the end').toBe(true);
  }
  return moments.map(({ shown }) => shown);
}

describe.each([
  ['linked', true],
  ['apart', false],
])('child chapters, %s', (_name, keepsScreen) => {
  it('within one another', async () => {
    const work = new Work('Nested');
    const [main, a, b] = [work.chapter('main'), work.child('a'), work.child('b')];
    main.tells('x', goTo(a, { keepsScreen }), 'y');
    a.tells('a1', goTo(b, { keepsScreen }), 'a2');
    b.tells('b1', choice({ Yes: ['b2'] }));
    expect(await readTwice(work)).toEqual(['x', 'a1', 'b1', 'Yes', 'b2', 'a2', 'y']);
  });

  it('that lead back into themselves, also where nothing follows', async () => {
    const work = new Work('Circle');
    const [main, a, b] = [work.chapter('main'), work.child('a'), work.child('b')];
    main.tells('x', goTo(a, { keepsScreen }), 'y');
    a.tells(
      'a1',
      choice({ Again: ['a2', goTo(a, { keepsScreen })], Done: [] }),
      'a3',
      goTo(b, { keepsScreen }),
    );
    b.tells('b1');
    const lines = ['x', 'a1', 'Again | Done', 'a2', 'a1', 'Again | Done', 'a3', 'b1', 'a3', 'b1', 'y'];
    expect(await readTwice(work, ['Again', 'Done'])).toEqual(lines);
  });

  it('in an ending that comes by itself, and begins once although it changes its own conditions', async () => {
    const work = new Work('Auto');
    const luck = work.number('luck');
    const main = work.chapter('main');
    const end = work.ending('end', { comesWhen: luck.above(0) });
    const a = work.child('a');
    main.tells('x', luck.add(1), 'last', 'never');
    end.tells('e1', luck.add(1), choice({ No: ['e2'] }), goTo(a, { keepsScreen }), 'e3');
    a.tells('a1', luck.add(1), choice({ Yes: ['a2'] }));
    expect(await readTwice(work)).toEqual(['x', 'last', 'e1', 'No', 'e2', 'a1', 'Yes', 'a2', 'e3']);
  });
});

it('opens a linked child chapter as ever when it is entered again, also after a load at its first line', async () => {
  const material = new URL('../works/snowyNight/', import.meta.url);
  const work = new Work('Again', { material });
  const [main, a] = [work.chapter('main'), work.child('a', { music: work.music('lullaby.mp3') })];
  main.tells(repeat(2, [music(work.music('wind.mp3')), 'x', goTo(a, { keepsScreen: true })]), 'y');
  a.tells('a1');
  reader = await openWork(work, { withoutViews: true });
  await reader.next();
  reader = await reader.reopen();
  const heard: string[] = [];
  while (!reader.hasEnded) {
    const { audioSrcList, currentAudio } = reader.engine.AudioMgr.getInstance().audioList[0];
    const playing = audioSrcList.at(-1) ?? currentAudio;
    heard.push(`${reader.line()} ${playing?.src.split('/').at(-1)}`);
    await reader.next();
  }
  expect(heard).toEqual(['a1 lullaby.mp3', 'x wind.mp3', 'a1 lullaby.mp3', 'y lullaby.mp3']);
});

it('what a linked child chapter told last is still there in the next round of its parent’s loop, after a load too', async () => {
  const work = new Work('Round');
  const [main, a] = [work.chapter('main'), work.child('a')];
  main.tells(repeat(3, [choice({ On: [] }), 'x', goTo(a, { keepsScreen: true })]));
  a.tells('a1');
  reader = await openWork(work);
  await reader.next(0);
  await reader.next();
  await reader.next();
  await reader.bookmark(0);
  expect(reader.stage.texts()).toEqual(['a1', 'On']);
  reader = await reader.reopen();
  reader.engine.CoreMgrFun.closeAutoReadTips();
  await reader.openBookmark(0);
  expect(reader.stage.texts()).toEqual(['a1', 'On']);
});
