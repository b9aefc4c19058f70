import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { chapter, choice, jumpTo, line } from '../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { StoryReader } from '../../../../tests/kit/StoryReader';
import { AssertCode } from '../../assert/AssertCode';
import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import { CoreMgrFun } from '../CoreMgrFun';
import { CoreObserver } from '../CoreObserver';
import { DataObserver } from '../data/DataObserver';
import { LoadWorkFile } from '../file/LoadWorkFile';
import { SaveLoad } from '../SaveLoad/SaveLoad';
import { RoleStoreRestoreData } from './RoleStoreRestoreData';

let reader: StoryReader;
let menu: DataObserver;
let opened: unknown[];
let ended: unknown[][];
const { customFunc } = upper;

const NORMAL = { type: 1 };
const chapters = [
  chapter('main', [line('one'), line('two'), line('three', jumpTo(['end']))]),
  chapter('end', [line('the end')], NORMAL),
  chapter('short', [line('fox')], { type: 2 }),
  chapter('long', [line('owl', jumpTo(['nest'])), line('owl again')], NORMAL),
  chapter('nest', [line('egg')], NORMAL),
  chapter('last', [line('hen', jumpTo(['nest']))], NORMAL),
  chapter('asking', [choice({ Fly: [line('flown')] }, jumpTo(['nest']))], NORMAL),
  chapter('linked', [line('cat', jumpTo(['child'], { is_plotIndependent: 1 })), line('cat again')], NORMAL),
  chapter('closing', [line('pup', jumpTo(['child'], { is_plotIndependent: 1 }))], NORMAL),
  chapter('apart', [line('dog', jumpTo(['child'])), line('dog again')], NORMAL),
  chapter('child', [line('kitten')], { type: 3 }),
];

beforeEach(async () => {
  reader = await StoryReader.open(...chapters);
  menu = new DataObserver();
  opened = [];
  ended = [];
  fakeUpper({ customFunc: { observe: menu, openType: page => void opened.push(page) } });
  vi.spyOn(CoreMgrFun, 'uploadEnd').mockImplementation((...ending) => void ended.push(ending));
  await reader.start();
  await reader.next();
});

afterEach(() => {
  RoleStoreRestoreData.instance.dispose();
  fakeUpper({ customFunc: customFunc });
  vi.restoreAllMocks();
  reader.close();
});

/** What the page of a role does. */
async function openStory(chapterId: string, roleId = '7'): Promise<void> {
  RoleStoreRestoreData.instance.start();
  RoleStoreRestoreData.instance.addMainStory(roleId);
  CoreObserver.instance.dispachChangerChange(chapterId);
  await reader.stage.wait(2000);
}

async function load(saved: string): Promise<void> {
  const core = await SaveLoad.instance.restoreToData(JSON.parse(saved), CoreMgrFun.getGameView());
  CoreMgrFun.setCurrentCore(core);
  await reader.settle();
}

/** Reads until the main story is back. */
async function readBack(): Promise<string[]> {
  const seen: string[] = [];
  while (opened.length === 0 && seen.length < 9) {
    seen.push(reader.sees);
    await reader.next();
    await reader.stage.wait(2000);
  }
  return seen;
}

describe('the side story of a role', () => {
  it.each([
    ['short', ['fox']],
    ['long', ['owl', 'egg', 'owl again']],
    ['last', ['hen', 'egg']],
    ['linked', ['cat', 'kitten', 'cat again']],
    ['closing', ['pup', 'kitten']],
    ['apart', ['dog', 'kitten', 'dog again']],
  ])('%s returns to where it was opened', async (chapterId, story) => {
    await openStory(chapterId);
    expect(await readBack()).toEqual(story);
    expect([reader.core.chapterId, reader.sees, opened]).toEqual([
      'main',
      'two',
      [{ type: 'showRoleStore', data: { roleId: '7' } }],
    ]);
    expect(await reader.readOn()).toEqual(['two', 'three', 'the end']);
    expect(ended.map(([ending]) => ending)).toEqual(chapterId === 'short' ? ['short'] : []);
  });

  it('leads back to a choice as often as its jump is taken', async () => {
    await openStory('asking');
    expect([await readBack(), opened]).toEqual([
      Array.from({ length: 9 }, (_, at) => (at % 2 ? 'egg' : 'Fly')),
      [],
    ]);
  });

  it('returns to the story from which it was opened, and no further', async () => {
    await openStory('long');
    await openStory('short', '8');
    expect(await readBack()).toEqual(['fox']);
    expect([reader.sees, opened]).toEqual(['owl', [{ type: 'showRoleStore', data: { roleId: '8' } }]]);
  });

  it.each([
    ['in a later run', 'long-1', ['egg', 'owl again']],
    ['when the line is gone at which a chapter was left', 'gone', ['egg', 'owl', 'egg', 'owl again']],
  ])('returns %s, too', async (_when, sid, story) => {
    await openStory('long');
    await reader.next();
    await reader.stage.wait(2000);
    const saved = JSON.stringify(SaveLoad.instance.getCurrentData(reader.core));
    RoleStoreRestoreData.instance.dispose();
    reader.forget();
    await load(saved.replaceAll('long-1', sid));
    expect(await readBack()).toEqual(story);
    expect(reader.sees).toBe('two');
  });

  it('is over once the reader loads a save of the main story', async () => {
    const saved = JSON.stringify(SaveLoad.instance.getCurrentData(reader.core));
    await openStory('long');
    await load(saved);
    NqCommon.isUseFadeScenceAni = false;
    expect(await reader.readOn()).toEqual(['two', 'three', 'the end']);
    expect([opened, RoleStoreRestoreData.instance.save()]).toEqual([[], null]);
  });

  it('returns without a curtain until the menu closes, or the work starts over', async () => {
    await openStory('short');
    expect(NqCommon.isUseFadeScenceAni).toBe(true);
    await readBack();
    expect(NqCommon.isUseFadeScenceAni).toBe(false);
    menu.notice('close_all');
    expect(NqCommon.isUseFadeScenceAni).toBe(true);
    await openStory('short');
    opened = [];
    await readBack();
    expect(NqCommon.isUseFadeScenceAni).toBe(false);
    RoleStoreRestoreData.instance.dispose();
    expect(NqCommon.isUseFadeScenceAni).toBe(true);
  });

  it('starts the work over when the way back is gone', async () => {
    const toasts: string[] = [];
    CoreObserver.instance.watchToast(text => toasts.push(text));
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    await openStory('short');
    const { getChapterData } = LoadWorkFile.instance;
    LoadWorkFile.instance.getChapterData = async id => {
      if (toasts.length === 0) throw AssertCode.SAVE_DATA_CHAPTERID_ILLEGAL;
      return getChapterData(id);
    };
    await reader.next();
    await reader.stage.wait(2000);
    expect([toasts, reader.sees]).toEqual([['书签信息异常,已为您重新开始。'], 'one']);
    warn.mockRestore();
  });
});
