/*
 * Plays short chapters of narrations on a test stage and checks how the band, its text and the
 * command's `showComplete` and `finish` change as time passes and taps come. `open` starts a
 * chapter and keeps it in `play`, from which the helpers read the current view and commands, so
 * they work only after it. The expected edges are pixels of a screen of 1080 by 1920. Flags and
 * stores shared by the whole program are put back after each test, because the next view would
 * read them too.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { aside, command, type Node, node } from '../../../../../tests/kit/chapters';
import type { StageOptions } from '../../../../../tests/kit/Stage';
import { closeBareStage } from '../../../../../tests/kit/views/bareStage';
import { type OverlayStage, playOverlays } from '../../../../../tests/kit/views/overlayStage';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { DataStore } from '../../data/DataStore';
import { ReplayViewData } from '../../data/ReplayViewData';

/** Ten characters in a line of 21, of 45 pixels each; typed in 200 ms. */
const SHORT = '门外的脚印已经看不见';
/**
 * A hundred characters take about 2000 ms to type, so a short wait still finds this text
 * unfinished. It begins with `SHORT`, which is therefore seen while the rest is still on its way.
 */
const LONG = SHORT.repeat(10);

let play: OverlayStage;

const narration = (text: string, text_pos = 2, more = {}): Node =>
  node(command(ScriptCode.SHOW_ASIDE, { text, text_pos, ...more }));

/**
 * The empty narration at the end gives the last tested one something to go on to.
 */
const open = async (nodes: Node[], options?: StageOptions) => {
  play = await playOverlays([...nodes, aside('')], options);
  return play;
};
const commandOf = (sid = 'c-1') => play.core.getCmd(sid)!.core![0];
/**
 * This point lies above the band even at its top place, which begins at 192.
 */
const tap = () => play.stage.tap(540, 100);
/** The band's upper and lower edge in pixels. */
const bandOf = () => {
  // `y` is a fraction of the screen's height, but `scaleY` stretches a picture of ten pixels: 14.3
  // makes a band of 143.
  const { textBg } = play.view.aside;
  const top = textBg.y * 1920;
  return [Math.round(top), Math.round(top + 10 * textBg.scaleY)];
};

afterEach(() => {
  NqCommon.isQuickSkip = false;
  NqCommon.isSpecialShowShowUI = false;
  ReplayViewData.instance.clearAllReplayInfo();
  closeBareStage(play.stage);
});

it('types a text: one tap shows it whole, the next one goes on', async () => {
  const { stage } = await open([narration(LONG), narration('next')]);
  await stage.until(() => stage.sees(SHORT));
  expect([stage.sees(LONG), commandOf().showComplete]).toEqual([false, false]);
  await tap();
  expect([stage.sees(LONG), commandOf().showComplete, commandOf().finish]).toEqual([true, true, false]);
  await tap();
  await stage.until(() => stage.sees('next'));
});

// One line makes a band of 143 pixels. In the middle it begins at 960 - 71.5 = 888.5, and rounding
// both edges gives 889 and 1032, hence 71 above and 72 below.
it.each([
  [0, [960 - 71, 960 + 72]],
  [1, [192, 192 + 143]],
  [2, [1728 - 143, 1728]],
  [3, [960, 960 + 143]],
])('puts the band at place %i', async (place, edges) => {
  const { stage } = await open([narration(SHORT, place)]);
  await stage.until(() => stage.sees(SHORT));
  expect(bandOf()).toEqual(edges);
});

it('moves the band to the next height while taps wait, unless it goes elsewhere', async () => {
  const { stage, view } = await open([narration(SHORT), narration(LONG), narration(SHORT, 0)]);
  await stage.until(() => commandOf().showComplete);
  const [low] = bandOf();
  await tap();
  await stage.until(() => view.aside.isOpeningBg);
  await stage.frames(5);
  // This tap must be lost: `cavasClick` ignores taps while `isOpeningBg` is set. Otherwise `LONG`
  // would stand there whole a few lines on.
  await tap();
  const [between] = bandOf();
  expect(between).toBeLessThan(low);
  await stage.until(() => stage.sees(SHORT));
  expect([bandOf()[0] < between, stage.sees(LONG)]).toEqual([true, false]);
  await tap();
  await tap();
  // Another place sets `isOut`, so the third band gets its height at once, and two frames are
  // enough.
  await stage.frames(2);
  expect([view.aside.isOpeningBg, bandOf()]).toEqual([false, [889, 1032]]);
});

