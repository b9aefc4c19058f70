/*
 * Types texts with pause and stop marks on a stage whose time the tests move on, and checks what
 * is on show, whether the line counts as done and how often the callback ran. One callback serves
 * all texts of a test, so its count adds up across them. The last group gives a text more lines
 * than its box can hold and scrolls it by finger. The canvas is disposed before the stage closes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { NqCommon } from '../sal/NqCommon';
import { LCanvas } from './LCanvas';
import { LCustomText } from './LCustomText';
import { LSprite } from './LSprite';

const SIZE = 40;

let stage: Stage;
let root: LCanvas;
let done: ReturnType<typeof vi.fn<() => void>>;

beforeEach(async () => {
  stage = await openStage();
  root = new LCanvas('stage', 1080, 1920);
  done = vi.fn();
});
afterEach(() => {
  root.dispose();
  stage.close();
  // Static, so it would otherwise carry over from the test that turns auto-play on.
  NqCommon.bAutoPlayStory = false;
});

/** Types a text in a box of 800 pixels, a character every 50 ms. */
function type(content: string, maxHeight = 0): LCustomText {
  const text = new LCustomText(content, undefined, SIZE, 1.25, 0, 50, 800, maxHeight);
  root.addChild(text);
  text.startRunText(done);
  return text;
}
/** What is on show, whether the line is done, and how often it said so. */
const state = (text: LCustomText) => [
  stage.texts().join('/'),
  text.isRenderNextTalk(),
  done.mock.calls.length,
];

it('a text comes character by character, and is done one beat after the last', async () => {
  const text = type('一二三');
  // Characters come at 50, 100 and 150 ms. At 110 ms two are on show, at 160 ms all three, and the
  // callback waits for the beat at 200 ms.
  await stage.wait(110);
  expect(state(text)).toEqual(['一二', false, 0]);
  await stage.wait(50);
  expect(state(text)).toEqual(['一二三', false, 0]);
  await stage.wait(50);
  expect(state(text)).toEqual(['一二三', true, 1]);
});

describe('on its way', () => {
  it('a text rests for its pause, or for that of auto-play', async () => {
    const text = type('一#w[2]二');
    // The first character comes at 50 ms and the pause lasts 2 s from there, so the second can't
    // be on show yet.
    await stage.wait(2000);
    expect(state(text)).toEqual(['一', false, 0]);
    await stage.wait(300);
    expect(state(text)).toEqual(['一二', true, 1]);
    NqCommon.bAutoPlayStory = true;
    // A new text doesn't type by itself; it has to be started again. With auto-play on, the stop
    // "#=" ends without a tap, between 1400 and 1600 ms after the start.
    text.text = '三#=四';
    text.startRunText(done);
    await stage.wait(1400);
    expect(state(text)[0]).toBe('三');
    await stage.wait(200);
    expect(state(text)).toEqual(['三四', true, 2]);
  });

  it('a tap shows the rest up to the next stop', async () => {
    const text = type('一二三#=四五六');
    await stage.wait(60);
    text.finishCurrentTalk(done);
    expect(state(text)).toEqual(['一二三', false, 0]);
    // The text was brought to its stop by a tap, so this second tap shows the rest at once. A text
    // that typed its own way to the stop goes on typing instead, as the next test shows.
    text.finishCurrentTalk(done);
    expect(state(text)).toEqual(['一二三四五六', true, 1]);
  });

  it('a tap at a stop types on', async () => {
    const text = type('一#=二三');
    await stage.wait(500);
    expect(state(text)).toEqual(['一', false, 0]);
    text.finishCurrentTalk();
    await stage.wait(60);
    expect(state(text)).toEqual(['一二', false, 0]);
    await stage.wait(100);
    expect(state(text)).toEqual(['一二三', true, 1]);
  });

  it('a pause that was under way does not carry a shown text past its next stop', async () => {
    const text = type('一#w[1]二#=三');
    // At 200 ms the pause of 1 s is still running. The wait of 1500 ms below outlasts it, so a
    // leftover timer would have had time to type past "#=".
    await stage.wait(200);
    text.showAllText(done);
    await stage.wait(1500);
    expect(state(text)).toEqual(['一二', false, 0]);
  });
});

it('shown again when it is complete, a text calls back at once', async () => {
  const text = type('一');
  text.showAllText(done);
  text.showAllText(done);
  expect(done).toHaveBeenCalledTimes(2);
});

