/*
 * Checks what a row in the list of saves makes of its record: the excerpt of lines before the
 * save, its handling of damaged data, and its time. Each test gets a fresh stage with a small
 * template whose label is just large enough to count rows by hand, and reads the result back from
 * that label.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../../tests/kit/views/markup';
import type { SaveLabel, StoredRecord } from '../../../SaveLoad/SaveRecord';
import type { NqStoryLabel } from '../../new_nq_ui/NqStoryLabel';
import { SaveFileItem } from './SaveFileItem';

let opened: MarkupStage;
let item: SaveFileItem;

// SaveFileItem rounds down: 210 / 40 leaves 5 characters to a row, and 170 / 40 leaves 4 rows.
beforeEach(async () => {
  opened = await openMarkupStage();
  // Four rows of five characters.
  registerMarkup('nq_menu', {
    components: `<templete componentName="save_file_item">
      <StoryLabel id="saveValueLabel" fontSize="40" lineHeight="1" maxWidth="210" maxHeight="170"/>
    </templete>`,
  });
  item = opened.show(new SaveFileItem());
  item.skinName = 'save_file_item';
});
afterEach(() => opened.stage.close());

describe('the lines that led up to a save', () => {
  const excerpt = (word: string, name: string, ...before: (string | [speaker: string, text: string])[]) => {
    const lines = before.map(line => (typeof line === 'string' ? ['', line] : line));
    // The saved line also ends the backlog, as getWord expects: it starts at the line before the
    // last.
    const playBackArr = [...lines, [name, word]].map(([roleName, text]) => ({ roleName, text }));
    item.renderData({ viewData: { word, name }, playBackArr } as unknown as StoredRecord);
    return (item.getProperty('saveValueLabel') as NqStoryLabel).text.split('\n');
  };

  // In the first case "here" takes one of the four rows. "abcdefghi" fills two more, and the one
  // left goes to "ow", the end of "a longer row". In the second, 15 characters count as 15 / 5 + 1
  // = 4 rows, so nothing else fits.
  it.each([
    [
      'fill the rows above it, from their ends',
      ['here', '', 'a longer row', 'abcdefghi'],
      ['ow', 'abcde', 'fghi', 'here'],
    ],
    ['stay out where a full row leaves no room', ['abcdefghijklmno', '', 'before'], ['abcdefghijklmno']],
    ['have their speakers', ['here', 'Ox', ['Al', 'Yes']], ['【Al】', 'Yes', '【Ox】', 'here']],
    ['stand alone when the line itself was hidden', ['#hhere', 'Fox', 'one', 'two'], ['one', 'two', '']],
    ['have no codes', ['#c[ff0000]here', ' ', '#f[60]one'], ['one', 'here']],
  ] as const)('%s', (_case, [word, name, ...before], rows) => {
    expect(excerpt(word, name, ...(before as string[]))).toEqual(rows);
  });
});

// Where the backlog has "here" as its last entry, the label stays empty all the same, since that
// entry is taken for the saved line and these records have no usable word.
it.each([
  ['a title that is none', { title: null }],
  ['a number for its title', { title: 7 }],
  ['no label', null],
  ['other things in place of texts', { title: {}, name: 1, word: [], time: 'now', src: true }],
  ['a broken backlog', { title: 'One' }, [null, 3, { text: 1, roleName: {} }, { text: 'here' }]],
  ['another thing for its backlog', { title: 'One' }, 'here'],
])('a save with %s is listed all the same', (_case, viewData, playBackArr: unknown = []) => {
  item.renderData({ viewData, playBackArr } as StoredRecord);
  expect((item.getProperty('saveValueLabel') as NqStoryLabel).text).toBe('');
  expect(item.getCurTime((viewData as SaveLabel | null)?.time)).toBe('');
});

it('the time of a save is the local one', () => {
  // Months count from 0 in Date, so 2 comes out as March. The date is built in local time, which
  // makes the result independent of the machine's time zone.
  const timeOf = (...date: [number, number, number, number, number]) =>
    item.getCurTime(String(new Date(...date).getTime()));
  expect([timeOf(2024, 2, 3, 9, 5), timeOf(2024, 0, 15, 0, 0)]).toEqual([
    '2024-3-3  09:05',
    '2024-1-15  00:00',
  ]);
});
