import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { freshStore } from '../../../../../tests/kit/freshStore';
import { CoreObserver } from '../../CoreObserver';
import type { DataStore } from '../../data/DataStore';
import type { BaseCore } from '../BaseCore';
import { CompareIf } from './CompareIf';

let store: DataStore;
const noticeAutoSave = vi.fn();

beforeEach(() => {
  ({ store } = freshStore());
});
afterEach(() => {
  noticeAutoSave.mockClear();
  vi.unstubAllGlobals();
});

const isRich = { type: 5, var_operate: { c_type: 1, c_value: 1 }, var_operated: { c_type: 4, c_value: 10 } };

function fork(conditions: object[]) {
  const data = [{ conditions, sequence_list: [] }, { sequence_list: [] }];
  return new CompareIf({ code: 130, argv: { data } }, { noticeAutoSave } as unknown as BaseCore);
}

it('takes its branch in the frame in which it starts, each time anew', () => {
  const command = fork([isRich]);
  const branches: number[] = [];
  command.observer!.watch('eventfinish', branch => branches.push(branch));
  for (const gold of [11, 3]) {
    store.setValue('var', 1, gold);
    command.finish = false;
    command.init();
    command.update();
    command.update();
  }
  expect([branches, command.selectIndex]).toEqual([[0, 1], 1]);
  expect(noticeAutoSave).toHaveBeenCalledTimes(2);
  command.dispose();
  command.finish = true;
  expect(branches.length).toBe(2);
});

it('takes the first branch without conditions, and the second when it cannot read them', () => {
  const unreadable = { ...isRich, var_operated: { c_type: 4, c_value: 'ten' } };
  const taken = [[], [unreadable]].map(conditions => {
    const command = fork(conditions);
    command.init();
    command.update();
    return command.selectIndex;
  });
  expect(taken).toEqual([0, 1]);
});

it('tells where flowers are given when it asks for them on either side', () => {
  const toast = vi.spyOn(CoreObserver.instance, 'toast').mockImplementation(() => {});
  const flowers = { c_type: 25 };
  fork([isRich]).init();
  expect(toast).not.toHaveBeenCalled();
  fork([{ ...isRich, var_operate: flowers }]).init();
  fork([isRich, { ...isRich, var_operated: flowers }]).init();
  expect(toast.mock.calls).toEqual(Array(2).fill(['请在Pelora平台使用鲜花', 800, 'center']));
  toast.mockRestore();
});
