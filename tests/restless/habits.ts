import type { Stage } from '../kit/Stage';
import type { Chance } from '../stories/Chance';

/** Something that a restless reader does. Answers what it was, for people to read. */
type Habit = (stage: Stage, chance: Chance) => Promise<string>;

/** Where menus and pages have their way back, in fractions of the screen's width. */
const CORNER = { x: 0.087, y: 0.118 };
/** Until a press is a long one, in milliseconds. */
const LONG = 1400;

async function tapText(stage: Stage, chance: Chance): Promise<string> {
  const texts = stage.texts();
  if (texts.length === 0) return tapAnywhere(stage, chance);
  const text = chance.oneOf(texts);
  const point = stage.find(text, chance.once(2));
  if (point) await stage.tap(point.x, point.y);
  return `"${text}"`;
}

async function tapAnywhere(stage: Stage, chance: Chance): Promise<string> {
  const { x, y } = anywhere(chance);
  await stage.tap(x, y);
  return `${x}, ${y}`;
}

const anywhere = (chance: Chance) => ({
  x: chance.below(windowInfo.width),
  y: chance.below(windowInfo.height),
});

async function goBack(stage: Stage): Promise<string> {
  await stage.tap(CORNER.x * windowInfo.width, CORNER.y * windowInfo.width);
  return 'back';
}

async function drag(stage: Stage, chance: Chance): Promise<string> {
  const { x, y } = anywhere(chance);
  const length = chance.oneOf([-0.3, 0.3]);
  const [dx, dy] = chance.once(2) ? [length * windowInfo.width, 0] : [0, length * windowInfo.height];
  await stage.press(x, y);
  for (const part of [0.5, 1]) await stage.move(x + dx * part, y + dy * part);
  await stage.release(x + dx, y + dy);
  return `drag from ${x}, ${y} by ${Math.round(dx)}, ${Math.round(dy)}`;
}

async function hold(stage: Stage, chance: Chance): Promise<string> {
  const { x, y } = anywhere(chance);
  await stage.press(x, y);
  await stage.wait(LONG);
  await stage.release(x, y);
  return `hold ${x}, ${y}`;
}

/** Quicker than the player can show anything in between. */
async function hammer(stage: Stage, chance: Chance): Promise<string> {
  const { x, y } = anywhere(chance);
  for (let taps = 0; taps < 4; taps++) await stage.tap(x, y);
  return `hammer on ${x}, ${y}`;
}

const WEIGHTS: readonly [Habit, number][] = [
  [tapText, 12],
  [tapAnywhere, 3],
  [goBack, 2],
  [drag, 1],
  [hold, 1],
  [hammer, 1],
];

/** Each as often as he has it. */
export const habits = WEIGHTS.flatMap(([habit, times]) => Array.from({ length: times }, () => habit));
