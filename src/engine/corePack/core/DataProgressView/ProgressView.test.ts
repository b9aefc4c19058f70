/*
 * Checks the value bar by drawing it on a bare stage and reading the pixels back. `bar` makes a
 * record with red fillings on blue grounds, `show` puts a new view on the canvas, and `filled`
 * turns one row of pixels into percentages of the bar's width. The fillings are placed at once
 * where only the result counts, and run over stage time where the way itself is checked.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { valueBarLook } from '../../../../../scripts/makeAssets/skin/valueBar';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import type { Stage } from '../../../../../tests/kit/Stage';
import { closeBareStage, openBareStage } from '../../../../../tests/kit/views/bareStage';
import { barRecord } from '../../../../../works/writer/bar';
import { CoreMgr } from '../../CoreMgr';
import type { BarValues } from '../../file/valueBarRecord';
import { ProgressView } from './ProgressView';

const FULL = '#ff0000';
const EMPTY = '#0000ff';
/** The middle of the bar: it hangs on the stage itself. */
const { x: LEFT, maxWidth: WIDTH, maxHeight: HEIGHT, progressCurson } = valueBarLook.progressView;
const MIDDLE = progressCurson.y + HEIGHT / 2;

let stage: Stage;
let view: ProgressView;

beforeEach(async () => {
  stage = await openBareStage({
    files: { 'full.png': coloredPicture(FULL, WIDTH, 30), 'high.png': coloredPicture(EMPTY, WIDTH, 100) },
  });
});

afterEach(() => closeBareStage(stage));

/**
 * Bounds are the upper ends of the sections. `values` overwrites fields of the value area
 * afterwards, so a case can move the limits without touching the sections.
 */
function bar(bounds: number[], values: Partial<BarValues> = {}) {
  const sections = bounds.map(to => ({ name: '', to, colour: FULL, ground: EMPTY }));
  const record = barRecord({ sections, cursor: ' ' });
  Object.assign(record.value_area, values);
  return record;
}

function show(record: ReturnType<typeof bar>, onReady?: (extraHeight: number) => void): void {
  view = new ProgressView();
  CoreMgr.instance.MLCanvas!.addChild(view);
  view.init(record, valueBarLook, onReady);
}

/** Where the bar is filled, in whole percent of its width; one pair for each stretch. */
function filled(): number[] {
  const pixels = stage.pixels();
  const isRed = (x: number) => {
    // Four bytes a pixel, row after row: the offset is that of the pixel `x` in the row through
    // the bar's middle.
    const at = (Math.round(MIDDLE) * windowInfo.width + x) * 4;
    return pixels[at] > 200 && pixels[at + 2] < 60;
  };
  const edges: number[] = [];
  for (let x = LEFT; x <= LEFT + WIDTH; x++) {
    // An odd number of edges means that the scan is inside a filled stretch, so an edge is added
    // only where the colour changes. A bar that is red from 30 to 50 percent gives [30, 50], an
    // empty one gives [].
    if (isRed(x) !== edges.length % 2 > 0) edges.push(Math.round(((x - LEFT) / WIDTH) * 100));
  }
  return edges;
}

describe('the bar is filled', () => {
  const middle = { init_pos_type: 2, init_pos: 50 };
  // The filling leaves 6 of 780 pixels free at both ends.
  it.each([
    ['from its lower end', [40, 70, 100], {}, 55, [1, 55]],
    ['not at all at its lower end', [40, 70, 100], {}, 0, []],
    ['whole at its upper end', [40, 70, 100], {}, 100, [1, 99]],
    ['from the smaller limit, whichever that is', [100], { min_value: 100, max_value: 0 }, 20, [1, 20]],
    ['between sections that the limits leave', [40, 70, 100], { min_value: 50 }, 75, [1, 50]],
    ['to the left of its start', [100], middle, 30, [30, 50]],
    ['to the right of its start', [30, 100], middle, 70, [50, 70]],
    ['over sections to the left of its start', [20, 40, 100], middle, 10, [10, 50]],
  ])('%s', async (_case, bounds, values, value, expected) => {
    show(bar(bounds, { max_value: 100, ...values }));
    let isDone = false;
    view.refresh(value, () => (isDone = true), true);
    // A quick refresh has to call back before it returns, so `isDone` is read without waiting.
    expect([isDone, filled()]).toEqual([true, expected]);
  });
});

it('grows from section to section, as long as the way is, and tells when it is there', async () => {
  show(bar([50, 100]));
  view.refresh(20, undefined, true);
  let isDone = false;
  view.refresh(80, () => (isDone = true));
  // 2 ms a pixel: 468 pixels to go.
  await stage.wait(400);
  // After 400 ms about 200 of the 468 pixels are done, which is 26 percent of 780 on top of the
  // first 20. The whole way takes 936 ms, so the next 600 ms are enough.
  const [, end] = filled();
  expect([isDone, end > 40 && end < 50]).toEqual([false, true]);
  await stage.wait(600);
  expect([isDone, filled()]).toEqual([true, [1, 80]]);
});

it('shows pictures cut to the value, and says how much higher they are', async () => {
  const record = bar([50, 100]);
  Object.assign(record.section_area.section_list[0], {
    section_top_style_type: 2,
    section_top_style_value: 'full.png',
    section_bottom_style_type: 2,
    section_bottom_style_value: 'high.png',
  });
  // Collects each call, so the single entry expected below also proves that two sections lead to
  // one callback.
  const heights: number[] = [];
  show(record, extraHeight => heights.push(extraHeight));
  view.refresh(25, undefined, true);
  await stage.frames(3);
  // The picture begins at the very edge of the bar, so the stretch starts at 0 and not at 1 as
  // with colours.
  expect([heights, filled()]).toEqual([[100 - HEIGHT], [0, 25]]);
});

it.each([
  { mark_type: 1, mark_section_value: 30, places: [33, 67] },
  { mark_type: 2, mark_section_value: 30, places: [30, 60, 90] },
  { mark_type: 3, mark_section_value: 30, places: [] },
])('has a scale of type $mark_type', ({ places, ...scale }) => {
  show(bar([100], { mark_status: 1, ...scale }));
  // The scale is added after the sections and the cursor, so it is the last child as long as the
  // record asks for neither bounds nor a start mark.
  const marks = view.childList.at(-1)!.childList;
  const pixels = marks.map(({ x }) => x * windowInfo.width);
  expect(pixels.map(x => Math.round((x / WIDTH) * 100))).toEqual(places);
});
