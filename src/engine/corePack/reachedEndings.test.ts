import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Stage } from '../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../tests/kit/views/bareStage';
import { environment, type PackagedWork } from '../config/environment';
import { SALInterface } from '../sal/SALInterface';
import { ProjectMgr } from './data/ProjectMgr';
import { getEndChapters, saveEndChapterIdToLocal } from './reachedEndings';

const { work } = environment;
let stage: Stage;

beforeEach(async () => {
  stage = await openBareStage();
});

afterEach(() => {
  goTo('0');
  closeBareStage(stage);
});

function goTo(project_id: string, more: Partial<PackagedWork> = {}): void {
  ProjectMgr.projectId = project_id;
  environment.work = { ...work, project_id, ...more };
}

function reached(): string[] {
  let list: string[] = [];
  getEndChapters(ids => {
    list = ids;
  });
  return list;
}

it('endings are kept once each, in order', () => {
  expect(reached()).toEqual([]);
  const done = vi.fn();
  for (const id of ['b', 'a', 'b']) saveEndChapterIdToLocal(id, done);
  saveEndChapterIdToLocal('c');
  expect([reached(), done.mock.calls.length]).toEqual([['b', 'a', 'c'], 3]);
});

it('are all kept by a host that takes its time', () => {
  const waiting: (() => void)[] = [];
  const later =
    (run: (...values: unknown[]) => void) =>
    (...values: unknown[]) =>
      void waiting.push(() => run(...values));
  vi.stubGlobal('SAL_setStorage', later(stage.host.api.SAL_setStorage as never));
  vi.stubGlobal('SAL_getStorage', later(stage.host.api.SAL_getStorage as never));
  const found = vi.fn();
  saveEndChapterIdToLocal('b');
  saveEndChapterIdToLocal('a');
  getEndChapters(found);
  while (waiting.length > 0) waiting.shift()!();
  vi.unstubAllGlobals();
  expect(found.mock.calls).toEqual([[['b', 'a']]]);
});

it("begin anew when what is stored can't be read", () => {
  for (const text of ['[1', '{"a":1}']) {
    SALInterface.SAL_setStorage('ending_chapter', text);
    expect(reached()).toEqual([]);
  }
});

it('are counted by each work for itself, from what all works counted before; hosts still find them all', () => {
  SALInterface.SAL_setStorage('ending_chapter', '[1]');
  goTo('1');
  for (const id of ['1', '2']) saveEndChapterIdToLocal(id);
  goTo('8');
  expect(reached()).toEqual(['1']);
  saveEndChapterIdToLocal('3');
  goTo('9', { hasNewNumber: true });
  expect(reached()).toEqual([]);
  saveEndChapterIdToLocal('2');
  const lists = ['1', '8', '9'].map(id => {
    goTo(id);
    return reached();
  });
  expect(lists).toEqual([['1', '2'], ['1', '3'], ['2']]);
  const told = vi.fn();
  SALInterface.SAL_getStorage('ending_chapter', told);
  expect(told).toHaveBeenCalledWith('[1,"2","3"]');
});
