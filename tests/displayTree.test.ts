import { afterEach, beforeEach, expect, it } from 'vitest';
import { LButton } from '../src/engine/root/LButton';
import { LCanvas } from '../src/engine/root/LCanvas';
import { LList } from '../src/engine/root/LList';
import { LListItem } from '../src/engine/root/LListItem';
import { LSprite } from '../src/engine/root/LSprite';
import { coloredPicture } from './kit/coloredPicture';
import { openStage, type Stage } from './kit/Stage';

const WIDTH = 1080;
const HEIGHT = 1920;

let stage: Stage;
let root: LCanvas;

beforeEach(async () => {
  const files = {
    'up.png': coloredPicture('#a52', 300, 100),
    'down.png': coloredPicture('#5a2', 300, 100),
  };
  stage = await openStage({ width: WIDTH, height: HEIGHT, files });
  root = new LCanvas('player', WIDTH, HEIGHT);
});

afterEach(() => {
  root.dispose();
  stage.close();
});

it('shows a button pressed while a finger is on it, and lets touches beside it through', async () => {
  const heard: string[] = [];
  const ground = new LSprite();
  ground.src = 'up.png';
  ground.mouseEnable = true;
  ground.addEventListener('click', () => heard.push('ground'));
  const button = new LButton();
  button.setUpSrc('up.png');
  button.setDownSrc('down.png');
  button.x = 100 / WIDTH;
  button.addEventListener('click', () => heard.push('button'));
  root.addChild(ground);
  root.addChild(button);
  await stage.frames();

  await stage.press(150, 50);
  expect(button.isChoose).toBe(true);
  await stage.release(150, 50);
  expect(button.isChoose).toBe(false);
  await stage.tap(50, 50);
  expect(heard).toEqual(['button', 'ground']);
});

it('moves a node over time and tells the end once it has arrived', async () => {
  const node = new LSprite();
  node.src = 'up.png';
  root.addChild(node);
  let ends = 0;
  node.moveTo(0.5, 0.5, 500, () => ends++);
  await stage.wait(250);
  expect(stage.host.api.SAL_getElementPosX(node.node)).toBeCloseTo(WIDTH / 4);
  expect(ends).toBe(0);
  await stage.wait(250);
  expect([node.x, node.y, ends]).toEqual([0.5, 0.5, 1]);
});

it('scrolls a list with the finger', async () => {
  const list = new LList(WIDTH, 600);
  for (let i = 0; i < 20; i++) {
    const item = new LListItem();
    item.src = 'up.png';
    item.itemWidth = 300;
    item.itemHeight = 100;
    list.addItem(item);
  }
  list.drawItems();
  root.addChild(list);
  await stage.frames(2);
  const before = list.scrollView.y;
  await stage.press(100, 500);
  for (let y = 500; y >= 200; y -= 20) await stage.move(100, y);
  expect((list.scrollView.y - before) * HEIGHT).toBeCloseTo(-300);
  await stage.release(100, 200);
  await stage.wait(2000);
  expect(list.scrollView.y).toBeLessThan(before);
});
