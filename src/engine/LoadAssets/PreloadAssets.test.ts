import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../codec/ScriptCode';
import { chapter, choice, command, jumpTo, line, loop, type Node, node } from '../../../tests/kit/chapters';
import { fakeHost } from '../../../tests/kit/fakeHost';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { Dictionary } from '../../lib/Dictionary';
import type { BaseCore } from '../corePack/core/BaseCore';
import { BaseEvent } from '../corePack/core/cmdEvent/BaseEvent';
import { commandRegistry } from '../corePack/core/cmdEvent/commandRegistry';
import type { CmdSquecence } from '../corePack/createScript/CmdSquecence';
import type { ChapterDetail, CommandRecord } from '../corePack/createScript/chapterScript';
import { DecodeData, firstIdOf } from '../corePack/createScript/DecodeData';
import type { LinkBase } from '../corePack/createScript/LinkBase';
import { DataObserver } from '../corePack/data/DataObserver';
import { ChapterInfoList } from '../corePack/file/ChapterInfoList';
import { PreloadAssets } from './PreloadAssets';
import { ResMgr } from './ResMgr';

/** A command that needs the picture which its arguments name. */
class Plain extends BaseEvent {
  observer = new DataObserver();

  constructor(record: CommandRecord, core?: BaseCore | null) {
    super(record, core);
    const picture = this.argv.res_id ?? this.argv.text;
    if (picture && picture !== '#>')
      this.pushAssets(core?.coreType ? `${picture}@${core.coreType}` : picture);
  }
}

class JumpList extends Plain {
  readonly data = this.argv.data.map((entry: { sequence_list: CommandRecord[] }) => ({
    chapterId: entry.sequence_list[0].argv.id,
  }));
}

const registered = new Map(commandRegistry);
let core: BaseCore;
/** Reports of the host's loads that are under way. */
let loads: (() => void)[];

beforeEach(() => {
  for (const code of Object.values(ScriptCode)) commandRegistry.set(code, Plain);
  commandRegistry.set(ScriptCode.SWITCH_CHAPTER_LIST, JumpList as unknown as typeof BaseEvent);
  loads = [];
  fakeHost({ SAL_preload: (_canvas, _urls, report) => void loads.push(() => report?.(1)) });
});

afterEach(() => {
  PreloadAssets.instance.rebackTitle();
  ChapterInfoList.instance.dispose();
  fakeUpper({ loadWorkFile: undefined });
  commandRegistry.clear();
  for (const [code, each] of registered) commandRegistry.set(code, each);
  vi.unstubAllGlobals();
});

function open(nodes: Node[], chapterType = 0): void {
  const sqList = new Dictionary<CmdSquecence>();
  const linkDic = new Dictionary<LinkBase>();
  const tables = {
    sqList,
    linkDic,
    chapterType,
    firstId: firstIdOf('c'),
    getCmd: (sid: string) => sqList.getValue(sid),
    getLinkSId: (sid: string) => linkDic.getValue(sid),
    makeSquecenceListEx: (...rest: unknown[]) =>
      (DecodeData.link as (...all: unknown[]) => void)(tables, ...rest),
  };
  core = tables as unknown as BaseCore;
  DecodeData.decode(chapter('c', nodes), core);
}

const start = (sid?: string) => PreloadAssets.instance.start(sid, core);
const next = (sid: string) => PreloadAssets.instance.next(sid);
const held = () => ResMgr.instance.resources.keys.join(' ');
const lines = (from: number, to: number, name = '') =>
  Array.from({ length: to - from + 1 }, (_, at) => `${name}${from + at}`);
const text = (from: number, to: number, name = '') => lines(from, to, name).join(' ');
const script = (from: number, to: number, name = '') => lines(from, to, name).map(each => line(each));

function finishLoads(): void {
  for (const report of loads.splice(0)) report();
}

function addChapter(id: string, music: string, mode = 3): void {
  const record = { chapter_id: id, chapter_name: id, chapter_type: 1, chapter_bg_music: music };
  ChapterInfoList.instance.addChapterDetail({ ...record, chapter_expression: { s_id: mode } });
}

