/*
 * Taps through two kinds of dialog on a bare stage. The first test asks through Utils.alert and
 * watches which callback ran and whether the text can be seen, for one button and for two, where
 * the question goes by CoreObserver to a PageNotices. The second opens small CommonAlert dialogs
 * and follows them by their pool, which each of them leaves when it is disposed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Stage } from '../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../tests/kit/views/bareStage';

import { PageNotices } from '../../../page/PageNotices';
import { PublicWatch } from '../../root/PublicWatch';
import { NqCommon } from '../../sal/NqCommon';
import { upper } from '../../upper';
import { Handler } from '../../utils/Handler';
import { Utils } from '../../utils/Utils';
import { CoreMgr } from '../CoreMgr';
import { CoreObserver } from '../CoreObserver';
import { CommonAlert } from './CommonAlert';

let stage: Stage;

/** Its pictures can't be had: everything must work without them. */
beforeEach(async () => {
  stage = await openBareStage();
});

afterEach(() => closeBareStage(stage));

// The third entry leaves without confirming: at (5, 5) the tap lands beside the panel, and with a
// second button it lands on that one's text.
it.each([
  ['one button', '', () => stage.tap(5, 5)],
  ['two buttons', 'Later', () => stage.tapText('Later')],
])('the alert shows the last that was asked for, and does what is tapped: %s', async (_, later, leave) => {
  const notices = new PageNotices(CoreMgr.instance.MLCanvas!);
  // A question with two buttons isn't drawn by AlertView, so without this watcher there would be
  // no 'Later' to tap.
  CoreObserver.instance.watchConfrim(question => notices.confirm(question));
  const [first, confirmed, closed] = [vi.fn(), vi.fn(), vi.fn()];
  const open = () => Utils.alert('Name', 'Who are you?', 'Log in', confirmed, closed, later);
  const calls = () => [confirmed.mock.calls.length, closed.mock.calls.length, stage.sees('Who are you?')];
  Utils.alert('Old', 'Gone', 'OK', first, first);
  open();
  await stage.frames(3);
  expect([stage.sees('Gone'), ...calls()]).toEqual([false, 0, 0, true]);
  // On the panel, beside what can be tapped.
  await stage.tapText('Who are you?');
  expect(calls()).toEqual([0, 0, true]);
  await stage.tapText('Log in');
  expect(calls()).toEqual([1, 0, false]);
  // The counts add up over the rounds: a login hides the alert without calling back, so closed
  // stays at 1 in the second one, and confirmed keeps its 1 from before.
  for (const [close, count] of [
    [leave, 1],
    [async () => NqCommon.observer.notice('toLoginSuccess'), 1],
  ] as const) {
    open();
    await stage.frames(3);
    await close();
    await stage.frames();
    expect(calls()).toEqual([1, count, false]);
  }
  expect(first).not.toHaveBeenCalled();
  // An answer may lead to the next question.
  Utils.alert('One', 'First', 'Next', open);
  await stage.frames(3);
  await stage.tapText('Next');
  expect(stage.sees('Who are you?')).toBe(true);
});

class Question extends CommonAlert {
  isPlaced = false;

  override onAddparted(): void {
    this._leftBtn.drawGraphic('#fff', 100, 100);
    this._rightBtn.drawGraphic('#fff', 100, 100);
    this._rightBtn.x = 0.5;
    this._leftBtn.mouseEnable = true;
    this._rightBtn.mouseEnable = true;
    // The listeners are there before the sources are set, and a picture that fails counts like one
    // that loads.
    this.waitLoadComplete(this._contentBg, this._backBg);
    this._contentBg.src = 'missing.png';
    this._backBg.src = 'black.png';
  }

  override refreshView(): void {
    this.isPlaced = true;
  }
}

it('a dialog stays while its buttons want it to, and goes with all others when the work begins again', async () => {
  const open = (...results: unknown[]) => {
    const question = new Question();
    // With no results both handlers are undefined, and such buttons do nothing.
    const [left, right] = results.map(result => new Handler(null, () => result));
    question.init('', left, right);
    PublicWatch.instance.observe.notice(PublicWatch.SHOW_COMMON_ALERT, question);
    return question;
  };
  const question = open(true, undefined);
  await stage.frames(3);
  expect(question.isPlaced).toBe(true);
  // The left handler returns true, so the dialog stays; the right button starts at 0.5 of 1080,
  // reaches from 540 to 640, and its undefined closes the dialog.
  await stage.tap(50, 50);
  expect(CommonAlert.pool).toEqual([question]);
  await stage.tap(550, 50);
  expect([question._isDispose, CommonAlert.pool.length]).toEqual([true, 0]);

  const later = [open(), open(), open()];
  upper.commonAlert!.clearAllAlert();
  expect([later.map(each => each._isDispose), CommonAlert.pool.length]).toEqual([[true, true, true], 0]);
});
