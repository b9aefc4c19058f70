import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../tests/kit/coloredPicture';
import { fakeUpper } from '../../../tests/kit/fakeUpper';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { Sensors } from '../../utils/Sensors';
import { DataStore } from '../corePack/data/DataStore';
import { NqCommon } from '../sal/NqCommon';
import { LAdaptText } from './LAdaptText';
import { LCanvas } from './LCanvas';
import { PublicWatch } from './PublicWatch';
import { TermIntroductionList } from './TermIntroductionList';
import { TermModel } from './TermModel';

const LONG = '冬之宫廷每百年开一次门。'.repeat(4);
const TERMS = [
  { index: 0, term_name: '霜冠', term_content: '冰做的冠。', term_simple_content: '冠', term_first_show: 1 },
  {
    index: 1,
    term_name: '一个特别特别长的名字',
    term_content: '',
    term_simple_content: LONG,
    term_first_show: 1,
  },
  { index: 2, term_name: '雪人', term_content: `${LONG.repeat(8)}末`, term_first_show: 1 },
  { index: 3, term_name: '狐', term_content: '狐' },
];

let stage: Stage;
let root: LCanvas;
let uploaded: unknown[];

async function open(files: Record<string, Uint8Array>): Promise<void> {
  stage = await openStage({ files });
  root = new LCanvas('stage', 1080, 1920);
  uploaded = [];
  vi.spyOn(Sensors.instance, 'uploadTerm').mockImplementation(({ term_name, is_open, event_duration }) => {
    uploaded.push([term_name, is_open, Math.floor(event_duration / 100) * 100]);
  });
  vi.spyOn(console, 'log').mockImplementation(() => {});
  DataStore.instance.init({ term_list: TERMS });
  fakeUpper({ scriptDataMgr: { CURRENT_PLAT: 1, PLAT_SUPERVIEW: 1 } });
  root.addChild(TermModel.instance);
}

beforeEach(() =>
  open({
    'card.png': coloredPicture('#235', 740, 242),
    'panel.png': coloredPicture('#fff', 60, 60),
    'close.png': coloredPicture('#ccc', 80, 80),
    'mask-back.png': coloredPicture('#000', 40, 40),
  }),
);
function close(): void {
  TermModel.instance.dispose();
  root.dispose();
  stage.close();
  vi.restoreAllMocks();
}
afterEach(() => {
  close();
  fakeUpper({ scriptDataMgr: undefined });
  NqCommon.bAutoPlayStory = false;
});

const ask = (index: number | string) => PublicWatch.instance.observe.notice('showTermModal', index);

describe('the window of a term', () => {
  it('opens as soon as it can, stops auto-play and gives it back', async () => {
    NqCommon.bAutoPlayStory = true;
    // A new window, whose pictures are still on their way.
    TermModel.instance.dispose();
    root.addChild(TermModel.instance);
    ask(0);
    expect(stage.texts()).toEqual([]);
    await stage.frames(2);
    expect([stage.texts(), NqCommon.bAutoPlayStory]).toEqual([['霜冠', '冰做的冠。'], false]);
    await stage.wait(1000);
    // Beside the panel.
    await stage.tap(540, 100);
    expect([stage.texts(), NqCommon.bAutoPlayStory]).toEqual([[], true]);
    expect(uploaded).toEqual([['霜冠', 1, 1000]]);
  });

  it('shows a short explanation for want of a full one, and cuts a long name', async () => {
    ask(1);
    await stage.frames(2);
    expect(stage.texts()[0]).toBe('一个特别特...');
    expect(stage.sees(LONG)).toBe(true);
    ask('close');
    expect([stage.texts(), uploaded]).toEqual([[], []]);
  });

  it('scrolls an explanation that is too long for the highest panel', async () => {
    await stage.frames(2);
    ask(2);
    await stage.frames();
    expect([stage.sees('冬之宫廷'), stage.sees('末')]).toEqual([true, false]);
    await stage.press(540, 1100);
    for (const y of [1000, 900, 800]) await stage.move(540, y);
    await stage.release(540, 800);
    expect(stage.sees('末')).toBe(true);
  });

  it('does nothing for a term that the work lacks', async () => {
    await stage.frames(2);
    NqCommon.bAutoPlayStory = true;
    ask(9);
    expect([stage.texts(), NqCommon.bAutoPlayStory]).toEqual([[], true]);
  });
});

it('the window opens without its pictures too', async () => {
  close();
  await open({});
  ask(0);
  await stage.frames(2);
  expect(stage.texts()).toEqual(['霜冠', '冰做的冠。']);
});

it('a term that is read is unlocked once, until the story begins anew or a save is read', () => {
  const model = TermModel.instance;
  for (const index of [3, 0, 3, 7]) DataStore.instance.getValue(DataStore.TERM, index);
  expect([model.lockedTermArr, uploaded]).toEqual([[3, 0], [['狐', 0, 3000]]]);
  model.restore([1]);
  expect(model.lockedTermArr).toEqual([1]);
  model.restore();
  DataStore.instance.getValue(DataStore.TERM, 0);
  PublicWatch.instance.observe.notice('destroyTermModal');
  expect(model.lockedTermArr).toEqual([]);
});

describe('cards of new terms', () => {
  let queue: TermIntroductionList;
  const textWith = (...terms: number[]) => {
    const text = new LAdaptText(terms.map(index => `#t[{"text":"词","index":${index}}]`).join(''));
    text.anasylseText();
    return text;
  };
  /** The names on the cards that can be seen, from the top. */
  const names = () => stage.texts().filter(text => ['霜冠', '雪人', '一个特...'].includes(text));

  beforeEach(() => {
    queue = new TermIntroductionList();
    root.addChild(queue);
  });

  it('come one after another, the newest below, and leave', async () => {
    queue.add(textWith(0, 2, 0, 3));
    await stage.wait(500);
    expect(names()).toEqual(['霜冠']);
    await stage.wait(1000);
    expect(names()).toEqual(['霜冠', '雪人']);
    stage.picture('term-cards.png');
    await stage.wait(4000);
    expect(names()).toEqual([]);
  });

  it('come once for each term, and not for terms that were known before', async () => {
    const text = textWith(0);
    expect(queue.checkHasShowTerm(text)).toBe(true);
    queue.add(text);
    expect(queue.checkHasShowTerm(text)).toBe(false);
    queue.add(text);
    expect(queue.termIntroductionArr).toHaveLength(1);
    const next = new TermIntroductionList();
    next.add(text);
    expect(next.termIntroductionArr).toHaveLength(0);
  });

  it('are dropped in quick skip', async () => {
    queue.add(textWith(0, 2));
    NqCommon.isQuickSkip = true;
    await stage.frames(3);
    NqCommon.isQuickSkip = false;
    await stage.wait(500);
    expect([names(), queue.termIntroductionArr]).toEqual([[], []]);
  });

  it.each([
    ['top', 0.6 - 242 / 1920],
    ['bottom', 0.6],
  ])('stand with the other edge at a place given as "%s"', async (position, y) => {
    queue.add(textWith(0), { y: 0.6, position });
    await stage.wait(500);
    expect(queue.childArr[0]!.y).toBeCloseTo(y, 5);
    queue.disposeAllTermInteroduction();
    expect(names()).toEqual([]);
  });
});