describe('texts without anything to see', () => {
  // Nothing is left to type, so `_takeText` sets `showComplete` itself, but `finish` still waits
  // for the reader's tap.
  it.each(['', '藏起来#h'])('"%s" counts as shown at once and needs one tap', async text => {
    const { stage, view } = await open([narration(text), narration('next')]);
    await stage.until(() => commandOf().showComplete);
    expect([view.aside.textBg.visible, stage.texts(), commandOf().finish]).toEqual([false, [], false]);
    await tap();
    await stage.until(() => stage.sees('next'));
  });

  // Here `_takeText` hides the band but leaves `showComplete` alone, since the codes still have to
  // run. No tap is given.
  it('codes alone run their time, and may go on by themselves', async () => {
    const { stage, view } = await open([narration('#w[2]#>'), narration('next')]);
    await stage.until(() => view.aside.isShow);
    await stage.wait(1500);
    expect([commandOf().showComplete, view.aside.textBg.visible]).toEqual([false, false]);
    await stage.until(() => stage.sees('next'), 1500);
  });
});

it('shows the next text from its beginning after one that ended by itself', async () => {
  const { stage } = await open([narration(SHORT), narration(LONG)]);
  await stage.until(() => commandOf().showComplete);
  // Ending the command from outside skips `click`, which leaves `isEnd` set. Unless `_takeText`
  // cleared it, the tap below would end the second text instead of showing it whole.
  commandOf().finish = true;
  await stage.until(() => stage.sees(SHORT) && play.core.currentSid === 'c-2');
  await stage.wait(400);
  await tap();
  expect([stage.sees(LONG), commandOf('c-2').finish]).toEqual([true, false]);
});

it('counts a text as shown for itself alone, however fast the reader goes on', async () => {
  const { stage, view } = await open([narration(SHORT), narration(LONG)]);
  // `isEnd` comes 200 ms before `showComplete`. A tap in that gap leaves a timer running that
  // finds `c-2` as the current command; the text count in `_whileShown` keeps it from marking that
  // one.
  await stage.until(() => view.aside.isEnd);
  await tap();
  await stage.wait(400);
  expect([play.core.currentSid, commandOf('c-2').showComplete]).toEqual(['c-2', false]);
});

it('hurries in fast-forward, also past the places where a text waits for a tap', async () => {
  const { stage } = await open([narration(`${LONG}#=${LONG}`), narration('next')]);
  await stage.until(() => stage.sees(SHORT));
  NqCommon.isQuickSkip = true;
  // Typing would take seconds, so only `QuickEvent`, called from the frame handler, can finish the
  // command within four frames.
  await stage.frames(4);
  expect(commandOf().finish).toBe(true);
});

it('brings a saved text back whole, and lets the reader go on', async () => {
  const { stage, view, core } = await open([aside(''), narration(`#v[1]${LONG}`), narration('next')]);
  await stage.until(() => view.aside.isShow);
  DataStore.instance.setValue(DataStore.VAR, 1, 7);
  // Records that lead to no command must change nothing, neither the view nor the replay list.
  for (const record of [null, {}, { sid: 'nowhere' }]) view.aside.restore(record, core);
  view.aside.restore({ sid: 'c-2' }, core);
  // The whole text is due 1000 ms after the restore: it must be missing at 900 and there at 1100.
  await stage.wait(900);
  expect(stage.sees(`7${LONG}`)).toBe(false);
  await stage.wait(200);
  expect([stage.sees(`7${LONG}`), commandOf('c-2').showComplete]).toEqual([true, true]);
  await tap();
  expect(commandOf('c-2').finish).toBe(true);
  // `hideMsg` keeps this text out of the replay list, which holds just the earlier one, with its
  // variable already filled in.
  view.aside.restore({ sid: 'c-3', hideMsg: true }, core);
  expect(ReplayViewData.instance.replayList.map(({ text }) => text)).toEqual([`7${LONG}`]);
});

