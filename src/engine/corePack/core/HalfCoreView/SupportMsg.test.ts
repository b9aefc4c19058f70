/*
 * Runs a speech box on a test stage and compares what is drawn with what its lines should show.
 * Every test gets a fresh stage, canvas, box and counter, and some close these and open others
 * with their own options. Lines are started without being awaited, so a test lets frames or time
 * pass before it reads the pictures, the texts and the number of ended lines.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openStage, type Stage, type StageOptions } from '../../../../../tests/kit/Stage';
import { speechFiles, spoken, useSpeechLook } from '../../../../../tests/kit/views/speechLook';
import { LCanvas } from '../../../root/LCanvas';
import type { LSprite } from '../../../root/LSprite';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCore } from '../BaseCore';
import { SupportMsg } from './SupportMsg';
import type { SpeakerRecord } from './talkRecords';

let stage: Stage;
let root: LCanvas;
let box: SupportMsg;
/** How many lines have been shown whole. */
let ended: number;

const open = async (options: StageOptions = {}) => {
  stage = await openStage({ files: speechFiles(), ...options });
  useSpeechLook(2);
  root = new LCanvas('stage', windowInfo.width, windowInfo.height);
  box = new SupportMsg({ coreType: 2 } as BaseCore);
  root.addChild(box);
  ended = 0;
};
/**
 * Works on whatever is open now, so a test may close and open again before the shared teardown.
 */
const close = () => {
  box.dispose();
  root.dispose();
  stage.close();
};
const talk = (text: string, changes: Partial<SpeakerRecord> = {}, showAll = false) => {
  box.talk(spoken(text, changes), showAll).then(() => ended++);
};
/**
 * Found by position: the back is the first child of the box's group and the plate the fourth, so
 * another order of parts breaks this.
 */
const parts = () => {
  const [back, , , plate] = box.childList[0].childList as LSprite[];
  return { back, plate };
};

beforeEach(() => open());
// The flags are static and would outlive the stage, so they are put back here even after a failed
// test.
afterEach(() => {
  NqCommon.isQuickSkip = false;
  NqCommon.isRealPreview = false;
  close();
});

it('the plate stands on the side of its speaker', async () => {
  const plates: number[] = [];
  for (const posStatus of [0, 1, 2]) {
    talk('一', { posStatus });
    await stage.wait(400);
    plates.push(Math.round(parts().plate.getScreenX() * 1080));
  }
  expect([ended, plates]).toEqual([3, [90, 450, 810]]);
});

// One character is far from filling a line, so the back ends at its full 960. Two frames are too
// few to grow that far, except under quick skip, where even a change of role starts at 960.
it('the back grows from a corner for a new speaker, and from the last text for the same one', async () => {
  const width = () => Math.round(parts().back.width);
  talk('一');
  await stage.frames(2);
  expect(width()).toBeLessThan(400);
  await stage.wait(300);
  expect([width(), ended]).toEqual([960, 1]);
  talk('二');
  await stage.frames(2);
  expect(width()).toBe(960);
  box.setMsgVisible(false);
  talk('三', { roleId: '8' });
  await stage.frames(2);
  expect([box.visible, box.lastRoleId, width() < 400]).toEqual([true, '8', true]);
  NqCommon.isQuickSkip = true;
  talk('四');
  await stage.frames(2);
  expect([width(), stage.texts()]).toEqual([960, ['雪', '四']]);
});

// One tap is used up by one stretch of text: the first two stop at a `#=`, and only the third ends
// the line.
it('each tap leads to the next mark in the text', async () => {
  talk('一二三四五六#=甲乙#=丙丁');
  const seen: string[] = [];
  for (let taps = 0; taps < 3; taps++) {
    box.showAllText();
    await stage.wait(100);
    seen.push(`${stage.texts().at(-1)} ${ended}`);
  }
  expect(seen).toEqual(['一二三四五六 0', '一二三四五六甲乙 0', '一二三四五六甲乙丙丁 1']);
});

it('a line that is shown again is there whole, without taps', async () => {
  talk('一二#=三四', {}, true);
  await stage.frames(4);
  expect([ended, stage.texts()]).toEqual([1, ['雪', '一二三四']]);
});

// The promise must still resolve, or whoever waits for the line would hang.
it('a hidden text keeps the box away, but ends', async () => {
  talk('#h一二');
  await stage.wait(400);
  expect([ended, box.visible]).toEqual([1, false]);
});

it('a skin that cannot be loaded holds nobody up', async () => {
  close();
  await open({ files: {} });
  talk('一');
  await stage.wait(400);
  expect([ended, stage.texts()]).toEqual([1, ['雪', '一']]);
});

// Waiting resolvers are collected, and the end of the second line calls them all.
it('a second line before the end of the first completes both', async () => {
  talk('一二三四五六七八');
  await stage.frames(2);
  talk('甲');
  await stage.wait(400);
  expect([ended, stage.texts()]).toEqual([2, ['雪', '甲']]);
});

// In the last case the box is hidden after the text has ended but before the callback is due,
// which cancels the call.
it.each([
  { what: 'hides the box and goes on', preview: false, passed: false, calls: 1, visible: false },
  { what: 'leaves the box in the preview', preview: true, passed: false, calls: 1, visible: true },
  { what: 'hurries nobody who speaks meanwhile', preview: false, passed: true, calls: 0, visible: false },
])('a line that goes on by itself $what', async ({ preview, passed, calls, visible }) => {
  NqCommon.isRealPreview = preview;
  const goOn = vi.fn();
  box.setAutoSkipCallBack(goOn);
  talk('一#>');
  await stage.until(() => ended);
  if (passed) box.visible = false;
  await stage.wait(400);
  expect([goOn.mock.calls.length, box.visible]).toEqual([calls, visible]);
});

// The rise keeps its design pixels on a taller screen: 0.38 of 1920 is about 730, which is 0.31 of
// 2340.
it.each([
  { width: 1080, height: 1920, rise: 0.38 },
  { width: 1080, height: 2340, rise: (0.38 * 1920) / 2340 },
  { width: 1920, height: 1080, rise: 0.38 },
])('on $width x $height the box can stand higher', async ({ width, height, rise }) => {
  close();
  await open({ width, height });
  talk('一');
  await stage.wait(400);
  const usual = parts().back.getScreenY();
  talk('二', { text_pos: 1 });
  await stage.wait(400);
  expect(parts().back.getScreenY()).toBeCloseTo(usual - rise);
});
