/*
 * Draws marked-up texts on a stage and follows them through pauses, taps, auto-play and quick
 * skip, then looks at how long texts are merged into fewer pieces. `show` draws a text with a
 * counting callback, and `state` reads what is visible, whether the line is done and how often the
 * callback ran. That count matters: a line may report its end only once per text.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { NqCommon } from '../sal/NqCommon';
import { LAdaptText } from './LAdaptText';
import { LCanvas } from './LCanvas';

let stage: Stage;
let root: LCanvas;
let done: ReturnType<typeof vi.fn<() => void>>;

beforeEach(async () => {
  stage = await openStage();
  root = new LCanvas('stage', 1080, 1920);
  done = vi.fn();
});
// These switches are shared by all texts, so one left on would let the pauses of the next test run
// differently.
afterEach(() => {
  root.dispose();
  stage.close();
  NqCommon.isQuickSkip = false;
  NqCommon.bAutoPlayStory = false;
});

function show(content: string): LAdaptText {
  const text = new LAdaptText(content, undefined, 40);
  root.addChild(text);
  text.drawText(done);
  return text;
}
/** What is on show, whether the line is done, and how often it said so. */
const state = (text: LAdaptText) => [
  stage.texts().join('/'),
  text.isRenderNextTalk(),
  done.mock.calls.length,
];

describe('a pause', () => {
  it('holds the rest back for its time', async () => {
    const text = show('一二#w[1]三四');
    await stage.wait(950);
    expect(state(text)).toEqual(['一二', false, 0]);
    await stage.wait(100);
    expect(state(text)).toEqual(['一二三四', true, 1]);
  });

  // Auto-play replaces the nine seconds with a wait that ends between 1300 and 1400 ms. Quick skip
  // and a rebuilt screen pass over both the pause and the stop for a tap; the rebuilt one is
  // complete without a single frame. The callback's count runs on from 1 to 3, once for each text.
  it('takes its own time in auto-play, and none in quick skip or while a screen is rebuilt', async () => {
    NqCommon.bAutoPlayStory = true;
    const text = show('一#w[9]二');
    await stage.wait(1300);
    expect(state(text)[0]).toBe('一');
    await stage.wait(100);
    expect(state(text)).toEqual(['一二', true, 1]);

    NqCommon.isQuickSkip = true;
    text.text = '三#w[9]四#=五';
    text.drawText(done);
    await stage.frames();
    expect(state(text)).toEqual(['三四五', true, 2]);

    vi.spyOn(root, 'isRebuilt', 'get').mockReturnValue(true);
    text.text = '六#w[9]七#=八';
    text.drawText(done);
    expect(state(text)).toEqual(['六七八', true, 3]);
  });

  it('ends at a tap, once', async () => {
    const text = show('一#w[1]二#=三');
    text.finishCurrentTalk();
    // Longer than the pause that the tap cut short: its timer must not fire later and carry the
    // text past the `#=`, which waits for a tap of its own.
    await stage.wait(1500);
    expect(state(text)).toEqual(['一二', false, 0]);
    text.finishCurrentTalk();
    expect(state(text)).toEqual(['一二三', true, 1]);
    text.finishCurrentTalk();
    text.drawText(done);
    expect(state(text)).toEqual(['一二三', true, 1]);
  });
});

it('a text that waits for a tap goes on by itself in auto-play', async () => {
  const text = show('一#=二');
  await stage.wait(2000);
  expect(state(text)).toEqual(['一', false, 0]);
  // Switched on while the text is already waiting, auto-play must still take effect.
  NqCommon.bAutoPlayStory = true;
  await stage.wait(1400);
  expect(state(text)).toEqual(['一二', true, 1]);
});

it('shown whole, a text has no pause left', async () => {
  const text = show('一#=二#w[1]三');
  text.showAllText();
  expect(state(text)).toEqual(['一二三', true, 1]);
  await stage.wait(1100);
  expect(state(text)).toEqual(['一二三', true, 1]);
});

it.each(['#h一', '', '  '])('with nothing to show, "%s" is done at once', content => {
  expect(state(show(content))).toEqual(['', true, 1]);
});

describe('a long text is drawn in few pieces', () => {
  // Gives the records after merging, with '|' for one that has no text.
  function pieces(content: string, maxWidth = 800): string[] {
    const text = new LAdaptText(content, undefined, 40);
    text.maxWidth = maxWidth;
    text.mergeCommonText();
    return text.textLine.map(record => record.text ?? '|');
  }
  const line = '一'.repeat(20);

  // The lengths include line breaks: five lines of 20 characters and four breaks make 104. Thirty
  // lines are split after 22, since 22 * 20 + 21 = 461. At 99 characters nothing is merged, and
  // each stays a piece.
  it.each([
    ['99 characters as they are', '一'.repeat(99), 99, 1],
    ['five lines in one', line.repeat(5), 1, 104],
    ['thirty lines in two', line.repeat(30), 2, 461],
    ['lines of different widths apart when they are centred', `#p[c]${line.repeat(5)}二`, 2, 104],
    ['paragraphs with an empty line between them apart', `${line.repeat(3)}\n\n${line.repeat(3)}`, 2, 62],
  ])('%s', (_name, content, count, length) => {
    const merged = pieces(content);
    expect([merged.length, merged[0].length]).toEqual([count, length]);
  });

  it('pauses, colours and the ends of terms stay by themselves', () => {
    // The hundred characters in front make the text long enough to be merged; they form the first
    // piece, which `slice(1)` leaves out.
    const term = '#t[{"text":"雪人国","index":1}]';
    const merged = pieces(`${'一'.repeat(100)}#w[1]二#c[1,2,3]三${term}四`, 0);
    expect(merged.slice(1)).toEqual(['|', '二', '三', '雪人', '国', '四']);
  });

  it('nothing of it is lost', () => {
    const text = new LAdaptText(`${line.repeat(5)}\n二`, undefined, 40);
    text.maxWidth = 800;
    root.addChild(text);
    text.drawText();
    const before = stage.texts().join('');
    // Merging takes the drawn text off the stage, so it has to be drawn again. The merged pieces
    // carry line breaks that the single ones lack, hence `replaceAll`.
    text.mergeCommonText();
    expect(stage.texts()).toEqual([]);
    text.drawText();
    expect(stage.texts().join('').replaceAll('\n', '')).toBe(before);
  });
});
