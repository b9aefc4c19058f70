/*
 * Checks how values, strings, the log and the galleries are written, read back and joined, against
 * a fresh stage for each case. Uploads to the stubbed cloud succeed at once, while a download
 * stays open until the case calls cloud.answer, so a case decides what happens before the answer
 * comes. What reached the device is read back from storage as text. Where a case turns on timing,
 * it waits on the stage for a delayed write or calls flushExData to have it done within the call.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { bareGame } from '../../tests/kit/game/bareGame';
import { openStage, type Stage } from '../../tests/kit/Stage';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { Reader } from '../runtime/Reader';
import type { CloudAnswer } from '../services/CloudProxy';
import { DGameString } from './DGameString';
import { DGameVariables } from './DGameVariables';
import { saveOther } from './saveOther';
import { saveReplay } from './saveReplay';
import { commonOf, joined, keptValuesOf, valuesOf } from './valueText';

let stage: Stage;
let cloud: { answer?: (answer: CloudAnswer) => void; sent: string[] };
/**
 * Works only while storage answers within the call; a later answer would leave the result
 * undefined.
 */
const stored = (key: string) => {
  let text: string | null | undefined;
  host.SAL_getStorage(key, found => {
    text = found;
  });
  return text;
};

beforeEach(async () => {
  stage = await openStage();
  cloud = { sent: [] };
  const cloudProxy = {
    // Holds just the newest callback, so a case that needs the answer to an earlier load has to
    // take it before the next load starts.
    downSaveExData: (_: string, callback: (answer: CloudAnswer) => void) => {
      cloud.answer = callback;
    },
    upSaveExData: (_: string, text: string, callback: (answer: CloudAnswer) => void) => {
      cloud.sent.push(text);
      callback({ status: 1 });
    },
  };
  bareGame(stage, { rt: { cloudProxy } });
  const data = GloableData.getInstance();
  data.savekey = 'save7';
  data.userData = { platform: 'web', isLogin: true } as never;
  data.reader = new Reader(7);
});
afterEach(() => stage.close());

const textOf = (values: DGameVariables) => {
  const list: (number | string)[] = [];
  values.saveData(list);
  return list.join('|');
};

