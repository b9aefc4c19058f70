import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { ParentElement } from '../../../host/scene/Element';
import { openStage, type Stage } from '../../../tests/kit/Stage';
import { LCanvas } from './LCanvas';
import { LList } from './LList';
import { LListItem } from './LListItem';
import { LongListItem } from './LongListItem';
import { WindowStatic } from './WindowStatic';

const WIDTH = 1080;
const HEIGHT = 1920;
const COLOURS = ['#c0392b', '#d9a441', '#4a8f5c', '#3b6ea5', '#7d5a9b'];

let stage: Stage;
let root: LCanvas;

beforeEach(async () => {
  stage = await openStage({ width: WIDTH, height: HEIGHT });
  WindowStatic.reset();
  root = new LCanvas('stage', WIDTH, HEIGHT);
});
afterEach(() => {
  root.dispose();
  stage.close();
});

function item(index: number, size = 180, made = new LListItem()): LListItem {
  made.drawRect(size, size, COLOURS[index % COLOURS.length], 1);
  made.itemWidth = size;
  made.itemHeight = size;
  return made;
}

/** Items of 180 pixels with 20 between them, in a list at the top left. */
function show<T extends LList>(list: T, count: number): T {
  root.addChild(list);
  for (let i = 0; i < count; i++) list.addItem(item(i));
  list.drawItems();
  return list;
}

const visible = (list: LList) => list.items!.flatMap((each, i) => (each.visible ? [i] : []));
/** How far down the list is scrolled, in pixels. */
const scrolled = (list: LList) => Math.round(0 - list.srcollViewY * HEIGHT);

/** Drags with a finger that rests long enough before it lifts. */
async function drag(from: number, to: number, across = false): Promise<void> {
  const at = (place: number): [number, number] => (across ? [place, 100] : [100, place]);
  await stage.press(...at(from));
  await stage.wait(350);
  await stage.move(...at((from + to) / 2));
  await stage.move(...at(to));
  await stage.release(...at(to));
}

it('leaves to the host only those long-list items that are in view, and still scrolls to its end', async () => {
  const list = new LList(500, 900);
  root.addChild(list);
  for (let i = 0; i < 40; i++) list.addItem(item(i, 180, new LongListItem()));
  list.drawItems();
  await stage.frames(2);
  const held = () => (list.scrollView.container as ParentElement).children;
  const last = list.items!.at(-1)!.node;
  expect([held().length, held().includes(last as never)]).toEqual([visible(list).length + 1, true]);
  list.setBottom();
  await stage.frames(2);
  expect([visible(list).at(-1), held().length]).toEqual([39, visible(list).length]);
  expect(scrolled(list)).toBe(40 * 200 - 900);
  list.setTop();
  await stage.frames(2);
  expect([visible(list)[0], held().length]).toEqual([0, visible(list).length + 1]);
});

