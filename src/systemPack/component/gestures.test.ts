/*
 * Leads a simulated finger over widgets with gesture scripts and checks which event lists are
 * tapped and where a dragged widget lies. `put` places a widget of 200 by 200, `lead` moves the
 * finger in small steps, and `opened.scene.taps` collects the taps.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../tests/kit/scenes/widgetStage';
import { Container } from '../middleWidget/Container';
import { gestureScript } from './gestures';

/** A screen as wide as the design: finger and widgets go as far. */
const SCREEN = { width: 1100, height: 2200 };
const HOME = { x: 100, y: 800 };
/**
 * Longer than the 220 milliseconds of the way back, so the widget lies still when it's compared.
 */
const REST = 400;

const IN_LETTER = [150, 850] as const;
const IN_LEFT = [150, 150] as const;
const IN_RIGHT = [750, 150] as const;
const BESIDE = [600, 600] as const;

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage(SCREEN);
});
afterEach(() => opened.stage.close());

function put(gesture: string, x: number, y: number, clickEvents?: string): Container {
  const widget = opened.place(new Container(), { x, y, w: 200, h: 200, clickEvents });
  widget.addComponent(gestureScript(gesture)!);
  return widget;
}

type Point = readonly [x: number, y: number];

/** Steps between two points: a widget is lost by a finger that leaves it within one. */
const STEPS = 20;

/** Leads a finger from point to point, and lifts it unless told otherwise. */
async function lead([first, ...others]: Point[], isLifted = true): Promise<void> {
  const { stage } = opened;
  let [x, y] = first;
  await stage.press(x, y);
  for (const [toX, toY] of others) {
    // From 150 to 750 that's 30 a step, so a widget 200 wide isn't jumped over.
    const step = [(toX - x) / STEPS, (toY - y) / STEPS];
    for (let at = 1; at <= STEPS; at++) await stage.move(x + at * step[0], y + at * step[1]);
    [x, y] = [toX, toY];
  }
  if (isLifted) await stage.release(x, y);
}

it('what is dragged follows the finger, taps what it’s let go over, and goes back', async () => {
  put('drop', 100, 100, 'left');
  put('drop', 700, 100, 'right');
  const letter = put('drag', HOME.x, HOME.y);
  await lead([IN_LETTER, IN_RIGHT], false);
  // The finger went 600 right and 700 up: 100 + 600 = 700 and 800 - 700 = 100. Nothing is tapped
  // while it's still down.
  expect([letter.x, letter.y, opened.scene.taps]).toEqual([700, 100, []]);
  await opened.stage.release(...IN_RIGHT);
  expect(opened.scene.taps).toEqual(['right']);
  await opened.stage.wait(REST);
  expect(letter).toMatchObject(HOME);
});

it('let go beside everything, or with nothing in its hand, a finger taps nothing', async () => {
  put('drop', 100, 100, 'left');
  const letter = put('drag', HOME.x, HOME.y);
  await lead([IN_LETTER, IN_LEFT, BESIDE]);
  // This finger comes down beside the letter, so there is no grip, and lifting it over the drop
  // widget taps nothing.
  await lead([BESIDE, IN_LEFT]);
  await opened.stage.wait(REST);
  expect([opened.scene.taps, letter.x, letter.y]).toEqual([[], HOME.x, HOME.y]);
});

it('a finger that wipes taps each pane that it passes once, wherever it came down', async () => {
  put('wipe', 100, 100, 'first');
  put('wipe', 300, 100, 'second');
  await lead([
    [50, 150],
    [600, 150],
  ]);
  // Steps of 27.5 put several moves on each pane; only the first of them finds `isUnder` false and
  // taps.
  expect(opened.scene.taps).toEqual(['first', 'second']);
});