describe('values', () => {
  it('are whole numbers within their range, and come back from their text', () => {
    const values = new DGameVariables(0);
    // -3.9 loses its fraction and '10 oil' gives 10. 9999 is already outside, since places end at
    // 9998. The 0 at place 3 counts as not set, which leaves two pairs in the text, ordered by
    // place.
    for (const [id, value] of [
      [7, -3.9],
      ['5', '10 oil'],
      [3, 0],
      [9999, 5],
      [-1, 5],
      ['x', 5],
      [4, 'none'],
    ] as const) {
      values.setVar(id, value);
    }
    expect(textOf(values)).toBe('2|5|10|7|-3');
    expect([9999, -1, 'x', '', 4].map(id => values.getVar(id))).toEqual([0, 0, 0, 0, 0]);
    const loaded = new DGameVariables(0);
    // Set beforehand to show that loading replaces what was there: place 1 has to read 0
    // afterwards.
    loaded.setVar(1, 1);
    loaded.loadData('2|5|10|7|-3|'.split('|'));
    expect([1, 5, 7].map(id => loaded.getVar(id))).toEqual([0, 10, -3]);
    loaded.loadData(['']);
    expect(textOf(loaded)).toBe('0');
  });

  it('are kept once for several changes, here and in the cloud', async () => {
    const values = new DGameVariables(1);
    const write = vi.spyOn(host, 'SAL_setStorage');
    for (const value of [1, 2, 3]) {
      values.setVar(0, value);
      values.saveExData();
      await stage.wait(50);
    }
    // 150 ms after the first save, and 50 ms after the last, nothing may be written yet.
    expect(stored('save7varsEx')).toBeFalsy();
    await stage.wait(200);
    expect(stored('save7varsEx')).toMatch(/^varsEx=1\|0\|3\|#time=\d+#limit=1#new=true#platform=web$/);
    expect(cloud.sent).toEqual([stored('save7varsEx')]);
    write.mockRestore();
  });

  it('that wait to be kept are kept before another reader comes', () => {
    const values = new DGameVariables(1);
    values.setVar(0, 4);
    values.saveExData();
    values.flushExData();
    expect(stored('save7varsEx')).toContain('1|0|4|');
  });

  // Without a time a bare "#" still follows, because keptValuesOf takes a text that has none for
  // damaged and returns empty fields.
  const text = (value: number, time?: number) => `varsEx=1|0|${value}|${time ? `#time=${time}` : '#'}`;
  it.each([
    ['the later one', text(1, 200), text(2, 100), 1],
    ["the cloud's when both are as old", text(1, 100), text(2, 100), 2],
    ['the one with a time', text(1), text(2, 100), 2],
    ["the device's alone", text(1), '', 1],
    ["the cloud's when the other is damaged", 'varsEx=1|0|1|', text(2), 2],
  ])('of two copies are %s', (_, local, remote, expected) => {
    const [device, cloud] = [local, remote].map(keptValuesOf);
    // With times 200 and 100 the device is ahead, so the common value is the cloud's 2; the cloud
    // then counts as unchanged and the device's 1 stands. With equal times the device's own 1 is
    // the common value, and the cloud's 2 wins as the change.
    expect(joined(valuesOf(device), valuesOf(cloud), commonOf(device, cloud)).get(0)).toBe(expected);
  });

  it('are there at once; what the story changes meanwhile outlives the answer of the cloud', () => {
    host.SAL_setStorage('save7varsEx', text(1, 100));
    const values = new DGameVariables(1);
    const done = vi.fn();
    values.loadExData(done);
    expect(values.getVar(0)).toBe(1);
    values.setVar(3, 8);
    // Place 0 was 1 on the device and is unchanged there, so the cloud's 2 replaces it; place 3 is
    // unknown to the cloud and keeps its 8.
    cloud.answer?.({ status: 1, data: text(2, 200) });
    expect([values.getVar(0), values.getVar(3), done.mock.calls.length]).toEqual([2, 8, 1]);
  });

  it('go to the cloud only when its own are known', async () => {
    const values = new DGameVariables(1);
    values.loadExData();
    values.setVar(3, 8);
    values.saveExData();
    values.flushExData();
    // Until the cloud has answered, the save stays on the device, and its empty shared list
    // records that nothing in it is known elsewhere. The answer then leads to one upload that
    // holds both sides.
    expect([stored('save7varsEx'), cloud.sent]).toEqual([
      expect.stringMatching(/^varsEx=1\|3\|8\|#.*#shared=0\|$/),
      [],
    ]);
    cloud.answer?.({ status: 1, data: text(2, 200) });
    await stage.wait(200);
    expect(cloud.sent).toEqual([expect.stringMatching(/^varsEx=2\|0\|2\|3\|8\|#time=\d/)]);
  });

  // Each of these stands for a cloud without a copy. The answer alone must bring about the upload,
  // as nothing here calls saveExData.
  it.each([null, undefined, '', [], 0])('go to a cloud whose copy is still %s', async nothing => {
    const values = new DGameVariables(1);
    values.loadExData();
    values.setVar(3, 8);
    cloud.answer?.({ status: 1, data: nothing as never });
    await stage.wait(200);
    expect(cloud.sent).toEqual([expect.stringMatching(/^varsEx=1\|3\|8\|#time=\d/)]);
  });

  it('of an earlier start do not come back over what has changed since', async () => {
    const change = (values: DGameVariables, value: number) => {
      values.loadExData();
      values.setVar(3, value);
      values.saveExData();
      values.flushExData();
      return cloud.answer;
    };
    const late = change(new DGameVariables(1), 8);
    // A new rt.tv object marks the second start; the first one's answer, which arrives last, must
    // not put anything over the 9.
    rt.tv = { ...rt.tv } as never;
    change(new DGameVariables(1), 9)?.({ status: 1 });
    late?.({ status: 1, data: text(2, 200) });
    await stage.wait(200);
    expect(stored('save7varsEx')).toContain('3|9|');
  });

  it('of two pages that show the same work are kept together', () => {
    // Both pages load before either writes, so the second doesn't know place 3 from its own load.
    // Its write has to take in what the device holds by then, or the first page's value would be
    // lost.
    const pages = [3, 4].map(place => {
      const values = new DGameVariables(1);
      values.loadExData();
      return [values, place] as const;
    });
    for (const [values, place] of pages) {
      values.setVar(place, 1);
      values.saveExData();
      values.flushExData();
    }
    expect(stored('save7varsEx')).toContain('varsEx=2|3|1|4|1|#');
  });

  // Each pair is a place and its value, and an empty one means not set. In the reset, theirs
  // equals the common 4, so the missing value wins as 0. The -2 stands because the other side is
  // unchanged at 0; taking the larger would lose it.
  it.each([
    ['a change of one', [1, 5], [1, 4], [1, 4], 5],
    ['a reset by one', [], [1, 4], [1, 4], 0],
    ["what the other's owner has reached", [1, 4], [1, 6], [1, 4], 6],
    ['the larger of two changes', [1, 5], [1, 6], [1, 4], 6],
    ['what only one has, without a common past', [1, -2], [], [], -2],
  ])('that two copies come to have %s', (_, mine, theirs, common, expected) => {
    const [one, other, before] = [mine, theirs, common].map(
      pair => new Map(pair.length ? [pair as [number, number]] : []),
    );
    // Joined in both orders, since the outcome may not depend on which copy is called mine.
    expect([joined(one, other, before), joined(other, one, before)].map(all => all.get(1) || 0)).toEqual([
      expected,
      expected,
    ]);
  });

  it('of another reader are not taken up', () => {
    const values = new DGameVariables(1);
    values.loadExData();
    // The reader changes while the download is open, so the answer belongs to save7 and must be
    // dropped.
    GloableData.getInstance().savekey = 'save8';
    cloud.answer?.({ status: 1, data: text(2, 200) });
    expect(values.getVar(0)).toBe(0);
  });
});

it('strings of every kind come back; one that is damaged costs itself alone', () => {
  const strings = new DGameString();
  strings.setVar(1, 'a|b=雪');
  strings.setVar(2, '');
  const saved = strings.saveNewData();
  expect(Object.keys(saved)).toEqual(['1']);
  // '%E4%B8' breaks off within a character and can't be decoded; place 5 comes back empty while
  // its neighbours still load.
  strings.loadNewData({ ...saved, 5: '%E4%B8', 6: 'ok' });
  expect([1, 5, 6, 9999].map(id => strings.getVar(id))).toEqual(['a|b=雪', '', 'ok', '']);
  strings.loadData('1|4|old|'.split('|'));
  expect([strings.getVar(4), strings.getVar(1)]).toEqual(['old', '']);
});

it('the log keeps the newest lines, and leaves out those of a bubble that comes again', () => {
  const log = new saveReplay();
  for (let line = 1; line <= 49; line++) log.Add(`${line}`);
  // These make 52 lines in total. Add drops the oldest once more than 50 are there, which leaves 2
  // to 52, or 51 lines.
  log.addMessage('50', '51', '52');
  expect([log.replay[0], log.replay.length]).toEqual(['2', 51]);
  const saved = {};
  rt.tv.storyList = { currentStory: { getCurEvent: () => ({ Code: 221 }) } } as never;
  // The event's code is one that a load tells again, so the message's three lines are left out: 51
  // - 3 = 48, ending with 49.
  log.saveData(saved);
  log.loadData(JSON.parse(JSON.stringify(saved)));
  expect([log.replay.at(-1), log.replay.length]).toEqual(['49', 48]);
  log.loadData({});
  expect(log.replay).toEqual([]);
});

it('galleries grow by what is met, also before they were ever opened', () => {
  host.SAL_setStorage('SBGMItemsave7', '1|2|');
  const other = new saveOther();
  for (const entry of [4, 2]) {
    other.addBGM(entry);
    // Adding reads the lists anew from the device, so the 4 would be gone at the next addBGM if it
    // weren't saved first. The 2 is there already and isn't added twice.
    other.saveData();
  }
  other.addCG(0);
  other.saveData();
  expect([stored('SBGMItemsave7'), stored('SCGItemsave7')]).toEqual(['1|2|4|', '0|']);
});

it('galleries grow by all that is met at once, also on a device that answers late', () => {
  const late: (() => void)[] = [];
  const { getItem, setItem } = host.SALlocalStorage;
  // Reads are queued instead of answered, while writes still happen at once.
  const getLate = (key: string, callback: (text?: string | null) => void) =>
    void late.push(() => getItem(key, callback));
  vi.stubGlobal('SALlocalStorage', { getItem: getLate, setItem });
  const other = new saveOther();
  other.addCG(3);
  other.saveData();
  other.addBGM(1);
  other.saveData();
  other.addCG(5);
  other.saveData();
  // An answer can set off the next waiting read, so the queue grows while it is worked off. The
  // calls keep their order: 3 is written before the lists are read again for the 1, and that
  // before the 5.
  while (late.length) late.shift()?.();
  // Has to come before stored, which needs storage that answers within the call.
  vi.unstubAllGlobals();
  expect([stored('SBGMItemsave7'), stored('SCGItemsave7')]).toEqual(['1|', '3|5|']);
});