describe('a list under the finger', () => {
  it('follows it between start and end', async () => {
    const list = show(new LList(500, 900), 10);
    await drag(600, 350);
    expect(scrolled(list)).toBe(250);
    stage.picture('list-dragged.png');
    await drag(100, 800);
    expect(scrolled(list)).toBe(0);
    await drag(850, 10);
    await drag(850, 10);
    // Ten items and nine gaps, and 20 pixels of margin, in 900.
    expect(scrolled(list)).toBe(1980 + 20 - 900);
    await stage.frames(20);
    expect(list.isUpdateScroll).toBe(false);
  });

  it('flicks on by frames until it is slow or at an end', async () => {
    const list = show(new LList(500, 900), 100);
    const swipe = async (from: number, to: number) => {
      list._tdown({ x: 0, y: from });
      await stage.frames(6);
      list._tup({ x: 0, y: to });
    };
    await swipe(500, 400);
    await stage.frames(1);
    expect(list.srcollViewY).toBeCloseTo(-30 / 31 / 100, 5);
    await stage.frames(209);
    expect(list.isUpdateScroll).toBe(true);
    await stage.frames(1);
    expect(list.isUpdateScroll).toBe(false);
    expect(list.srcollViewY).toBeCloseTo(-0.2997, 3);
    await swipe(100, 800);
    await stage.frames(60);
    expect([scrolled(list), list.isUpdateScroll]).toEqual([0, false]);
  });

  it.each([
    ['a tap', 1, 19],
    ['a slow way', 6, 62],
    ['a long press', 20, 800],
  ])('is not flicked by %s', async (_what, frames, way) => {
    const list = show(new LList(500, 900), 100);
    list._tdown({ x: 0, y: 850 });
    await stage.frames(frames);
    list._tup({ x: 0, y: 850 - way });
    expect(list.isUpdateScroll).toBe(false);
  });

  it('stays where it is when everything fits', async () => {
    const list = show(new LList(500, 900), 3);
    await drag(500, 100);
    expect([scrolled(list), visible(list)]).toEqual([0, [0, 1, 2]]);
  });

  it('follows in its own scale', async () => {
    const list = new LList(500, 900);
    list.scale = 0.5;
    show(list, 20);
    await drag(400, 300);
    expect(scrolled(list)).toBe(200);
  });

  it('is left alone while dragging is off', async () => {
    const list = show(new LList(500, 900, false), 10);
    const heard: string[] = [];
    for (const type of ['down', 'move', 'up', 'out']) list.addEventListener(type, () => heard.push(type));
    await drag(600, 500);
    expect([scrolled(list), heard]).toEqual([0, []]);
    list.isDrag = true;
    list.isDrag = true;
    await drag(600, 500);
    expect([scrolled(list), heard]).toEqual([100, ['down', 'move', 'move', 'up']]);
    heard.length = 0;
    await stage.press(100, 100);
    await stage.move(900, 100);
    expect(heard).toEqual(['down', 'up', 'out']);
  });

  it('needs no time to go to where it stands', async () => {
    const list = show(new LList(500, 900), 3);
    let isThere = false;
    list.setBottom(200, () => {
      isThere = true;
    });
    await stage.frames(2);
    expect(isThere).toBe(true);
  });

  it('goes sideways', async () => {
    const list = new LList(900, 500);
    list.isVertical = false;
    show(list, 10);
    await drag(700, 350, true);
    expect(Math.round(-list.scrollView.x * WIDTH)).toBe(350);
    expect(visible(list)).toEqual([1, 2, 3, 4, 5, 6]);
    expect([list.realyWidth, list.realyHeight]).toEqual([1980, 0]);
  });
});

describe('items in view', () => {
  it('are shown, the others hidden, and the owner hears of changes only', async () => {
    const list = new LList(500, 500);
    const heard: number[][] = [];
    list.ShowItemChangeCallBack = indexes => heard.push(indexes);
    show(list, 50);
    await stage.frames(3);
    expect([visible(list), heard]).toEqual([[0, 1, 2], [[0, 1, 2]]]);
    list.srcollViewY = -450 / HEIGHT;
    await stage.frames(3);
    list.srcollViewY = -4050 / HEIGHT;
    await stage.frames(3);
    expect(heard.slice(1)).toEqual([
      [2, 3, 4],
      [20, 21, 22],
    ]);
    expect(visible(list)).toEqual([20, 21, 22]);
    // An item that no layout has placed yet would stand at the top.
    list.srcollViewY = 0;
    list.addItem(item(50));
    await stage.frames(2);
    expect(visible(list)).toEqual([0, 1, 2]);
  });

  it('come into view while the list scrolls by itself', async () => {
    const list = show(new LList(500, 500), 10);
    let done = false;
    list.setBottom(1000, () => {
      done = true;
    });
    await stage.wait(500);
    expect(visible(list)).toContain(5);
    expect(done).toBe(false);
    await stage.wait(550);
    expect([done, scrolled(list), visible(list)]).toEqual([true, 1500, [7, 8, 9]]);
    list.setTop();
    await stage.frames(2);
    expect([scrolled(list), visible(list)]).toEqual([0, [0, 1, 2]]);
  });

  it('are all shown again once everything fits', async () => {
    const list = show(new LList(500, 500), 10);
    await stage.frames(1);
    expect(visible(list)).toHaveLength(3);
    list.resize(500, 3000);
    await stage.frames(1);
    expect(visible(list)).toHaveLength(10);
    expect([list.containerWidth, list.containerHeight]).toEqual([500, 3000]);
  });

  it('cost the same in a list of thousands', async () => {
    const list = show(new LList(500, 900), 3000);
    await stage.frames(2);
    list._tdown({ x: 0, y: 800 });
    await stage.frames(3);
    list._tup({ x: 0, y: 300 });
    await stage.frames(2);
    const host = stage.record();
    await stage.frames(10);
    // The scroll view moves once a frame, and a few items come and go.
    expect(list.isUpdateScroll).toBe(true);
    expect(host.calls.length).toBeLessThan(40);
  });

  it('never matter to a list that shows everything', async () => {
    const list = show(new LList(500, 500), 10);
    list.isNeedOptimize = false;
    await stage.frames(2);
    expect(visible(list)).toHaveLength(10);
  });
});

