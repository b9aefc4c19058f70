/*
 * Checks how SwitchChapterList merges its entries with the chapter table, which curtain times it
 * gives, and when it warns of an ending. The table is a fake behind upper, and the constructor
 * looks chapters up in it, so it must be in place before list is called.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import type { ChapterInfoDetail } from '../../file/ChapterInfoDetail';
import { SwitchChapterList } from './SwitchChapterList';

const HOLDS = [{ type: 9, var_operate: { c_type: 1 }, var_operated: { c_type: 1 } }];
/**
 * Two items against the one in HOLDS, so a result shows whose conditions were taken.
 */
const OWN = [...HOLDS, ...HOLDS];

/** The chapter table: an ending that is offered under conditions, one that isn't, and a plain chapter. */
const CHAPTERS: Record<string, Partial<ChapterInfoDetail>> = {
  strict: {
    chapterType: 2,
    chapter_name: 'Strict',
    endSetting: { end_is_use_condition: 1 },
    conditions: HOLDS,
  },
  open: {
    chapterType: 2,
    chapter_name: 'Open',
    endSetting: { end_is_use_condition: 0 },
    conditions: HOLDS,
  },
  plain: { chapterType: 1, chapter_name: 'Plain' },
};

beforeEach(() => {
  fakeUpper({
    chapterInfoList: {
      getChapterInfo: (id: string) => CHAPTERS[id],
    },
  });
});
afterEach(() => {
  fakeUpper({ chapterInfoList: undefined });
});

const jumpTo = (id: string) => ({ code: 116, argv: { id } });
const entry = (id: string, more = {}) => ({ title: id, sequence_list: [jumpTo(id)], ...more });
const list = (data: object[] | undefined, more = {}) =>
  new SwitchChapterList({ code: 118, argv: { data, ...more } });

it('names the chapters and their conditions, and leaves the script alone', () => {
  // strict gets the table's conditions, open has them cleared because its flag is 0, and plain
  // keeps its own because its row has no endSetting. gone isn't in the table, so its title and
  // conditions stay and chapterId is empty. The last entry passes over its unknown jump and takes
  // the next.
  const entries = [
    entry('strict', { conditions: OWN }),
    entry('open', { conditions: OWN }),
    entry('plain', { conditions: OWN }),
    entry('gone', { conditions: OWN }),
    { title: 'second', sequence_list: [jumpTo('gone'), jumpTo('plain')] },
  ];
  // Copied before the list is made, so a change to the entries would show in the comparison below.
  const script = structuredClone(entries);
  const { data, conditionItem } = list(entries);
  expect(data.map(({ chapterId, title, conditions }) => [chapterId, title, conditions])).toEqual([
    ['strict', 'Strict', HOLDS],
    ['open', 'Open', []],
    ['plain', 'Plain', OWN],
    ['', 'gone', OWN],
    ['plain', 'Plain', []],
  ]);
  expect(conditionItem).toBe(data);
  expect(entries).toEqual(script);
  expect(list(undefined).data).toEqual([]);
});

it.each([
  ['its usual time, and none before a chat', {}, [800, 800], [0, 0]],
  [
    'the time that the author gives it',
    { effect_type: 1, fade_in_time: 0.5, fade_out_time: '2' },
    [500, 2000],
    [500, 2000],
  ],
  ['its usual time when the author gives none', { effect_type: 1 }, [800, 800], [800, 800]],
])('the curtain takes %s', (_, more, usual, beforeChat) => {
  const jumps = list([], more);
  // Mode 1 is the chat: effect type 0 gives it 0, while effect type 1 keeps the list's own times.
  const times = (mode: number) => [jumps.getFadeInTimeByCoreType(mode), jumps.getFadeOutTimeByCoreType(mode)];
  expect([times(2), times(1)]).toEqual([usual, beforeChat]);
});

it('warns of endings alone, and only where the author wants it', () => {
  const entries = ['open', 'plain', 'gone'].map(id => entry(id));
  // Index -1 means that no entry was taken; it finds no data and gives false.
  const warnings = (is_show_end_chapter_tips?: number) =>
    [0, 1, 2, -1].map(at => list(entries, { is_show_end_chapter_tips }).checkTipEndChapter(at));
  expect([warnings(1), warnings()]).toEqual([[true, false, false, false], Array(4).fill(false)]);
});
