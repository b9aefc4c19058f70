/*
 * Checks where a list puts its cells, how it reuses them, how it waits for slow ones, where a
 * dragged list comes back to, and which cells of a long list take part in a frame. Each test gets
 * a new stage of 500 by 1000 and fresh counters; `made` adds a list whose handler logs to `filled`
 * and whose render events count in `renders`. Setting a property only asks for a pass at the end
 * of the frame, so new cells and layouts are looked at after `frames`.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../../tests/kit/scenes/widgetStage';
import { Container } from '../Container';
import { CellStatus, List, type ListCell } from './List';

let opened: WidgetStage;
/** What the list had filled since the last look. */
let filled: string[];
let renders: number;

beforeEach(async () => {
  opened = await openWidgetStage({ width: 500, height: 1000 });
  filled = [];
  renders = 0;
});
afterEach(() => opened.stage.close());

/** A cell that has loaded only once a test says so. */
class SlowCell extends Container {
  /**
   * Does nothing on entering the scene, so the list goes on waiting for this cell until `complete`
   * is called on it.
   */
  override addToStage(): void {}
}

const STATUS = { [CellStatus.SHOWN]: 'shown', [CellStatus.KEPT]: 'kept', [CellStatus.NEW]: 'new' };

/**
 * By default each cell is one unit taller than the one before (50, 51, 52), so a row depth taken
 * from the wrong cell shows in the places.
 */
function made(Cell: new () => ListCell = Container, size = (place: number) => [100, 50 + place]): List {
  const list = new List();
  list.renderTarget = Cell;
  list.setRender(null, ([place, cell, status]) => {
    filled.push(`${place} ${STATUS[status as keyof typeof STATUS]}`);
    const [width, height] = size(place);
    cell.setWH(width, height);
  });
  list.addEventListener('render', () => renders++);
  opened.root.addChild(list);
  return list;
}

const places = (list: List) => list.getAllItem().map(({ x, y }) => [x, y]);
const frames = (count?: number) => opened.stage.frames(count);

describe('the grid', () => {
  // With two in a row, the second row starts at 51 + 10 = 61, under the deeper of cells 0 and 1.
  // In columns, cell 3 stands at 52 + 10 = 62, right under cell 2.
  it.each([
    [
      'vertical',
      2,
      [
        [0, 0],
        [120, 0],
        [0, 61],
        [120, 61],
      ],
    ],
    [
      'horizontal',
      2,
      [
        [0, 0],
        [0, 60],
        [120, 0],
        [120, 62],
      ],
    ],
    [
      'vertical',
      1,
      [
        [0, 0],
        [0, 60],
        [0, 121],
        [0, 183],
      ],
    ],
  ])('%s with %d in a row', async (orientation, gridNum, expected) => {
    const list = made();
    // The spaces are texts, which the setters turn into numbers; added as texts they would be
    // joined instead. All four settings share one pass, hence a single render.
    Object.assign(list, { orientation, gridNum, rowSpace: '10', columnSpace: '20', numItems: 4 });
    await frames();
    expect(places(list)).toEqual(expected);
    expect(renders).toBe(1);
  });

  it('is laid out anew when only its measures change', async () => {
    const list = made();
    list.numItems = 2;
    await frames();
    list.rowSpace = 30;
    await frames();
    list.rowSpace = 40;
    await frames();
    // Cell 0 is 50 high and the last space is 40, so cell 1 starts at 90.
    expect(places(list)[1]).toEqual([0, 90]);
    expect(renders).toBe(3);
  });
});

describe('cells', () => {
  it('are kept when the list shrinks, and come back when it grows', async () => {
    const list = made();
    list.numItems = 3;
    list.numItems = 5;
    await frames();
    expect(filled.splice(0)).toEqual(['0 new', '1 new', '2 new', '3 new', '4 new']);
    const [, , third, fourth] = list.getAllItem();
    list.numItems = 2;
    expect(list.getAllItem()).toHaveLength(2);
    list.numItems = 4;
    await frames();
    // Shrinking stores cells from the end and growing takes the last stored first, so cells 2 and
    // 3 return in their old order. The short stay at two cells has no pass of its own.
    expect(filled).toEqual(['0 shown', '1 shown', '2 kept', '3 kept']);
    expect(list.getAllItem().slice(2)).toEqual([third, fourth]);
    expect(renders).toBe(2);
  });

  it('are placed once all of them have loaded', async () => {
    const list = made(SlowCell);
    let completions = 0;
    list.addEventListener('loadcomplete', () => completions++);
    list.numItems = 3;
    await frames();
    const [first, second, third] = list.getAllItem();
    for (const cell of [first, third]) cell.complete();
    await frames();
    expect([renders, completions]).toEqual([0, 0]);
    second.complete();
    // The second call must not end the pass again: the cell is no longer awaited.
    second.complete();
    expect([renders, completions]).toEqual([1, 1]);
  });

  it.each([
    ['fewer', 1],
    ['more', 4],
    ['none', 0],
  ])('may still be loading when %s are wanted', async (_name, nums) => {
    const list = made(SlowCell);
    list.numItems = 3;
    await frames();
    list.numItems = nums;
    // Wanting four takes two rounds: the first three cells end an outdated pass without a layout,
    // and the pass after it makes the fourth, which then has to load too.
    for (let at = 0; at < 3; at++) {
      for (const cell of list.getAllItem()) cell.complete();
      await frames();
    }
    expect(list.getAllItem()).toHaveLength(nums);
    expect(renders).toBe(nums ? 1 : 0);
    // It isn't stuck.
    list.numItems = 2;
    await frames();
    for (const cell of list.getAllItem()) cell.complete();
    expect(places(list)).toEqual([
      [0, 0],
      [0, 50],
    ]);
  });
});

