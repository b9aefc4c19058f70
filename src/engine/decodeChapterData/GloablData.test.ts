import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { chapter, line, openStory } from '../../../tests/kit/decodedChapters';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { CoreType } from '../config/CoreType';
import { NqCommon } from '../sal/NqCommon';
import type { GloablData, SnapshotList } from './GloablData';

const main = chapter('main', CoreType.HALFCORE, [line('a')]);
const side = chapter('side', CoreType.CHATCORE, [line('s')], 3);
let store: GloablData;

beforeEach(() => {
  store = openStory(main, side);
});

afterEach(() => {
  fakeUpper({ scriptDataMgr: undefined });
});

describe('the snapshots', () => {
  const valuesOf = (name: string): object => ({ of: name });
  /** Groups as texts: a star marks a choice. */
  const groupsOf = (list: SnapshotList) =>
    list.map(group => group.map(({ sid, isDiff }) => sid + (isDiff ? '*' : '')).join());
  const listOf = (...groups: string[]): SnapshotList =>
    groups.map(group =>
      group.split(',').flatMap(name => {
        if (!name) return [];
        const entry = { sid: name[0], value: valuesOf(name) };
        return name.endsWith('*') ? { ...entry, isDiff: true } : entry;
      }),
    );

  it.each([
    { before: [], push: 'e', after: ['e'] },
    { before: ['a,b*', 'c,d*', ''], push: 'e', after: ['d*', 'e'] },
    { before: ['a,b*', 'c,d*', ''], push: 'f*', after: ['c', 'f*'] },
    { before: ['a*', '', 'b'], push: 'c', after: ['a*', '', 'c'] },
    { before: ['a*,b'], push: 'a', after: ['a*,b'] },
  ])('$before and $push leave $after', ({ before, push, after }) => {
    store.restoreAllDataStore(JSON.stringify(listOf(...before)));
    store.pushDataStoreById(push[0], valuesOf('new'), null, push.endsWith('*'));
    expect(groupsOf(store._allDataStore)).toEqual(after);
    expect(store.getDataStoreBySid(push[0])).toMatchObject({ of: 'new', isShowSceneBtn: false });
  });

  it('adds to a copy for a save and leaves its own list alone', () => {
    store.restoreAllDataStore(listOf('a,b*'));
    NqCommon.isShowSceneButton = true;
    const copy = store.cloneCurAllDataStore('c', valuesOf('c'));
    NqCommon.isShowSceneButton = false;
    expect(groupsOf(copy)).toEqual(['a,b*,c']);
    expect(copy[0][2].value.isShowSceneBtn).toBe(true);
    expect(groupsOf(store._allDataStore)).toEqual(['a,b*']);
  });

  it('are found in the chapter being read, as copies', () => {
    store.restoreAllDataStore(listOf('a', 'b'));
    expect(store.getDataStoreBySid('a')).toBeNull();
    (store.getDataStoreBySid('b') as { of: string }).of = 'changed';
    expect(store.getDataStoreBySid('b')).toEqual({ of: 'b' });
  });
});

describe('the chapters at hand', () => {
  it('are loaded once, and one that fails is asked for again', async () => {
    const load = vi.fn(async (id: string) => {
      if (id === 'lost') throw new Error('no connection');
      return chapter(id, CoreType.HALFCORE, []);
    });
    fakeUpper({ scriptDataMgr: { getChapterDataById: load } });
    const all = (ids: string[]) =>
      new Promise<unknown[]>(done => store.addChapterDetial(ids, (...args) => done(args)));

    expect(await all([])).toEqual([]);
    expect(await all(['main', 'new', 'lost'])).toEqual([]);
    expect(await all(['new', 'lost'])).toEqual([]);
    expect(load.mock.calls.flat()).toEqual(['new', 'lost', 'lost']);

    const one = vi.fn();
    store.addChapterDetial('main', one);
    expect(one).toHaveBeenCalledWith(main);
  });

  it('go with the reader, but child chapters stay', () => {
    store.addDetailForDic(chapter('other', CoreType.HALFCORE, []));
    store._wayKey = [{ chapterId: 'main', value: [] }];
    store.oldStartId = 'a';
    store.rebackTitle();
    expect(store.chapterDetailDic.keys).toEqual(['side']);
    expect(store).toMatchObject({ _wayKey: [], _allDataStore: [], oldStartId: null });
  });

  it('have no decoder for an unknown mode or a missing chapter', () => {
    expect(store.createAnalySisActuator(chapter('x', 7, [line('a')]))).toBeNull();
    expect(store.getAnalySisActuatorById('missing')).toBeNull();
    expect(store.getAnalySisActuatorById('main')).toMatchObject({ coreType: CoreType.HALFCORE });
  });
});
