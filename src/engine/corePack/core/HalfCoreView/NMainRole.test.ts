import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openStage, type Stage, type StageOptions } from '../../../../../tests/kit/Stage';
import { speechFiles, speechLook, spoken, useSpeechLook } from '../../../../../tests/kit/views/speechLook';
import type { LAdaptText } from '../../../root/LAdaptText';
import { LCanvas } from '../../../root/LCanvas';
import type { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import { UIData } from '../../file/UIData';
import type { BaseCore } from '../BaseCore';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { EmotionFactory } from '../emotion/EmotionFactory';
import { ShakeTool } from '../Shake/ShakeTool';
import { NMainRole } from './NMainRole';
import type { SpeakerRecord } from './talkRecords';

let stage: Stage;
let root: LCanvas;
let box: NMainRole;
/** How many lines have been shown whole. */
let ended: number;

const open = async (options: StageOptions = {}, look = speechLook) => {
  stage = await openStage({ files: speechFiles(), ...options });
  useSpeechLook(2, look);
  root = new LCanvas('stage', windowInfo.width, windowInfo.height);
  box = new NMainRole({ coreType: 2 } as BaseCore);
  root.addChild(box);
  ended = 0;
};
const close = () => {
  box.dispose();
  EmotionFactory.instance.dispose();
  root.dispose();
  stage.close();
};
const reopen = async (...how: Parameters<typeof open>) => {
  close();
  await open(...how);
};
const talk = (
  text: string,
  changes: Partial<SpeakerRecord> = {},
  ...how: [showAll?: boolean, now?: boolean]
) => {
  box.talk(spoken(text, changes), ...how).then(() => ended++);
};
/** What the box consists of, in the order in which it's drawn. */
const parts = () => {
  const [back, , portrait, plate, mask, name] = box.childList[0].childList as LSprite[];
  const [headBack, head] = portrait.childList as LSprite[];
  return { back, portrait, plate, mask, name: name as unknown as LAdaptText, headBack, head };
};

beforeEach(() => open());
afterEach(() => {
  NqCommon.isQuickSkip = false;
  UIData.commonUiData = null;
  close();
});

const opacity = () => (box.container as unknown as { opacity: number }).opacity;
/** Where a part is seen, in pixels: left, top, width, height. */
const seenAt = (part: LSprite) =>
  [
    part.getScreenX() * windowInfo.width,
    part.getScreenY() * windowInfo.height,
    part.spWidth,
    part.spHeight,
  ].map(Math.round);

it('the first line fades in; the next ones only change what is on show', async () => {
  expect(box.visible).toBe(false);
  talk('一二三');
  await stage.wait(100);
  expect(opacity()).toBeCloseTo(0.5, 1);
  await stage.wait(400);
  expect([opacity(), ended, stage.texts()]).toEqual([1, 1, ['雪', '一二三']]);
  talk('四', { name: '山' });
  expect([opacity(), parts().back.visible, parts().head.visible]).toEqual([1, true, true]);
  await stage.wait(300);
  expect([ended, stage.texts()]).toEqual([2, ['山', '四']]);
});

it('a tap shows the whole line, also what waits for further taps', async () => {
  talk('一二三四五六七八九十#=甲乙#=丙丁');
  await stage.wait(300);
  expect(ended).toBe(0);
  box.showAllText();
  await stage.wait(100);
  expect([ended, stage.texts()]).toEqual([1, ['雪', '一二三四五六七八九十甲乙丙丁']]);
});

it('in fast-forward, and for a line that is asked for whole, everything is there at once', async () => {
  NqCommon.isQuickSkip = true;
  talk('一二三四五六七八九十');
  await stage.frames(2);
  expect([opacity(), ended, stage.texts()]).toEqual([1, 1, ['雪', '一二三四五六七八九十']]);
  NqCommon.isQuickSkip = false;
  talk('甲乙丙丁#=戊己庚辛', {}, true);
  await stage.frames(3);
  expect([ended, stage.texts()]).toEqual([2, ['雪', '甲乙丙丁戊己庚辛']]);
});

it('a line that replaces another one before its end is the only one on show', async () => {
  talk('一二三四五六七八九十');
  await stage.frames(2);
  talk('甲乙丙丁戊己庚辛');
  await stage.wait(250);
  expect(ended).toBe(0);
  await stage.wait(500);
  expect([ended, stage.texts()]).toEqual([2, ['雪', '甲乙丙丁戊己庚辛']]);
});

it.each(['', ' ', '#h一二', '#w[1]'])(
  'a line without a visible text, "%s", shows the speaker alone',
  async text => {
    talk(text);
    await stage.wait(500);
    const { back, head } = parts();
    expect([ended, back.visible, head.visible, stage.texts()]).toEqual([1, false, true, ['雪']]);
    expect(box.msgVisible).toBe(false);
  },
);

describe('pictures that are missing', () => {
  it.each([
    { what: 'the mood', picture: 'http://a/xue_9_9', shown: 'http://a/xue_0_0', height: 240 },
    { what: 'the role', picture: 'http://a/nobody_1_1', shown: 'http://a/nobody_0_0', height: 0 },
    { what: 'the address', picture: null, shown: '', height: 0 },
  ])('$what', async ({ picture, shown, height }) => {
    talk('一', { rolePic: picture });
    await stage.wait(400);
    const { head } = parts();
    expect([ended, stage.texts(), head.src, head.height]).toEqual([1, ['雪', '一'], shown, height]);
  });

  it('the whole skin', async () => {
    await reopen({ files: {} });
    talk('一');
    await stage.wait(400);
    expect([ended, stage.texts()]).toEqual([1, ['雪', '一']]);
  });
});

it.each([
  { what: 'box', talkBackType: 0, left: 60, top: 1420, width: 960 },
  { what: 'style, where it says something', talkBackType: 1, left: 60, top: 1320, width: 700 },
  { what: 'first style, in place of a missing one', talkBackType: 5, left: 60, top: 1420, width: 960 },
])('the back is that of the $what', async ({ talkBackType, left, top, width }) => {
  talk('一', { talkBackType, moodId: 9 });
  await stage.wait(400);
  expect(seenAt(parts().back)).toEqual([left, top, width, 156]);
});

describe('names', () => {
  it('whoever has none gets no plate', async () => {
    const seen: boolean[] = [];
    for (const name of ['山', '', '雪']) {
      talk('一', { name });
      await stage.wait(400);
      seen.push(parts().plate.visible);
    }
    expect(seen).toEqual([true, false, true]);
  });

  /** The plate's width, and the size and left margin of the name. */
  const plate = async (name: string) => {
    talk('一', { name });
    await stage.wait(400);
    const { plate, name: label } = parts();
    return [seenAt(plate)[2], label.textSize, Math.round(label.innerX! - plate.innerX!)];
  };

  it('short ones stand in the middle of their plate, long ones are drawn smaller', async () => {
    expect(await plate('雪')).toEqual([180, 40, 70]);
    expect(await plate('四个字的')).toEqual([220, 40, 30]);
    expect(await plate('一共有八个字的名')).toEqual([300, 30, 30]);
  });

  it('one that never fits is still drawn', async () => {
    const { main_role } = speechLook;
    const main_name = { ...main_role.main_name, min_width: 0, max_width: 2 };
    await reopen({}, { ...speechLook, main_role: { ...main_role, main_name } });
    expect((await plate('雪山上'))[1]).toBe(1);
    expect(ended).toBe(1);
  });
});

describe.each([
  { width: 1080, height: 1920 },
  { width: 1080, height: 2340 },
  { width: 1536, height: 2048 },
])('on $width x $height', ({ width, height }) => {
  it('lines put the box at the top or above the menu button', async () => {
    await reopen({ width, height });
    const scale = Math.min(width / 1080, height / 1920);
    const margin = (height - 1920 * scale) / 2;
    UIData.commonUiData = {
      logo_button: { button: { x: 0, y: 1700, choose_src: { x: 0, y: 0, w: 1, h: 1 } } },
    };
    const { head, back } = parts();
    /** Upper edge of the head and lower edge of the back. */
    const edges = async (text_pos: number) => {
      talk('一', { text_pos });
      await stage.wait(400);
      const [, bottom, , headHeight] = seenAt(head);
      const [, top, , backHeight] = seenAt(back);
      return [bottom - headHeight, top + backHeight];
    };
    const [usualHead, usualBack] = await edges(0);
    expect(Math.abs(usualHead - (margin + 1180 * scale))).toBeLessThan(2);
    expect(Math.abs(usualBack - (margin + 1576 * scale))).toBeLessThan(2);
    expect(Math.abs((await edges(1))[0])).toBeLessThan(2);
    expect(Math.abs((await edges(2))[1] - (2 * margin + 1700 * scale))).toBeLessThan(2);
  });
});

it('the mask lies over a text only while it is scrolled, and never over the portrait beside it', async () => {
  const look = structuredClone(speechLook);
  Object.assign(look.main_role.main_talk, { talk_text_area: [50, 40, 300, 50], max_width: 600 });
  await reopen({}, look);
  talk('一二三四五六七八九十'.repeat(12));
  await stage.wait(600);
  expect(parts().mask.visible).toBe(false);
  await stage.wait(4000);
  expect([ended, parts().mask.visible]).toEqual([1, true]);
  const { mask, headBack } = parts();
  const { back_x, mood } = look.main_role.main_role_box;
  expect(mask.innerX).toBeGreaterThanOrEqual(back_x + mood[0].src.w);
  expect([headBack.visible, mask.innerX! + mask.width]).toEqual([true, 60 + 300 + 13 * 44 + 20]);
  await stage.press(500, 1500);
  for (let y = 1500; y <= 1900; y += 50) await stage.move(500, y);
  await stage.release(500, 1900);
  expect(parts().mask.visible).toBe(false);
  talk('一');
  await stage.wait(300);
  expect(parts().mask.visible).toBe(false);
});

describe('leaving', () => {
  it('the box fades out and is empty; an empty one is gone at once', async () => {
    const cleared = vi.fn();
    await box.clear();
    talk('一');
    await stage.wait(400);
    box.clear().then(cleared);
    await stage.wait(100);
    expect([box.visible, cleared.mock.calls.length]).toEqual([true, 0]);
    await stage.wait(150);
    expect([box.visible, cleared.mock.calls.length]).toEqual([false, 1]);
    talk('二');
    await stage.wait(400);
    expect([opacity(), stage.texts()]).toEqual([1, ['雪', '二']]);
  });

  it('a short line after a long one comes in a back that grows', async () => {
    talk('一二三四五六七八九十'.repeat(4));
    await stage.wait(2000);
    const tall = seenAt(parts().back)[3];
    box.clear();
    await stage.wait(300);
    talk('二');
    await stage.frames(2);
    const first = seenAt(parts().back)[3];
    await stage.wait(300);
    const last = seenAt(parts().back)[3];
    expect([first < last, last < tall]).toEqual([true, true]);
  });

  it('fast-forward does not wait', async () => {
    talk('一');
    await stage.wait(400);
    NqCommon.isQuickSkip = true;
    const done = vi.fn();
    box.startFadeOut(done);
    expect([box.visible, done.mock.calls.length]).toEqual([false, 1]);
  });

  it('a line that goes on by itself does so while it is on show', async () => {
    const goOn = vi.fn();
    box.setAutoSkipCallBack(goOn);
    talk('一#>');
    await stage.wait(800);
    expect([ended, goOn.mock.calls.length]).toEqual([1, 1]);
    talk('二#>');
    await stage.wait(250);
    box.clear();
    await stage.wait(600);
    expect(goOn).toHaveBeenCalledTimes(1);
  });
});

it('a saved line is back at once, with its silhouette', async () => {
  box.restore(null);
  expect(box.visible).toBe(false);
  const black = vi.spyOn(parts().head, 'setTextureColor');
  box.restore(spoken('一二三四五六七八九十', { isBlack: 1 }));
  await stage.frames(2);
  expect([opacity(), stage.texts(), black.mock.calls.length]).toEqual([1, ['雪', '一二三四五六七八九十'], 1]);
});

it('a shake takes the parts that it names, also when it began before the first line', async () => {
  const shakes = ShakeTool.getInstance();
  const { KUANG, THIS_TEXT, LEFT_ROLE } = ShowShakeTargetEnum;
  const begin = (sid: string, target: number) =>
    shakes.dispatch(ShakeTool.SHAKE_EVENT, [{ sid, type: -1, targetArr: [target] }]);
  begin('frame', KUANG);
  talk('一');
  await stage.wait(300);
  begin('text', THIS_TEXT);
  begin('role', LEFT_ROLE);
  const places = Object.entries(parts());
  const taken = shakes.itemArr.map(({ name, targetArr }) => [
    name,
    places.filter(([, part]) => targetArr.some(({ node }) => node === part)).map(([place]) => place),
  ]);
  expect(taken).toEqual([
    ['frame', ['portrait', 'mask']],
    ['text', ['back', 'plate', 'name']],
  ]);
  box.dispose();
  const left = shakes.itemArr.flatMap(({ targetArr }) => targetArr.map(({ node }) => node));
  expect(left.filter(node => node !== EmotionFactory.instance)).toHaveLength(0);
  shakes.itemArr = [];
});