it('leaves, and takes no taps then', async () => {
  const { stage, view } = await open([narration(SHORT)]);
  await stage.until(() => commandOf().showComplete);
  view.aside.fadeOut();
  await tap();
  await stage.wait(400);
  expect([stage.texts(), commandOf().finish, view.aside.isOut]).toEqual([[], false, true]);
});

it('has one place and large letters in the wide layout', async () => {
  // Must be set before `open`, as the view reads it once, when it is built. The place 1 asked for
  // below then gives way to the bottom.
  NqCommon.isSpecialShowShowUI = true;
  const { stage, view } = await open([narration(SHORT, 1)]);
  await stage.until(() => commandOf().showComplete);
  expect([bandOf()[1], view.aside.text.fontSize, view.aside.bgFade]).toEqual([1824, 80, 0.6]);
});

describe('new terms', () => {
  /** Each term is introduced once in the reader's life. */
  let index = 0;

  /** Meets a term at a place, and answers the upper and lower edge of its card in pixels. */
  const meetTerm = async (place: number, text: string) => {
    const term = { index: ++index, term_name: '霜冠', term_content: '冰做的冠。', term_first_show: 1 };
    await open([aside(''), narration(`#t[${index}]${text}`, place)]);
    // The term has to be known before the tap, because cards are made when the narration begins to
    // type.
    DataStore.instance.init({ term_list: [{ ...term, isHidden: 0 }] });
    await play.stage.until(() => play.view.aside.isShow);
    await tap();
    await play.stage.wait(1500);
    const [card] = play.view.terms.childArr;
    const top = Math.round(card!.data.y * 1920);
    return [top, top + Math.round(card!.height)];
  };

  it('get their cards beside the band, which makes room for them', async () => {
    const long = LONG.repeat(4);
    const [, aboveMiddle] = await meetTerm(0, long);
    const [top, bottom] = bandOf();
    // The text may take 1920 - 352 - 2 * (242 + 100) = 884 pixels, and the band adds 40 above and
    // 40 below.
    expect([bottom - top, top - aboveMiddle]).toEqual([884 + 80, 50]);
    closeBareStage(play.stage);

    const [belowTop] = await meetTerm(1, long);
    expect(belowTop - bandOf()[1]).toBe(50);
    closeBareStage(play.stage);

    // At the bottom, only a high band has room above it; otherwise cards stand where they usually do.
    const [, aboveHigh] = await meetTerm(2, long);
    expect(bandOf()[0] - aboveHigh).toBe(50);
    closeBareStage(play.stage);
    // The short band begins at 1585, below the limit of 815, so the card gets no place from the
    // view.
    expect((await meetTerm(2, SHORT))[0]).toBe(623);
    closeBareStage(play.stage);

    expect((await meetTerm(3, long))[0]).toBe(0);
    // Below the middle a text gets half the usual greatest height, 400 pixels, and its card stands
    // at the screen's top.
    expect(bandOf()).toEqual([960, 960 + 400 + 80]);
  });

  it('answer no taps once their text has left', async () => {
    await meetTerm(2, SHORT);
    const opened = vi.fn();
    PublicWatch.instance.observe.watch('showTermModal', opened);
    const { text } = play.view.aside;
    const x = text.getScreenX() * 1080 + 20;
    const y = text.getScreenY() * 1920 + 20;
    await play.stage.tap(x, y);
    expect(opened).toHaveBeenCalledTimes(1);
    // Without a fading time the text is hidden almost at once; an invisible text must not open its
    // term, though the tap hits the same point.
    play.view.aside.fadeOut(true);
    await play.stage.frames();
    await play.stage.tap(x, y);
    expect(opened).toHaveBeenCalledTimes(1);
    PublicWatch.instance.observe.removeWatch('showTermModal', opened);
  });
});
