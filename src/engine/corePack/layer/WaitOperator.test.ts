/*
 * Plays small written works in the engine and touches the stage as a finger would, to pin down
 * which touches end a wait for a gesture. In the table, each gesture leads to a line of its own
 * name, so the line shown afterwards tells which one was taken. The two tests after the table
 * cover bookmarks and a stage that is still hidden.
 */
import { afterEach, expect, it } from 'vitest';
import { openWork, type WorkReader } from '../../../../tests/kit/WorkReader';
import { type Gesture, goTo, waitFor } from '../../../../works/writer/flow';
import { Work } from '../../../../works/writer/Work';

let reader: WorkReader;

afterEach(() => reader.close());

const LEFT = { left: 0, right: 0.5, top: 0, bottom: 1 };
/** Points in the two halves. */
const [HERE, THERE] = [300, 800];

/** A press that rests for so many milliseconds, or moves by so many pixels. */
async function touch(x: number, { time = 0, right = 0, down = 0 } = {}): Promise<void> {
  const { stage } = reader;
  await stage.press(x, 900);
  await stage.wait(time);
  // Without a shift no move is sent and the finger lifts where it came down, which counts as
  // resting.
  if (right || down) await stage.move(x + right, 900 + down);
  await stage.release(x + right, 900 + down);
}

/** Opens a story that waits for these gestures, each followed by the line of its name. */
async function open(gestures: Record<string, Gesture>): Promise<void> {
  const work = new Work('Gestures');
  const list = Object.entries(gestures).map(([name, gesture]) => ({ ...gesture, leadsTo: [name] }));
  work.chapter('One').tells('Before.', waitFor(...list), 'After.');
  reader = await openWork(work);
  await reader.tap();
}

const isHidden = () => reader.engine.CoreMgr.instance.stageFall!.isHiding;
const hint = () => reader.engine.CoreMgr.instance._WaitOperator!;

it.each<[string, Record<string, Gesture>, Parameters<typeof touch>[], string]>([
  [
    'taps count where they belong',
    { Knock: { type: 'tap', times: 3, area: LEFT } },
    [[HERE], [THERE], [HERE], [HERE]],
    'Knock',
  ],
  [
    'taps count for each gesture',
    {
      All: { type: 'tap', times: 4 },
      Left: { type: 'tap', times: 3, area: LEFT },
    },
    [[HERE], [HERE], [THERE], [THERE]],
    'All',
  ],
  [
    'a swipe isn’t a long press, whatever the touch before it was',
    {
      Swipe: { type: 'swipe', to: 'right' },
      Hold: { type: 'hold', seconds: 1.5, area: LEFT },
    },
    [
      [THERE, { time: 2000 }],
      [HERE, { right: 15 }],
      [HERE, { right: 60 }],
    ],
    'Swipe',
  ],
  [
    'a finger rests',
    { Hold: { type: 'hold', seconds: 1, area: LEFT } },
    [
      [HERE, { time: 600 }],
      [HERE, { time: 1100 }],
    ],
    'Hold',
  ],
  [
    'down',
    { Down: { type: 'swipe', to: 'down' } },
    [
      [HERE, { right: 90 }],
      [HERE, { down: 60 }],
    ],
    'Down',
  ],
  ['smeared', { Wipe: { type: 'smear' } }, [[HERE], [HERE, { down: -60 }]], 'Wipe'],
  [
    'one finger does for two',
    { Pinch: { type: 'pinch', to: 'together', area: LEFT } },
    [[THERE], [HERE]],
    'Pinch',
  ],
  ['nobody is kept by what can’t be done', { Word: { type: 'speak' } }, [[HERE]], 'Word'],
])('%s', async (_case, gestures, touches, line) => {
  await open(gestures);
  for (const [at, each] of touches.entries()) {
    // Checked before each touch, so a wait that ends too early fails at the next touch; the index
    // stands in both arrays to name that touch in the message.
    expect([at, reader.isAwaitingGesture, hint().visible]).toEqual([at, true, true]);
    await touch(...each);
  }
  await reader.until(() => reader.line());
  expect([reader.line(), hint().visible]).toEqual([line, false]);
});

it('nobody hurries past a gesture, and only loads leave it behind', async () => {
  await open({ Knock: { type: 'tap', times: 2 } });
  const { NqCommon } = reader.engine;
  await reader.bookmark(1);
  // Four seconds of pressing must not start the fast-forward, yet the touch still counts as the
  // first of the two taps.
  await touch(HERE, { time: 4000 });
  expect([reader.isAwaitingGesture, NqCommon.isQuickSkip]).toEqual([true, false]);
  // The taps before the load don't count.
  await reader.openBookmark(1);
  // A press on a hidden stage is dropped, so tapping earlier would leave the count short.
  await reader.until(() => !isHidden());
  // This makes 1 of 2; had the tap before the load been kept, it would be the second and end the
  // wait.
  await touch(HERE);
  expect([reader.isAwaitingGesture, hint().visible]).toEqual([true, true]);
  await touch(HERE);
  await reader.until(() => reader.line());
  await reader.bookmark(2);
  // Brings the wait up again, so that loading the second bookmark leaves it without a gesture; the
  // hint and the hold on fast-forward must go with it.
  await reader.openBookmark(1);
  await reader.openBookmark(2);
  expect([reader.line(), hint().visible, NqCommon.stopQuick]).toEqual(['Knock', false, false]);
});

it('a gesture that begins a chapter can’t be made before the reader sees the chapter', async () => {
  const work = new Work('Gestures');
  const [one, two] = [work.chapter('One'), work.chapter('Two')];
  one.tells('Before.', goTo(two));
  two.tells(waitFor({ type: 'tap', times: 1, leadsTo: ['Knock'] }), 'After.');
  reader = await openWork(work);
  await reader.tap();
  await reader.until(() => hint().visible);
  // Makes sure that the next touch falls on a hidden stage. One tap is enough here, so a touch
  // that got through would end the wait.
  expect(isHidden()).toBe(true);
  await touch(HERE);
  await reader.until(() => !isHidden());
  expect(reader.isAwaitingGesture).toBe(true);
  await touch(HERE);
  await reader.until(() => reader.line() === 'Knock');
});