describe('the layout', () => {
  it('stacks items by their sizes and gaps, inside the padding', () => {
    const list = new LList(500, 900, true, [30, 40, 50, 60]);
    const tops = () => list.items!.map(each => Math.round(each.y * HEIGHT));
    expect([list.contentWidth, list.contentHeight, list.realyHeight]).toEqual([390, 830, 0]);
    expect(Math.round(list.scrollView.x * WIDTH)).toBe(50);
    const touching = item(1);
    touching.itemSpace = 0;
    list.addItem(item(0));
    list.addItem(touching);
    list.addItem(item(2));
    expect(visible(list)).toEqual([]);
    list.drawItems();
    expect([tops(), visible(list)]).toEqual([
      [30, 210, 410],
      [0, 1, 2],
    ]);
    expect(list.realyHeight).toBe(590);

    const late = item(3, 100);
    list.addItemByIndex(late, 1);
    expect([list.items!.indexOf(late), late.visible]).toEqual([2, false]);
    list.refresh();
    expect(tops()).toEqual([30, 210, 410, 530]);
    list.removeIndexToLast(1);
    expect([tops(), late._isDispose]).toEqual([[30], true]);
  });

  it('does nothing without items', async () => {
    const list = new LList(500, 900);
    root.addChild(list);
    list.drawItems();
    list.removeIndexToLast(0);
    await drag(500, 100);
    expect([list.items, list.realyHeight]).toEqual([null, 0]);
    list.dispose();
    list.dispose();
    await stage.frames(1);
  });
});

describe('page-jump mode', () => {
  it('moves by one item for each drag, and not beyond the last', async () => {
    const list = new LList(1000, 500);
    list.isVertical = false;
    list.isJumpIndex = true;
    root.addChild(list);
    for (let i = 0; i < 3; i++) {
      list.addItem(item(i, 1000));
    }
    list.drawItems();
    const page = () => Math.round((-list.scrollView.x * WIDTH) / 1020);
    const pages: number[] = [];
    for (const way of [-30, -30, -30, 30, 0]) {
      await drag(500, 500 + way, true);
      await stage.wait(300);
      pages.push(page());
      expect(list.scrollView.x * WIDTH).toBeCloseTo(-1020 * page(), 3);
    }
    expect(pages).toEqual([1, 2, 2, 1, 1]);

    await drag(500, 470, true);
    await stage.wait(300);
    const atLast = list.scrollView.x;
    await stage.press(500, 100);
    await stage.move(300, 100);
    expect(list.scrollView.x).toBe(atLast);
    await stage.release(300, 100);
  });

  it('can be dragged again once another move has taken the place of a jump', async () => {
    const list = new LList(1000, 500);
    list.isVertical = false;
    list.isJumpIndex = true;
    root.addChild(list);
    for (let i = 0; i < 3; i++) list.addItem(item(i, 1000));
    list.drawItems();
    await drag(500, 470, true);
    await stage.frames(3);
    list.moveToIndex(0, 1);
    await stage.wait(300);
    const before = list.scrollView.x;
    await stage.press(500, 100);
    await stage.move(400, 100);
    expect((list.scrollView.x - before) * WIDTH).toBeCloseTo(-100, 3);
    await stage.release(400, 100);
  });
});