it('a hidden text keeps the story waiting for its first pause alone', async () => {
  const text = type('#w[1.5]#h一');
  await stage.wait(1450);
  // The line already counts as done while the callback is still held back by the pause.
  expect(state(text)).toEqual(['', true, 0]);
  await stage.wait(100);
  expect(done).toHaveBeenCalledOnce();
  // Here the pause comes after "#h", so it isn't waited for. This text and the blank one call back
  // at once, which brings the count from one to three.
  type('#h#w[1.5]一');
  type('  ');
  expect(done).toHaveBeenCalledTimes(3);
});

it('a replaced or disposed text types no more', async () => {
  const text = type('一二三');
  text.text = '四';
  type('五六七').dispose();
  // Longer than the 200 ms that three characters and the closing beat take, so a timer left
  // running would show up here.
  await stage.wait(300);
  expect([stage.texts(), done.mock.calls]).toEqual([[], []]);
});

it('settings that are not given stay, or return to their defaults', () => {
  const text = new LCustomText('一二', undefined, SIZE, 1.25, 0, 50, 800, 200);
  // The line height isn't given and goes from 1.25 back to 1.5, while the box of 800 by 200 stays.
  text.setConfig([1, 2, 3], 30);
  expect([text.width, text.lineHeight, text.maxWidth, text.maxHeight]).toEqual([66, 1.5, 800, 200]);
});

describe('a text that is taller than its box', () => {
  // Eight lines of 40 pixels times 1.25 make 400, twice the box of 200. Eleven characters fit well
  // within 800 pixels, so no line wraps.
  const LINES = Array.from({ length: 8 }, (_, at) => `${at}一二三四五六七八九十`).join('\n');
  /** Pixels that the text has been moved up. */
  const scrolled = (text: LCustomText) => Math.round(0 - text.viewPortY() * 1920);

  async function shown(): Promise<{ text: LCustomText; taps: ReturnType<typeof vi.fn>; places: string[] }> {
    const taps = vi.fn();
    const parent = Object.assign(new LSprite(), { _tdown: taps });
    root.addChild(parent);
    const text = type(LINES, 200);
    parent.addChild(text);
    const places: string[] = [];
    for (const place of [LCustomText.TOP_POS, LCustomText.UN_TOP_POS]) {
      text.addEventListener(place, () => places.push(place));
    }
    text.showAllText();
    await stage.frames();
    return { text, taps, places };
  }

  it('keeps the line that is typed at the bottom of the box', async () => {
    const { text } = await shown();
    expect([scrolled(text), text.viewPortTextHeight(), text.height]).toEqual([200, 200, 400]);
  });

  it('follows a finger at twice its way, between top and end', async () => {
    const { text, places } = await shown();
    await stage.press(100, 50);
    // 30 pixels of finger move the text 60, from 200 to 140. The next 100 would move it 200, but
    // it stops at 0, the top.
    await stage.move(100, 80);
    expect([scrolled(text), places]).toEqual([140, ['un_top_pos']]);
    await stage.move(100, 180);
    expect([scrolled(text), places.at(-1)]).toEqual([0, 'top_pos']);
    await stage.wait(250);
    await stage.release(100, 180);
    await stage.wait(200);
    expect(scrolled(text)).toBe(0);
  });

  it('glides on after a flick', async () => {
    const { text } = await shown();
    await stage.press(100, 50);
    await stage.move(100, 62);
    // Released without a rest, so the text glides on. The whole way of 156 pixels is less than the
    // 200 to the top, so the limit there plays no part.
    await stage.release(100, 62);
    await stage.wait(400);
    // 12 pixels with the finger, then 11, 10, and so on, each twice.
    expect(scrolled(text)).toBe(200 - 24 - 132);
  });

  it('hands a tap to what it stands on', async () => {
    const { text, taps } = await shown();
    await stage.press(100, 50);
    // A way of 9 pixels in both directions still counts as a tap and reaches the parent's _tdown.
    await stage.move(109, 59);
    await stage.release(109, 59);
    expect(taps).toHaveBeenCalledOnce();
    text.text = '一';
    text.showAllText();
    // The single line now fits its box, and the text no longer hands the tap on: the count stays
    // at one.
    await stage.tap(20, 20);
    expect(taps).toHaveBeenCalledOnce();
  });
});
