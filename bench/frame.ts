import { Container, Sprite, type Texture } from 'pixi.js';
import { Host } from '../host/Host';
import { pageMachine } from '../host/page/pageMachine';
import { SteppedClock } from '../host/time/SteppedClock';
import { ResMgr } from '../src/engine/LoadAssets/ResMgr';
import { LCanvas } from '../src/engine/root/LCanvas';
import { LSprite } from '../src/engine/root/LSprite';
import { upper } from '../src/engine/upper';
import { typical } from './Figure';

const WIDTH = 1080;
const HEIGHT = 1920;
const NODES = 300;
const MOVING = 100;
const PICTURE = 40;
const ROUNDS = 60;
const WARM_UP = 20;
/** A frame is too short for the browser's clock: so many are timed together. */
const FRAMES = 50;
/** Milliseconds in which the graphics process catches up with what it was told. */
const REST = 30;

interface Scene {
  canvas: HTMLCanvasElement;
  /** Moves a third of the nodes and draws. */
  step(frame: number): void;
}

interface EngineScene extends Scene {
  host: Host;
  texture: Texture;
}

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
async function openEngine(address: string): Promise<EngineScene> {
  const clock = new SteppedClock();
  const host = await Host.create({ ...pageMachine(), clock });
  host.install();
  globalThis.windowInfo = { width: WIDTH, height: HEIGHT, plat: 'h5' };
  upper.resMgr = ResMgr.instance;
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
  return { step, texture, host, canvas: host.canvases[0].surface.canvas };
}

/** The same tree of the same pictures, each in a container, drawn by the same renderer without a player. */
function openPlain({ host, texture }: EngineScene): Scene {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH;
  canvas.height = HEIGHT;
  document.body.append(canvas);
  host.painter.open(canvas);
  const stage = new Container();
  const places = Array.from({ length: NODES }, (_, node) => {
    const place = new Container();
    place.addChild(new Sprite(texture));
    place.position.set(across(node, 0) * WIDTH, down(node) * HEIGHT);
    stage.addChild(place);
    return place;
  });
  return {
    canvas,
    step(frame) {
      for (let node = 0; node < MOVING; node++) places[node].x = across(node, frame) * WIDTH;
      host.painter.draw(stage, canvas);
    },
  };
}

/** Looks at a drawn pixel: a browser only notes down what it's told to draw until somebody does. */
const look = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;

/** The time until so many frames are drawn. */
async function timeOf({ step, canvas }: Scene, round: number): Promise<number> {
  await new Promise(resolve => setTimeout(resolve, REST));
  const start = performance.now();
  for (let frame = 0; frame < FRAMES; frame++) step(round * FRAMES + frame);
  look.drawImage(canvas, 0, 0, 1, 1);
  look.getImageData(0, 0, 1, 1);
  return performance.now() - start;
}

/** How much longer a frame of 300 nodes takes than the same scene in bare PixiJS. */
export async function measureFrame(): Promise<number> {
  const engine = await openEngine(pictureAddress());
  const plain = openPlain(engine);
  const times = { engine: [] as number[], plain: [] as number[] };
  for (let round = 0; round < WARM_UP + ROUNDS; round++) {
    // Each goes first in turn, so that neither always follows the other.
    if (round % 2) times.engine.push(await timeOf(engine, round));
    times.plain.push(await timeOf(plain, round));
    if (!(round % 2)) times.engine.push(await timeOf(engine, round));
  }
  return typical(times.engine.slice(WARM_UP)) / typical(times.plain.slice(WARM_UP));
}
