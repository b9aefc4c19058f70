/*
 * Sends notices over PublicWatch, lets time pass on a bare stage and looks for the text on screen,
 * for both the option tip and the division warning.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Stage } from '../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../tests/kit/views/bareStage';
import { NqCommon } from '../sal/NqCommon';
import { PublicWatch } from './PublicWatch';

let stage: Stage;

beforeEach(async () => {
  stage = await openBareStage();
});

afterEach(() => {
  NqCommon.setAutoPlayStory(false);
  closeBareStage(stage);
});

const notice = (name: string, ...args: unknown[]) => PublicWatch.instance.observe.notice(name, ...args);

it('tells for a while that an option can’t be taken, until one is', async () => {
  // Called without a value, it sends undefined, which the tip's default turns into true.
  const ask = (isShow?: boolean) => notice(PublicWatch.SHOW_SELECT_DOM, isShow);
  const isSeen = () => stage.sees('未满足该选项的条件');
  ask();
  await stage.wait(2000);
  // It doesn't begin anew.
  ask();
  // The tip stands 2500 ms and fades for 1000, so it is still there at 3400 and gone at 3600.
  await stage.wait(1400);
  expect(isSeen()).toBe(true);
  await stage.wait(200);
  expect(isSeen()).toBe(false);

  // Another option that can't be taken, right after one that could, has the whole time again.
  for (const time of [1000, 3000]) {
    ask();
    // After 1000 ms the tip still stands, after 3000 it is fading, so hiding has to stop both the
    // timer and the fade.
    await stage.wait(time);
    ask(false);
    expect(isSeen()).toBe(false);
  }
  ask();
  await stage.wait(2400);
  expect(isSeen()).toBe(true);
});

it('warns of a division by zero until the author has seen it', async () => {
  const isSeen = () => stage.sees('除数不能为0。');
  const warn = () => notice(PublicWatch.SHOW_NUMERIC_WINDOW, true);
  warn();
  await stage.wait(3000);
  expect(isSeen()).toBe(true);
  NqCommon.setAutoPlayStory(true);
  // Auto-play closes the warning between 900 and 1100 ms later, and stays on itself.
  await stage.wait(900);
  expect([isSeen(), NqCommon.bAutoPlayStory]).toEqual([true, true]);
  await stage.wait(200);
  expect(isSeen()).toBe(false);
});
