import { expect, it } from 'vitest';
import { ScriptCode } from '../../../codec/ScriptCode';
import {
  breakOut,
  chapter,
  choice,
  command,
  line,
  lines,
  loop,
  node,
} from '../../../tests/kit/decodedChapters';
import { CoreType } from '../config/CoreType';
import type { NodeEntry } from '../corePack/createScript/chapterScript';
import { AnalysisChapterLink } from './AnalysisChapterLink';
import type { LinkBase } from './tool/LinkBase';

function analyse(nodes: NodeEntry[], type = 1) {
  return new AnalysisChapterLink().analysis(chapter('c', CoreType.HALFCORE, nodes, type)).link;
}

const where = (nodes: NodeEntry[], isWanted: (link: LinkBase) => boolean) => {
  const links = analyse(nodes);
  return links.keys.filter(sid => isWanted(links.getValue(sid)!));
};
const keyFrames = (nodes: NodeEntry[]) => where(nodes, link => link.frameType === 'KeyFrame');
const shown = (nodes: NodeEntry[]) => where(nodes, link => link.isShow);

/** Node by node where the story goes when nobody chooses. */
function ways(nodes: NodeEntry[]) {
  const links = analyse(nodes);
  return Object.fromEntries(links.keys.map(sid => [sid, links.getValue(sid)!.nextSid]));
}

it('puts option nodes before their branch and the first node last', () => {
  const nodes = [line('a'), choice('b', lines('x', 2), [line('y')]), line('n')];
  expect(analyse(nodes).keys).toEqual(['a', 'x1', 'x2', 'y', 'b', 'n', 'c_firstId']);
  expect(analyse([]).keys).toEqual([]);
});

it('keeps the screen at every twentieth node that shows something, and at branches', () => {
  expect(shown(lines('a', 45))).toEqual(['a1', 'a21', 'a41']);
  expect(keyFrames(lines('a', 45))).toEqual(['a1', 'a21', 'a41', 'c_firstId']);

  const withComment = [...lines('a', 20), node('note', command(ScriptCode.COMMENT)), ...lines('b', 25)];
  expect(keyFrames(withComment)).toEqual(['a1', 'note', 'b1', 'b21', 'c_firstId']);
  expect(shown(withComment)).toEqual(['a1', 'b1', 'b21']);

  const withChoice = [...lines('a', 4), choice('q', [line('x')]), ...lines('b', 20)];
  expect(keyFrames(withChoice)).toEqual(['a1', 'x', 'q', 'b20', 'c_firstId']);
  expect(shown(withChoice)).toEqual(['a1', 'x', 'b20']);
  expect(analyse(lines('a', 3), 3).getValue('a3')!.frameType).toBe('KeyFrame');
});

it('leads every end of a branch to the node after it, through branches that end an option', () => {
  const inner = choice('q2', [line('x')], [], [line('y')]);
  expect(ways([choice('q1', [line('a'), inner], [line('b')]), line('n')])).toMatchObject({
    x: 'n',
    y: 'n',
    q2: 'n',
    b: 'n',
    q1: 'n',
    n: null,
  });
});

it('leads breaks out of their own loop, wherever they stand', () => {
  const leave = choice('q', [line('a'), breakOut('out')], [line('b')]);
  const inner = loop('inner', breakOut('innerOut'), line('unreached'));
  expect(ways([loop('outer', leave, inner, line('end')), line('n')])).toMatchObject({
    out: 'n',
    b: 'inner',
    innerOut: 'end',
    inner: 'end',
    end: 'n',
    outer: 'n',
  });
  // A loop that ends an option is left to where the option leads.
  expect(ways([choice('q', [loop('w', breakOut('out'))]), line('n')])).toMatchObject({ w: 'n', out: 'n' });
  expect(ways([breakOut('alone'), line('n')])).toMatchObject({ alone: null });
});

it('leads nobody back into a loop', () => {
  const nodes = [loop('w', line('a'), choice('q', [line('x')])), line('n')];
  expect(shown(nodes)).toEqual(['w']);
  expect(shown(nodes.slice(0, 1))).toEqual(['a', 'x', 'w']);
});

it('names the branch without any option node as the one before', () => {
  const links = analyse([choice('q', [], []), line('a'), line('b'), choice('r', [line('x')]), line('c')]);
  expect(['a', 'b', 'c'].map(sid => links.getValue(sid)!.selection)).toEqual(['q', 'q', null]);
});
