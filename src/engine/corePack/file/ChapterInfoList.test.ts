/*
 * Checks the chapter table by filling the shared instance from records made in the tests and
 * reading it back through its lookups. `load` hands its records to `init`, which adds to what is
 * already there, so state builds up within a test. The `dispose` after each test drops it, and the
 * next use of `instance` makes an empty table.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { upper } from '../../upper';
import type { ChapterRecord, EndSetting } from './ChapterInfoDetail';
import { ChapterInfoList } from './ChapterInfoList';
import { ChapterTypeEnum } from './ChapterTypeEnum';

afterEach(() => {
  ChapterInfoList.instance.dispose();
  vi.restoreAllMocks();
});

const record = (chapter_id: string, more: Partial<ChapterRecord> = {}): ChapterRecord => ({
  chapter_id,
  chapter_name: chapter_id,
  chapter_type: ChapterTypeEnum.NORMAL,
  chapter_expression: { s_id: 2 },
  ...more,
});

function load(...records: ChapterRecord[]): ChapterInfoList {
  ChapterInfoList.instance.init({ chapter_list: records });
  return ChapterInfoList.instance;
}

it('finds chapters by id, by number and by what they are', () => {
  // Types 0 and '0' both count as the start after `Number`, and the later record wins:
  // `startChapterId` is first 'a', then 'b'.
  const table = load(
    record('a', { chapter_type: 0, chapter_name: 'Snowy\nnight' }),
    record('b', { chapter_type: '0', pc_desktop_data: { story_id: 12 } }),
    record('c', { chapter_type: ChapterTypeEnum.CHILD, pc_desktop_data: { story_id: 0 } }),
  );
  expect(upper.chapterInfoList).toBe(table);
  expect([table.startChapterId, table.getChapterInfo('a')?.chapter_name]).toEqual(['b', 'Snowynight']);
  // A `story_id` of 0 is not entered in the number index, so asking for 0 finds nothing although
  // 'c' carries it.
  expect([table.getChapterIdByNumId('12'), table.getChapterIdByNumId(0)]).toEqual(['b', undefined]);
  expect([table.getAllChildChapter(), table.getEndChapter()]).toEqual([['c'], null]);
  table.curChapterId = 'c';
  expect([table.getChapterInfo()?.chapter_id, table.getChapterInfo('none')]).toEqual(['c', undefined]);

  // A keyed object works like a list here. The new 'a' replaces the old one, now as an ending,
  // while 'c' stays from the first call.
  table.init({ chapter_list: { 0: record('a', { chapter_type: ChapterTypeEnum.ENDING }) } });
  expect(table.getEndChapter()?.map(({ chapter_id }) => chapter_id)).toEqual(['a']);
  expect(table.getAllChildChapter()).toEqual(['c']);
});

// `show_bg_move` goes through `Number`, so '0' switches it off; `show_animation` is compared
// strictly with the number 0, so '0' leaves it on.
it.each([
  [{}, [true, true]],
  [{ show_bg_move: '0', show_animation: '0' }, [false, true]],
  [{ show_bg_move: 0, show_animation: 0 }, [false, false]],
  [{ show_bg_move: 1, show_animation: 1 }, [true, true]],
])('reads the switches of %j', (switches, expected) => {
  const { show_bg_move, show_animation } = load(record('a', switches)).getChapterInfo('a')!;
  expect([show_bg_move, show_animation]).toEqual(expected);
});

it('the conditions of an offer take the places of the first automatic ones', () => {
  const condition = (value: number) => ({ type: 9, var_operate: { c_type: 1, c_value: value } });
  const conditions = (setting: object) =>
    load(record('a', { end_setting: setting as EndSetting })).getChapterInfo('a')?.conditions;
  const lists = {
    end_cmd_list: [1, 2, 3].map(condition),
    end_condition_list: [7, 8].map(condition),
  };
  // `Object.assign` copies by index: 7 and 8 land on places 0 and 1 of [1, 2, 3], and 3 keeps
  // place 2.
  expect(conditions({ end_auto: 1, end_is_use_condition: 1, ...lists })).toEqual([7, 8, 3].map(condition));
  expect(conditions({ end_auto: 0, end_is_use_condition: 1, ...lists })).toEqual([7, 8].map(condition));
  expect(conditions({ end_auto: 0, ...lists })).toEqual([]);
});

it('opens a chapter with its picture and its music', () => {
  const table = load(
    record('a', { chapter_bg_image: 'bgImg_1', chapter_bg_music: 'bgMusic_1' }),
    record('b'),
  );
  const events = table.getChapterEventData('a').map(({ code, argv }) => [code, argv.res_id]);
  expect(events).toEqual([
    [201, 'bgImg_1'],
    [301, 'bgMusic_1'],
  ]);
  expect([table.getChapterEventData('b'), table.getChapterEventData('none')]).toEqual([[], []]);
});

it('names what a record lacks that it needs, and reads the others', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const broken = { chapter_id: 'x', chapter_expression: {} } as ChapterRecord;
  const table = load(broken, null as unknown as ChapterRecord, {
    chapter_id: 'b',
    chapter_expression: { s_id: 2 },
  });
  expect(table.getChapterInfo('x')).toBeUndefined();
  expect(table.getChapterInfo('b')).toMatchObject({ chapterType: ChapterTypeEnum.NORMAL, chapter_name: '' });
  // The place in each message is the record's index in the list. A failed check skips that record
  // alone, so 'b' behind them is still read.
  expect(error.mock.calls.flat()).toEqual([
    'chapterinfo.bin: chapter_list.0.chapter_expression.s_id should be a number, not nothing',
    'chapterinfo.bin: chapter_list.1 should be a record, not nothing',
  ]);
});
