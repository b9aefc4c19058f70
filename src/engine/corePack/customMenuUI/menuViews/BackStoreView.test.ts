/*
 * Checks which earlier moments the back view offers to a reader who has come to a given line. Each
 * case writes a small work, reads it to that line, then opens the view and compares what is told
 * at the offered moments, newest first. The view loads chapters of its own to do this, so the
 * tests also check that disposing it gives them back, even when it closes before they have
 * arrived.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { openWork, type WorkOptions, type WorkReader } from '../../../../../tests/kit/WorkReader';
import { choice, goTo, repeat } from '../../../../../works/writer/flow';
import { Work } from '../../../../../works/writer/Work';

let reader: WorkReader;

afterEach(() => reader.close());

/** So many lines: "a0", "a1" and so on. */
const lines = (name: string, count: number) => Array.from({ length: count }, (_, at) => name + at);

/** Reads a story to a line, taking first options. Unless it forgets as in play, the values of every moment are kept. */
async function readTo(
  line: string,
  write: (work: Work) => void,
  { forgets, ...options }: WorkOptions & { forgets?: boolean } = {},
): Promise<void> {
  const work = new Work('Road');
  write(work);
  reader = await openWork(work, { withoutViews: true, ...options });
  if (!forgets) reader.engine.GloablData.instance.easyDataStore = () => {};
  while (reader.line() !== line) await reader.next(reader.options().length > 0 ? 0 : undefined);
}

/** What is told at the moments that the timeline offers, the newest first. */
async function offered(): Promise<string[]> {
  const view = new reader.engine.BakcStoreView();
  view.init();
  // The chapters arrive over several frames, so the moments can't be read right after `init`.
  await reader.stage.frames(20);
  const texts = view.pointDataArr.map(({ sid, core }) => {
    // A moment may be a plain line or a choice; a choice would show up by its joined titles, so
    // one offered by mistake is seen in the comparison.
    const { text, data } = core.getCmd(sid)!.core![0] as { text?: string; data?: { title: string }[] };
    return text ?? data?.map(({ title }) => title).join();
  });
  expect(view.pointArr).toHaveLength(texts.length);
  view.dispose();
  // Only the chapter being played may remain once the view is gone.
  expect(reader.engine.CoreMgr.instance.coreDir.keys).toHaveLength(1);
  return texts as string[];
}

// Lines are counted from each chapter's start: in the case of three chapters "b20" is offered
// although two lines of A came before. At "a139" the multiples of twenty give seven moments, "a0"
// to "a120", of which the five newest are kept. After the choice, "d2" is missing because it is
// the present line.
it.each<[name: string, line: string, moments: string[], write: (work: Work) => void]>([
  ['every twentieth line', 'a45', ['a40', 'a20', 'a0'], work => work.chapter('A').tells(...lines('a', 50))],
  ['never the present one', 'a40', ['a20', 'a0'], work => work.chapter('A').tells(...lines('a', 50))],
  [
    'at most five',
    'a139',
    ['a120', 'a100', 'a80', 'a60', 'a40'],
    work => work.chapter('A').tells(...lines('a', 140)),
  ],
  [
    'what followed a choice, but not the choice',
    'd2',
    ['b0', 'a0'],
    work =>
      work
        .chapter('A')
        .tells('a0', 'a1', choice({ Left: lines('b', 2), Right: ['c0'] }), 'd1', choice({ Go: [] }), 'd2'),
  ],
  [
    'nothing within loops',
    'b1',
    ['a0'],
    work => work.chapter('A').tells('a0', repeat(2, lines('x', 3)), 'b0', 'b1'),
  ],
  [
    'the chapters before',
    'c1',
    ['c0', 'b20', 'b0', 'a0'],
    work => {
      const [a, b, c] = ['A', 'B', 'C'].map(name => work.chapter(name));
      a.tells('a0', 'a1', goTo(b));
      b.tells(...lines('b', 25), goTo(c));
      c.tells('c0', 'c1');
    },
  ],
  ...[true, false].map((keepsScreen): [string, string, string[], (work: Work) => void] => [
    `from a child chapter back into its parent${keepsScreen ? ', on whose screen it plays' : ''}`,
    'b1',
    ['b0', 'a0'],
    work => {
      const [a, b] = [work.chapter('A'), work.child('B')];
      a.tells('a0', 'a1', goTo(b, { keepsScreen }), 'a2');
      b.tells('b0', 'b1');
    },
  ]),
])('offers %s', async (_name, line, moments, write) => {
  await readTo(line, write);
  expect(await offered()).toEqual(moments);
});

describe('in the second chapter', () => {
  const write = (work: Work) => {
    const [a, b] = [work.chapter('A'), work.chapter('B')];
    a.tells('a0', 'a1', goTo(b));
    b.tells(...lines('b', 45));
  };

  it('offers only what the values are known of, and loads nothing in vain', async () => {
    await readTo('b44', write, { forgets: true });
    // Recording starts after the reading, so only requests made by the view can appear in it.
    const recording = reader.stage.record();
    expect(await offered()).toEqual(['b40']);
    expect(JSON.stringify(recording.of('SAL_request'))).not.toContain('chapter_1');
  });

  it('offers what it has found when an earlier chapter cannot be had', async () => {
    let isLost = false;
    await readTo('b44', write, { trouble: url => (isLost && url.includes('chapter_1') ? 404 : undefined) });
    // The first chapter must load while the story is read, so it is lost only afterwards. The view
    // then leaves out "a0" and keeps the three moments of the second chapter.
    isLost = true;
    expect(await offered()).toEqual(['b40', 'b20', 'b0']);
  });

  it('ends with its menu, also while a chapter is on its way', async () => {
    await readTo('b44', write);
    const { BakcStoreView, CoreMgr, NqCommon } = reader.engine;
    const [first, second] = [new BakcStoreView(), new BakcStoreView()];
    first.init();
    // Closed before any frame has passed, so its chapters are still on their way while the second
    // view loads.
    first.dispose();
    second.init();
    await reader.stage.frames(20);
    // The second view finds "b40", "b20", "b0" and "a0". Each of the four moments holds a core of
    // its own, which with the one being played makes five; a late arrival for the first view would
    // raise that number.
    expect([second.pointArr.length, NqCommon.isBackStoreView, CoreMgr.instance.coreDir.keys.length]).toEqual([
      4,
      true,
      5,
    ]);
    second.dispose();
    expect([NqCommon.isBackStoreView, CoreMgr.instance.coreDir.keys.length]).toEqual([false, 1]);
  });
});
