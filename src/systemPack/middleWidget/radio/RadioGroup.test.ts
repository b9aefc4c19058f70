/*
 * Taps real widgets on a stage and reads their select flags and the events of their groups. It
 * covers the group with one selection at most, sets in which each item stands alone, and the
 * refusal of children of the wrong kind. The helper items() puts three items 100 apart, so a tap
 * at 50 past each start lands inside one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import type { UIBaseView } from '../UIBaseView';
import { CheckedGroup } from './CheckedGroup';
import { CheckedImgView } from './CheckedImgView';
import { RadioGroup } from './RadioGroup';
import { RadioImgView } from './RadioImgView';

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage({ width: 400, height: 100 });
});
afterEach(() => opened.stage.close());

/** Three items side by side. */
function items(group: UIBaseView): RadioImgView[] {
  return [0, 1, 2].map(place =>
    opened.place(new RadioImgView(), { x: place * 100, w: 90, h: 90, focusedColor: '#00ff00' }, group),
  );
}

it('lets one item of a group be selected at most', async () => {
  const { stage, place } = opened;
  const group = place(new RadioGroup());
  const all = items(group);
  const told: number[] = [];
  group.addEventListener('dataChange', item => told.push(all.indexOf(item)));
  const selected: string[] = [];
  // The second tap on item 1 lets it go, which leaves none selected. The group reports selections
  // only, so that tap adds nothing to the told list.
  for (const tapped of [0, 1, 1, 0]) {
    await stage.tap(tapped * 100 + 50, 50);
    selected.push(all.map(item => Number(item.select)).join(''));
  }
  expect([selected, told]).toEqual([
    ['100', '010', '000', '100'],
    [0, 1, 0],
  ]);
});

it('a finger that comes from elsewhere selects nothing', async () => {
  const { stage, place } = opened;
  const all = items(place(new RadioGroup()));
  await stage.tap(50, 50);
  // Pressed on item 1 and released on item 2: neither is selected, and item 0 keeps its selection.
  await stage.press(150, 50);
  await stage.move(250, 50);
  await stage.release(250, 50);
  expect(all.map(item => item.select)).toEqual([true, false, false]);
});

it('tells which items of each set are selected', async () => {
  const { stage, place } = opened;
  const group = place(new CheckedGroup());
  items(place(new CheckedImgView(), {}, group));
  // A set without items still has its place in the result, as an empty list.
  place(new CheckedImgView(), {}, group);
  // Items 0 and 2 both stay selected, as nothing in such a set lets the others go.
  await stage.tap(50, 50);
  await stage.tap(250, 50);
  expect(group.select).toEqual([[true, false, true], []]);
});

it('refuses widgets of another kind', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const group = new CheckedGroup();
  group.addChild(new RadioImgView());
  expect([group.childList, warn.mock.calls.length]).toEqual([[], 1]);
  warn.mockRestore();
});
