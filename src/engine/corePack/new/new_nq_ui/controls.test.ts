import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { coloredPicture } from '../../../../../tests/kit/coloredPicture';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../tests/kit/views/markup';
import { Render } from '../components/Render';
import type { NqButton } from './NqButton';
import type { NqLabel } from './NqLabel';
import type { NqProgressBar } from './NqProgressBar';
import type { NqSprite } from './NqSprite';
import type { NqStoryLabel } from './NqStoryLabel';
import type { NqSwitch } from './NqSwitch';

let opened: MarkupStage;

beforeEach(async () => {
  opened = await openMarkupStage({
    width: 540,
    height: 960,
    files: {
      'http://a/up.png': coloredPicture('#f00', 100, 50),
      'http://a/down.png': coloredPicture('#0f0', 100, 50),
      'http://a/track.png': coloredPicture('#00f', 400, 20),
      'http://a/knob.png': coloredPicture('#fff', 40, 40),
    },
  });
});
afterEach(() => opened.stage.close());

/** The node of this markup, inside a root that is scaled like the menu's. */
function show<Node>(markup: string): Node {
  const root = Render.renderScene(registerMarkup('test', { skin: `<Sprite>${markup}</Sprite>` })) as NqSprite;
  opened.show(root);
  root.scale = 0.5;
  return root.childList[0] as Node;
}

describe('layouts', () => {
  const BOXES =
    '<Sprite width="100" height="10"/><Sprite width="50" height="30"/><Sprite width="80" height="20"/>';

  it.each([
    ['HorizonFloatLayout', 'x', [0, 100, 150]],
    ['VerticalFloatLayout', 'y', [0, 10, 40]],
    ['HorizontalFloatAverageLayout', 'x', [100, 275, 410]],
    ['VerticalFloatAverageLayout', 'y', [95, 185, 290]],
  ] as const)('%s', (layout, axis, places) => {
    const owner = show<NqSprite>(
      `<Sprite width="600" height="400" componentScript="${layout}">${BOXES}</Sprite>`,
    );
    expect(owner.childList.map(child => child[axis])).toEqual(places);
    owner.childList[1].dispose();
    expect(owner.childList[1][axis]).not.toBe(places[2]);
  });

  it.each([
    ['left="20" right="30"', [20, 0, 450, 100], [20, 7, 650, 100]],
    ['right="30"', [370, 0, 100, 100], [570, 7, 100, 100]],
    ['top="10" bottom="40"', [0, 10, 100, 250], [0, 7, 100, 253]],
    ['horizontal="0" left="10" vertical="-5"', [200, 95, 100, 100], [300, 95, 100, 100]],
  ])('%s, before and after a change', (edges, before, after) => {
    const parent = show<NqSprite>(
      `<Sprite width="500" height="300"><Sprite width="100" height="100" ${edges} componentScript="LayoutScript"/></Sprite>`,
    );
    const node = parent.childList[0] as NqSprite;
    const box = () => [node.x, node.y, node.width, node.height];
    expect(box()).toEqual(before);
    parent.width = 700;
    node.top = 7;
    expect(box()).toEqual(after);
  });

  it.each([
    ['left="20" right="30" top="10" bottom="40"', [20, 10]],
    ['right="30" bottom="40"', [420, 210]],
  ])('%s around a node with an anchor', (edges, place) => {
    const parent = show<NqSprite>(
      `<Sprite width="500" height="300"><Sprite width="100" height="100" ${edges} componentScript="LayoutScript"/></Sprite>`,
    );
    const node = parent.childList[0] as NqSprite;
    node.setAnchor(0.5, 0.5);
    parent.dispatch('resize');
    expect([node.x, node.y]).toEqual(place);
  });

  it('cover a parent of any shape', () => {
    const parent = show<NqSprite>(
      '<Sprite width="300" height="200"><Sprite width="100" height="200" componentScript="CoverLayout"/></Sprite>',
    );
    const node = parent.childList[0] as NqSprite;
    const box = () => [node.x, node.y, node.width, node.height];
    expect(box()).toEqual([0, -200, 300, 600]);
    parent.setWH(100, 400);
    parent.dispatch('resize');
    expect(box()).toEqual([-50, 0, 200, 400]);
  });
});

it('a label is laid out once for all that has changed, unless it is gone or drawn by its owner', async () => {
  const [label, other, gone] = [1, 2, 3].map(() => show<NqLabel>('<Label fontSize="30"/>'));
  const heard = vi.fn();
  for (const each of [label, other, gone]) each.addEventListener('resize', heard);
  await opened.stage.frames(2);
  heard.mockClear();
  other.mode = 1;
  for (const each of [label, other, gone]) each.text = 'one two';
  label.fontSize = 40;
  gone.dispose();
  await opened.stage.frames(2);
  expect([heard.mock.calls.length, label.width > 80]).toEqual([1, true]);
});

it('a button looks pressed while it is held, and keeps its caption in the middle', async () => {
  const button = show<NqButton>(
    '<Button upSource="http://a/up.png" downSource="http://a/down.png" width="200" height="100" text="Go" fontSize="40"/>',
  );
  await opened.stage.frames(3);
  const caption = button.childList[0];
  expect(caption.x + caption.width / 2).toBeCloseTo(100);
  await opened.stage.press(20, 20);
  expect(button.src).toBe('http://a/down.png');
  await opened.stage.release(20, 20);
  expect(button.src).toBe('http://a/up.png');
});

it('a switch changes with each press, or only by its owner', async () => {
  const flip = show<NqSwitch>(
    '<Switch upSource="http://a/up.png" downSource="http://a/down.png" btnStatus="0"/>',
  );
  await opened.stage.frames(2);
  const seen = [];
  for (let press = 0; press < 2; press++) {
    await opened.stage.tap(10, 10);
    seen.push(flip.btnStatus, flip.src);
  }
  expect(seen).toEqual([1, 'http://a/down.png', 0, 'http://a/up.png']);
  flip.mode = 1;
  await opened.stage.tap(10, 10);
  expect(flip.btnStatus).toBe(0);
});

it('a progress bar follows the finger, also beyond its ends', async () => {
  const bar = show<NqProgressBar>(
    `<ProgressBar x="100" width="400" height="40" currentNum="0.5"
       bottomSrc="http://a/track.png" topSrc="http://a/track.png" cursorSrc="http://a/knob.png"/>`,
  );
  await opened.stage.frames(3);
  const [track, fill, knob] = bar.childList;
  expect([track.y, fill.width, knob.x, knob.y]).toEqual([10, 200, 180, 0]);
  await opened.stage.press(150, 10);
  opened.stage.machine.surfaces[0].point('move', { x: 200, y: 10 });
  expect([bar.currentNum, fill.width]).toEqual([0.75, 300]);
  await opened.stage.release(240, 10);
  expect(bar.currentNum).toBeCloseTo(0.95);
  bar.currentNum = 1.3;
  expect([bar.currentNum, fill.width, knob.x]).toEqual([1.3, 400, 380]);
  bar.currentNum = -1;
  expect([fill.width, knob.x]).toEqual([0.001, -20]);
});

it('a story label measures in design pixels, and ends a text that is too long', () => {
  const label = show<NqStoryLabel>('<StoryLabel fontSize="40" maxWidth="400" maxHeight="110"/>');
  label.text = 'one two three '.repeat(10);
  label.showBookMark();
  expect(label.maxWidth).toBe(400);
  expect(label.height).toBeLessThanOrEqual(120);
});
