import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../tests/kit/views/markup';
import type { NqComponent } from '../components/NqComponent';
import { Render } from '../components/Render';
import type { NqInfiniteList } from './NqInfiniteList';
import type { NqList } from './NqList';
import type { NqScrollView } from './NqScrollView';
import type { NqSprite } from './NqSprite';

let opened: MarkupStage;
let warn: ReturnType<typeof vi.spyOn>;

beforeEach(async () => {
  opened = await openMarkupStage();
  warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  warn.mockRestore();
  opened.stage.close();
});

const ROW = '<templete componentName="row" width="400" height="100"/>';

function show<Node>(skin: string): Node {
  const node = Render.renderScene(registerMarkup('nq_menu', { components: ROW, skin }));
  return opened.show(node!) as Node;
}

describe('a list', () => {
  /** Heights of its items, or none for those of the template. */
  const fill = async (attributes: string, heights: number[] = [], count = heights.length || 5) => {
    const list = show<NqList>(`<List itemName="row" width="1000" height="500" ${attributes}/>`);
    const render = vi.fn(([at, item]: [number, { height: number }, number]) => {
      if (heights[at]) item.height = heights[at];
    });
    list.setRender(null, render as never);
    list.numItems = 1;
    list.numItems = count;
    await opened.stage.frames(2);
    return { list, render, places: list.getAllItem().map(({ x, y }) => [x, y]) };
  };

  it.each([
    [
      'rowSpace="10"',
      [100, 50, 80],
      [
        [0, 0],
        [0, 110],
        [0, 170],
      ],
    ],
    [
      'rowSpace="10" itemHeight="30"',
      [100, 50, 80],
      [
        [0, 0],
        [0, 40],
        [0, 80],
      ],
    ],
    [
      'orientation="horizontal" columnSpace="5"',
      [100, 50],
      [
        [0, 0],
        [405, 0],
      ],
    ],
    [
      'orientation="tileLayout" columnSpace="10"',
      [100, 100, 100],
      [
        [0, 0],
        [410, 0],
        [0, 100],
      ],
    ],
    [
      'orientation="tileLayout" itemWidth="300" itemHeight="200" rowSpace="20"',
      [],
      [
        [0, 0],
        [300, 0],
        [600, 0],
        [0, 220],
        [300, 220],
      ],
    ],
  ])('%s', async (attributes, heights, places) => {
    const filled = await fill(attributes, heights);
    expect(filled.places).toEqual(places);
    expect(filled.render).toHaveBeenCalledTimes(places.length);
  });

  it('fills single items again, without moving them', async () => {
    const { list, render } = await fill('');
    render.mockClear();
    list.updateRender(7);
    list.updateRender(1);
    expect(render.mock.calls).toEqual([[[1, list.getAllItem()[1], 0]]]);
  });
});

it('a scroll area is dragged within its ends, and can be held still', async () => {
  const area = show<NqScrollView>(
    '<ScrollView width="400" height="300"><Sprite width="400" height="500" backgroundColor="#ffffff"/></ScrollView>',
  );
  area.orientation = 'vertical';
  const { content } = area;
  const drag = async (from: number, to: number) => {
    await opened.stage.press(10, from);
    opened.stage.machine.surfaces[0].point('move', { x: 10, y: to });
    await opened.stage.wait(200);
    await opened.stage.release(10, to);
    return content.y;
  };
  // Lifted after a rest, the finger's last step counts once more.
  expect([await drag(200, 150), await drag(290, 10)]).toEqual([-100, -200]);
  area.moveToTop();
  area.disableSlide = true;
  expect(await drag(200, 150)).toBe(0);
  area.disableSlide = false;
  area.moveToBottom();
  expect(content.y).toBe(-200);
});

it('what stands in a still area can fill it, and what is dragged has its own size', async () => {
  const still = show<NqScrollView>(
    `<ScrollView width="400" height="300">
       <Sprite id="all" componentScript="LayoutScript" left="0" right="0" top="50" bottom="0"/>
     </ScrollView>`,
  );
  const all = still.getProperty('all') as NqSprite;
  expect([all.width, all.height]).toEqual([400, 250]);
  const long = show<NqScrollView>(
    `<ScrollView width="400" height="300" orientation="vertical">
       <Sprite componentScript="VerticalFloatLayout"><Sprite width="9" height="400"/><Sprite width="9" height="60"/></Sprite>
     </ScrollView>`,
  );
  expect(long.content.height).toBe(460);
});

describe('an endless list', () => {
  const made = vi.fn();
  let list: NqInfiniteList;

  const open = async (count: number, height = 100, attributes = '') => {
    made.mockClear();
    list = show<NqInfiniteList>(`<InfiniteList width="400" height="1000" itemName="row" ${attributes}/>`);
    list.setRender(null, ([at, item]: [number, NqComponent]) => {
      made(at);
      item.setWH(400, height);
    });
    list.numItems = count;
    await opened.stage.frames(2);
  };
  /** The place of the top item, and how many there are. */
  const view = () => {
    const items = list.content.childList as NqSprite[];
    return [Math.min(...items.map(({ y }) => y)), items.length];
  };

  it('builds what comes into view, once', async () => {
    await open(30);
    expect([made.mock.calls.length, view()]).toEqual([10, [0, 10]]);
    list.moveYCallback(-150);
    expect([made.mock.calls.length, view()]).toEqual([12, [-50, 11]]);
    list.moveYCallback(400);
    expect([made.mock.calls.length, view()]).toEqual([12, [0, 10]]);
  });

  it('can open at its end, without the items before', async () => {
    await open(30, 100, 'startsAtEnd="true"');
    expect([made.mock.calls.length, made.mock.calls[0], view()]).toEqual([10, [29], [0, 10]]);
  });

  it('ends with its last item, however far it is dragged', async () => {
    await open(30);
    const rendered = vi.fn();
    list.addEventListener('render', rendered);
    for (let drag = 0; drag < 9; drag++) list.moveYCallback(-730);
    expect(view()).toEqual([0, 10]);
    rendered.mockClear();
    list.moveYCallback(-300);
    expect(rendered).not.toHaveBeenCalled();
    list.moveYCallback(5000);
    list.moveToBottom();
    expect(Math.max(...list.content.childList.map(item => item.y))).toBe(900);
  });

  it('leaves room below its last item, and nowhere else', async () => {
    await open(30, 100, 'endSpace="40" startsAtEnd="true"');
    const end = () => Math.max(...list.content.childList.map(({ y }) => y)) + 100;
    expect(end()).toBe(960);
    list.moveYCallback(-300);
    expect(end()).toBe(960);
    list.moveYCallback(150);
    expect(view()).toEqual([-90, 11]);
    await open(3, 100, 'endSpace="40"');
    list.moveToBottom();
    expect(view()).toEqual([0, 3]);
  });

  it('stands at the top when it is short, and does not move', async () => {
    await open(3);
    list.moveToBottom();
    list.moveYCallback(-50);
    list.moveYCallback(50);
    expect(view()).toEqual([0, 3]);
    await open(0);
    list.moveToBottom();
    list.moveYCallback(-50);
    expect(list.content.childList).toEqual([]);
  });
});
