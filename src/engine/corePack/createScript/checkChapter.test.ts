import { beforeEach, expect, it, vi } from 'vitest';
import { choice, command, line, loop, node, when } from '../../../../tests/kit/chapters';
import type { ChapterDetail, NodeEntry } from './chapterScript';
import { checkChapter } from './checkChapter';

const error = vi.spyOn(console, 'error');

beforeEach(() => {
  error.mockReset().mockImplementation(() => {});
});

const named = (entry: object, s_id = 'a') => ({ s_id, ...entry });

/** What is left of a chapter with this beside a sound line; the log names the slip at that place. */
function left(broken: unknown, slip: string): NodeEntry[] {
  const nodes = [broken, named(line('sound'), 'b')];
  const detail = checkChapter('1', { cmd_sequence_list: nodes } as unknown as ChapterDetail);
  expect(error.mock.calls).toEqual([[`chapter_1.bin: cmd_sequence_list.0${slip}`]]);
  return detail.cmd_sequence_list;
}

it.each([
  ['no node', null, ' should be a record, not nothing'],
  ['a node without an id', line('?'), '.s_id should be an id, not nothing'],
])('leaves out %s', (_slip, broken, told) => {
  expect(left(broken, told).map(({ s_id }) => s_id)).toEqual(['b']);
});

const NO_OPTIONS = '.cmd_event.argv.data should be a list, not nothing';
const NO_BODY = '.cmd_event.argv.data.0 should be a record, not nothing';

it.each([
  ['a choice without options', node(command(105)), NO_OPTIONS],
  ['a condition without branches', node(command(130, { data: [] })), NO_BODY],
  ['a loop without a body', node(command(131, { data: [] })), NO_BODY],
  [
    'a line whose text is none',
    node(command(100, { text: {} })),
    '.cmd_event.argv.text should be a text, not a record',
  ],
])('keeps the side commands of %s', (_slip, broken, told) => {
  const [entry] = left(named({ ...broken, cmd_list: [command(201)] }), told);
  expect([entry.cmd_event, entry.cmd_list]).toEqual([null, [command(201)]]);
});

it('leaves out a change of nothing, and no command that lacks its arguments', () => {
  const sides = [{ code: 120 }, { code: 301 }];
  const told = '.cmd_list.0.argv.data should be a record, not nothing';
  expect(left(named({ ...line('x'), cmd_list: sides }), told)[0].cmd_list).toEqual([command(301)]);
});

it('takes null for an argument that was left out', () => {
  const entry = named({ ...line('x'), cmd_list: [command(6045, { target: 'root.1', obj: null, index: 0 })] });
  const [node] = checkChapter('1', {
    cmd_sequence_list: [entry],
  } as unknown as ChapterDetail).cmd_sequence_list;
  expect(Object.keys(node.cmd_list![0].argv)).toEqual(['target', 'index']);
});

it('has ids, lines and titles as texts, whatever the file has', () => {
  const jump = { code: 116, argv: { id: 1002 } };
  const sides = [
    { code: 118, argv: { data: [{ title: 'on', sequence_list: [jump] }] } },
    { code: 504, argv: { role_id: 7 } },
  ];
  const said = { code: 100, argv: { text: 404, role_id: 7, image_bean_id: 11 } };
  const asked = {
    code: 105,
    argv: { data: [{ title: 1912, sequence_list: [{ s_id: 3, cmd_event: said }] }] },
  };
  const file = { cmd_sequence_list: [{ s_id: 2, cmd_event: asked, cmd_list: sides }] };
  const detail = checkChapter('1001', structuredClone(file) as unknown as ChapterDetail);
  const numbers = JSON.stringify(detail.cmd_sequence_list).match(/:\d+/g);
  expect([detail.chapter_id, numbers]).toEqual(['1001', [105, 100, 118, 116, 504].map(code => `:${code}`)]);
  expect(checkChapter('1', { chapter_id: 1001 } as unknown as ChapterDetail).chapter_id).toBe('1001');
  expect(error).not.toHaveBeenCalled();
});

it('looks into options at any depth', () => {
  const slip = { cmd_event: command(100) };
  const deep = named(choice({ on: [named(when([], [named(loop(1, [slip]))]))] }));
  const place = '.cmd_event.argv.data.0.sequence_list.0'.repeat(3);
  expect(left(deep, `${place}.s_id should be an id, not nothing`)).toHaveLength(2);
});

it('gives an empty chapter an empty list', () => {
  expect(checkChapter('1', {} as ChapterDetail).cmd_sequence_list).toEqual([]);
  expect(error).not.toHaveBeenCalled();
});
