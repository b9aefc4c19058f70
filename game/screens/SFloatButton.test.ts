import { afterEach, expect, it } from 'vitest';
import { GameScene } from '../../tests/kit/game/GameScene';
import { harbour, playerPictures } from '../../tests/kit/harbour';
import { pause } from '../../works/writer/game/flow';
import {
  barOf,
  hideFloating,
  numberOf,
  open,
  pictureOf,
  showFloating,
  textOf,
} from '../../works/writer/game/screens';
import { Layer } from '../../works/writer/game/stage';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { scenes } from '../runtime/scenes';
import type { SaveFrame } from '../saves/FrameInfo';

const box = (width: number, height: number, colour: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="${width}" height="${height}" rx="12" fill="${colour}"/></svg>`;

/** A harbour with three groups: how much oil there is, a bell, and a note. */
function oilyHarbour(width = 960, height = 540) {
  const { game, x: oil, y: most, name } = harbour(width, height);
  const files = {
    plate: box(320, 120, '#1d2b4f'),
    back: box(280, 20, '#4a5680'),
    fill: box(280, 20, '#d9a35b'),
  };
  for (const [file, content] of Object.entries(files)) game.addFile(`Graphics/Other/${file}.svg`, content);
  game.story('Evening').tells('海港灯塔油');
  const gauge = game.floats(
    'Gauge',
    { x: 20, y: 20 },
    [
      pictureOf('plate.svg', { x: 0, y: 0 }),
      textOf(name, { x: 20, y: 16 }, [255, 210, 122]),
      numberOf(oil, { x: 200, y: 16 }),
      barOf(oil, most, { x: 20, y: 76, picture: 'back.svg', fill: 'fill.svg' }),
    ],
    [oil.add(1), pause(0.2), oil.add(10)],
  );
  const bell = game.floats(
    'Bell',
    { x: 20, y: 160 },
    [pictureOf('back.svg', { x: 0, y: 0 })],
    open('load'),
    oil.add(500),
  );
  const note = game.floats('Note', { x: 20, y: 200 }, [textOf(name, { x: 0, y: 0 })]);
  return { game, oil, most, name, gauge, bell, note };
}

let work: ReturnType<typeof oilyHarbour>;
let scene: GameScene;

async function start(width?: number, height?: number): Promise<void> {
  work = oilyHarbour(width, height);
  scene = await GameScene.open(work.game, { files: playerPictures, realTextWidths: true });
  const { oil, most, name } = work;
  await scene.play(new Layer(1).show('Background/bay.svg'), oil.set(3), most.set(10), name.set('灯塔'));
}

const oil = () => rt.tv.system.vars.getVar(work.oil.index);
const shown = () => rt.tv.canvas.sFloatButton?.isVisibilArray;

afterEach(() => scene.close());

it.each([
  [1280, 720],
  [540, 960],
])('show what the values of the story say, %i by %i', async (width, height) => {
  await start(width, height);
  await scene.play(showFloating(work.gauge));
  await scene.stage.frames(2);
  scene.stage.picture(`game-floating-${width}.png`);
  expect(scene.stage.texts()).toEqual(['灯塔', '3']);
  const number = rt.tv.canvas.sFloatButton?.childList.find(child => child instanceof OText);
  expect(number).toMatchObject({ text: '3', size: 20 });
  scene.start(work.oil.set(8), work.name.set('海港'));
  await scene.stage.frames();
  expect(scene.stage.texts()).toEqual(['海港', '8']);
});

it('run their events at a tap, and the story does not take it for its own', async () => {
  await start();
  await scene.play(showFloating(work.gauge));
  await scene.stage.press(300, 120);
  const isHeard = rt.onTouchDown;
  await scene.stage.release(300, 120);
  expect([isHeard, oil()]).toEqual([false, 4]);
  // A second tap begins anew.
  await scene.stage.tap(300, 120);
  await scene.stage.wait(100);
  expect(oil()).toBe(5);
  // Nothing goes on while nothing is on show.
  await scene.play(hideFloating(work.gauge));
  await scene.stage.wait(400);
  expect(oil()).toBe(5);
  await scene.play(showFloating(work.note));
  await scene.stage.wait(400);
  expect(oil()).toBe(15);
});

it('come back with a save; what a tap has begun stays behind', async () => {
  await start();
  class Saves {
    readonly kind = 'SSavefile';
    update() {}
  }
  Object.assign(scenes, { SSavefile: Saves });
  await scene.play(showFloating(), hideFloating(work.gauge), hideFloating(work.note));
  const frame = JSON.parse(JSON.stringify(rt.operationFrame.DeParseFrameInfo(1, true))) as SaveFrame;
  expect(shown()).toEqual([0, 1, 0]);
  await scene.stage.tap(100, 170);
  expect(rt.tv.scene.kind).toBe('SSavefile');
  rt.tv.canvas.sFloatButton?.setVisible(true);
  await new Promise<void>(done => rt.operationFrame.ParseFrameInfo(frame, done));
  rt.tv.scene = new scenes.SGame();
  await scene.stage.frames(3);
  expect([shown(), oil()]).toEqual([[0, 1, 0], 3]);
});
