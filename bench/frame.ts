import { Container, Sprite, type Texture } from 'pixi.js';
import { Host } from '../host/Host';
import { pageMachine } from '../host/page/pageMachine';
import { SteppedClock } from '../host/time/SteppedClock';
import { LCanvas } from '../src/engine/root/LCanvas';
import { LSprite } from '../src/engine/root/LSprite';
import { typical } from './Figure';

const WIDTH = 1080;
const HEIGHT = 1920;
const NODES = 300;
const MOVING = 100;
const PICTURE = 40;
const ROUNDS = 60;
const WARM_UP = 20;
/** A frame is too short for the browser's clock: so many are timed together. */
const FRAMES = 20;

/** Where a node stands in a frame, as fractions of the screen. */
const across = (node: number, frame: number) => ((node * 37 + frame) % 100) / 100;
const down = (node: number) => ((node * 61) % 100) / 100;

function pictureAddress(): string {
  const canvas = document.createElement('canvas');
  canvas.width = PICTURE;
  canvas.height = PICTURE;
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#c63';
  context.fillRect(0, 0, PICTURE, PICTURE);
  return canvas.toDataURL();
}

/** The player's display tree on the real host, its clock moved by hand. */
async function openEngine(
  address: string,
): Promise<{ step(frame: number): void; texture: Texture; host: Host }> {
  const clock = new SteppedClock();
  const host = await Host.create({ ...pageMachine(), clock });
  host.install();
  globalThis.windowInfo = { width: WIDTH, height: HEIGHT, plat: 'h5' };
  const texture = await host.pictures.load(address);
  const stage = new LCanvas('bench', WIDTH, HEIGHT);
  const nodes = Array.from({ length: NODES }, (_, node) => {
    const sprite = new LSprite();
    sprite.src = address;
    sprite.x = across(node, 0);
    sprite.y = down(node);
    stage.addChild(sprite);
    return sprite;
  });
  const step = (frame: number) => {
    for (let node = 0; node < MOVING; node++) nodes[node].x = across(node, frame);
    clock.drawFrame();
  };
  return { step, texture, host };
}

/** The same pictures in the same places, drawn by the same renderer without a player. */
function openPlain(host: Host, texture: Texture): { step(frame: number): void } {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH;
  canvas.height = HEIGHT;
  document.body.append(canvas);
  host.painter.open(canvas);
  const stage = new Container();
  const sprites = Array.from({ length: NODES }, (_, node) => {
    const sprite = new Sprite(texture);
    sprite.position.set(across(node, 0) * WIDTH, down(node) * HEIGHT);
    stage.addChild(sprite);
    return sprite;
  });
  return {
    step(frame) {
      for (let node = 0; node < MOVING; node++) sprites[node].x = across(node, frame) * WIDTH;
      host.painter.draw(stage, canvas);
    },
  };
}

function timeOf(step: (frame: number) => void, round: number): number {
  const start = performance.now();
  for (let frame = 0; frame < FRAMES; frame++) step(round * FRAMES + frame);
  return performance.now() - start;
}

/** How much longer a frame of 300 nodes takes than the same scene in bare PixiJS. */
export async function measureFrame(): Promise<number> {
  const engine = await openEngine(pictureAddress());
  const plain = openPlain(engine.host, engine.texture);
  // The renderers of both canvases start on their own.
  await new Promise(resolve => setTimeout(resolve, 500));
  const engineTimes: number[] = [];
  const plainTimes: number[] = [];
  for (let round = 0; round < WARM_UP + ROUNDS; round++) {
    const engineTime = timeOf(engine.step, round);
    const plainTime = timeOf(plain.step, round);
    if (round < WARM_UP) continue;
    engineTimes.push(engineTime);
    plainTimes.push(plainTime);
  }
  return typical(engineTimes) / typical(plainTimes);
}