it('keeps ten steps ahead of the reader, and gives back what lies behind', () => {
  open(script(1, 30));
  start();
  expect(held()).toBe(text(1, 10));
  next('c-1');
  next('c-2');
  expect(held()).toBe(text(3, 12));
  next('c-2');
  next('unknown');
  expect(held()).toBe(text(3, 12));
  start('c-9');
  expect(held()).toBe(text(9, 18));
});

it('a picture that a step behind and one ahead share is never given back in between', () => {
  const shared = [line('1'), ...script(2, 10), line('1'), line('12')];
  open(shared);
  start();
  loads = [];
  next('c-1');
  expect(held()).toBe(text(1, 10));
  expect(ResMgr.instance.getRes('1')?.useCount).toBe(1);
});

it('what an unseen node needs comes with the next step', () => {
  open([node(command(ScriptCode.SHOW_ASIDE, { text: '#>' }), command(201, { res_id: 'bg' })), line('1')]);
  start();
  expect(held()).toBe('bg 1');
  next('c-2');
  expect(held()).toBe('');
});

it('follows every option and one step behind the choice, then the option that was taken', () => {
  const options = { a: script(1, 9, 'a'), b: script(1, 9, 'b'), none: [] };
  open([line('1'), choice(options), ...script(3, 9)]);
  start();
  expect(held()).toBe(`1 3 ${text(1, 6, 'a')} ${text(1, 6, 'b')}`);
  const menu = core.getCmd('c-2')?.core?.[0] as Plain;
  menu.observer.notice('eventfinish', 1);
  expect(held()).toBe(`3 ${text(1, 9, 'b')}`);
  menu.observer.notice('eventfinish', 0);
  expect(held()).toBe(`3 ${text(1, 9, 'b')}`);
});

it('an option without nodes leads behind the choice; a second choice waits for the first', () => {
  const second = choice({ c: [line('c')] });
  open([choice({ a: [line('a')], none: [] }), line('2'), second, line('4')]);
  start();
  expect(held()).toBe('2 a');
  const menu = core.getCmd('c-1')?.core?.[0] as Plain;
  menu.observer.notice('eventfinish', 1);
  expect(held()).toBe('2 4 c');
});

it('a choice that leads back to itself is followed once for each answer', () => {
  open([loop('endless', [choice({ again: [], more: [line('more')] })]), line('out')]);
  start();
  const menu = core.getCmd('c-2')?.core?.[0] as Plain;
  const analysis = vi.spyOn(PreloadAssets.instance, 'analysisNextSid');
  for (const answer of [0, 0, 1]) menu.observer.notice('eventfinish', answer);
  expect(analysis).toHaveBeenCalledTimes(3);
  analysis.mockRestore();
});

it('goes through a loop and out of it', () => {
  open([line('1'), loop('endless', [line('in'), line('end')]), line('out')]);
  start();
  expect(held()).toBe('1 in end out');
  open([loop('endless', [line('in'), line('end')])]);
  start();
  expect(held()).toBe('in end');
});

it('a child chapter adds to what its parent needs', () => {
  open([line('parent')]);
  start();
  open([line('child')], 3);
  start();
  expect(held()).toBe('parent child');
});

it('loads the first steps behind a jump in the size of their mode, with the chapter’s music', async () => {
  const scripts: Record<string, ChapterDetail> = {
    x: chapter('x', script(1, 9, 'x')),
    y: chapter('y', [line('y1'), choice({ more: [line('far')] }), line('y3')]),
  };
  const untouched = structuredClone(scripts);
  addChapter('x', 'song');
  addChapter('y', '', 4);
  fakeUpper({ loadWorkFile: { readStartSwitches() {}, getChapterData: async id => scripts[id!] } });
  open([line('1', jumpTo(['x', 'y']))]);
  start();
  expect(held()).toBe('1 x y');
  finishLoads();
  await vi.waitFor(() => expect(held()).toContain('y1'));
  expect(held()).toBe(`1 x y song@3 ${lines(1, 6, 'x').join('@3 ')}@3 y1@4`);
  expect(scripts).toEqual(untouched);
});

it('the return to the title gives everything back', () => {
  open([choice({ a: [line('a')] }), line('2')]);
  start();
  PreloadAssets.instance.rebackTitle();
  const menu = core.getCmd('c-1')?.core?.[0] as Plain;
  menu.observer.notice('eventfinish', 0);
  expect(held()).toBe('');
});