describe.each(['vertical', 'horizontal'])('a %s list that was dragged', orientation => {
  const [place, length] = orientation === 'vertical' ? (['y', 'height'] as const) : (['x', 'width'] as const);

  // Twenty cells of 100 in a view of 500 can go to -1500. Ten leave 500 - 1000 = -500, three fit
  // and go back to 0, and twenty of 30 leave 500 - 600 = -100.
  it.each<[string, (list: List) => void, number]>([
    ['has fewer cells', list => (list.numItems = 10), -500],
    ['has no more than fit', list => (list.numItems = 3), 0],
    ['has none', list => (list.numItems = 0), 0],
    [
      'has smaller cells',
      list => {
        for (const cell of list.getAllItem()) cell[length] = 30;
        // Lays out directly, since a pass would run the handler and set the cells back to 100.
        list.renderNow();
      },
      -100,
    ],
  ])('is seen when it %s', async (_what, shrink, expected) => {
    const list = made(Container, () => [100, 100]);
    list.setWH(500, 500);
    list.orientation = orientation;
    list.numItems = 20;
    await frames(2);
    list.content[place] = -1500;
    shrink(list);
    await frames(2);
    expect(list.content[place]).toBe(expected);
  });
});

describe('a long list', () => {
  async function long(cells = 200): Promise<List> {
    const list = made(Container, () => [100, 100]);
    list.setWH(500, 800);
    list.orientation = 'vertical';
    list.numItems = cells;
    await frames(2);
    return list;
  }

  it('has only what is on the screen in each frame, and measures as a whole', async () => {
    const list = await long();
    const steps = new Set<number>();
    list.getAllItem().forEach((cell, place) => {
      // Replacing `update` makes each cell note its place whenever it steps.
      Object.assign(cell, { isAtRest: true });
      cell.update = () => steps.add(place);
    });
    await frames();
    steps.clear();
    await frames();
    expect(steps.size).toBeLessThan(25);
    expect(list.content.height).toBe(20_000);
    // At 100 a cell, this brings cell 100 to the top, and cell 50 ends up 5000 above it.
    list.content.y = -10_000;
    steps.clear();
    await frames();
    for (let place = 100; place < 110; place++) expect(steps).toContain(place);
    expect(steps).not.toContain(50);
    // One that gets something to do steps wherever it is.
    const busy = list.getAllItem()[50] as ListCell;
    Object.assign(busy, { isAtRest: false });
    busy.$wake!();
    await frames();
    expect(steps).toContain(50);
  });

  it('shows its rows wherever it stands: moved, zoomed or turned', async () => {
    const list = await long();
    const isIn = (place: number) => {
      const { node } = list.getAllItem()[place];
      return (node as unknown as { parent: unknown }).parent !== null;
    };
    // Cell 199 is expected in the tree even though it starts at 19900, far below the stage.
    expect([0, 9, 30, 199].map(isIn)).toEqual([true, true, false, true]);
    Object.assign(list, { y: -3000 });
    await frames();
    expect([9, 30, 39].map(isIn)).toEqual([false, true, true]);
    // Zoom is set in the widget's own units, so 0.1 is a tenth: cell 99 starts at 990, just on the
    // stage, and cell 150 at 1500, below it.
    Object.assign(list, { y: 0, zoom: 0.1 });
    await frames();
    expect([0, 99, 150].map(isIn)).toEqual([true, true, false]);
    Object.assign(list, { zoom: 1, rotate: 90 });
    await frames();
    expect([0, 99, 150].map(isIn)).toEqual([true, true, true]);
  });
});
