/**
 * The test kit: a whole host in Node, on a clock that moves by hand.
 *
 *   const stage = await openStage({ files: { 'door.png': coloredPicture('#a52', 300, 600) } });
 *   const door = host.SALSprite('door.png');
 *   host.SAL_addElement(stage.canvas, door);
 *   host.SAL_addElement(stage.canvas, host.SALText('Open it'));
 *   host.SAL_addClick(door, () => host.SAL_runAction(door, host.SALAction({ type: 'fadeTo', opacity: 0 })));
 *   await stage.tapText('Open it');       // the text has no listeners: the door behind it gets the tap
 *   await stage.wait(500);                // half a second of frames
 *   expect(stage.texts()).toEqual(['Open it']);
 *   stage.picture('door.png');            // to look at: tests/pictures/door.png
 *   stage.close();
 *
 * Each step runs whole frames and then lets every promise, request and picture under way finish. Time, chance and
 * text widths are the same in every run, so what a test sees doesn't depend on the machine. `host` stands for the
 * functions on the global object (src/engine/sal/host.ts).
 */
import type { HostElement, HostTouch } from '../../host/HostApi';
import '../../host/node/navigator';
import { createHash } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Canvas, createCanvas } from '@napi-rs/canvas';
import { Host } from '../../host/Host';
import type { PictureSource, PointerKind } from '../../host/Machine';
import { NodeMachine, type NodeOptions } from '../../host/node/NodeMachine';
import { preparePixi } from '../../host/node/pixiInNode';
import type { CanvasElement } from '../../host/scene/CanvasElement';
import type { Painter } from '../../host/scene/Painter';
import { FRAME } from '../../host/time/SteppedClock';
import { WindowStatic } from '../../src/engine/root/WindowStatic';
import { SALInterface } from '../../src/engine/sal/SALInterface';
import type { WindowInfo } from '../../src/windowInfo';
import { LooseActions } from './LooseActions';
import { Recording } from './Recording';
import { touchedAt } from './touched';
import { findText, visibleTexts } from './visibleTexts';

export interface StageOptions extends NodeOptions {
  /** Pixels; a phone of 1080 by 1920 unless told otherwise. */
  width?: number;
  height?: number;
  /** What the player finds in `windowInfo` beside the size; its `plat` is "h5" at first. */
  windowInfo?: Partial<WindowInfo>;
  /** Texts as wide as their font makes them, in place of widths that are the same everywhere. */
  realTextWidths?: boolean;
  /** Draws only what a test looks at, and decodes a picture once a process: much faster for many short readings. */
  drawsOnDemand?: boolean;
  /** Runs actions as loosely as a host may; see `LooseActions`. */
  hasLooseActions?: boolean;
  /** Milliseconds of the stage's clock that pictures take to come; none unless told otherwise. */
  pictureDelay?: number;
  /** The same for any answer, by its address. */
  answerDelay?: (url: string) => number;
}

const PICTURES = fileURLToPath(new URL('../pictures/', import.meta.url));

/** Addresses of pictures, whatever size they are asked for in. */
const PICTURE = /\.(png|jpe?g|svg|webp)(_|\?|$)/i;

/** How far a notch of the wheel moves what it's turned over, in pixels. */
const NOTCH = 300;

/** How long `until` waits, in milliseconds of the stage's clock. */
const PATIENCE = 10_000;

const scope = globalThis as unknown as Record<string, unknown>;

/** The one whose host the global object has. */
let present: Stage | null = null;

/** A running host on the global object. Close it at the end of the test. */
export class Stage {
  /** Gets the global object back. */
  private readonly _below = present;
  private readonly _before = new Map<string, unknown>();
  private readonly _recordings: Recording[] = [];
  private readonly _random = Math.random;
  private readonly _draw: Painter['draw'];
  private _canvas: HostElement | null = null;
  private _page?: Canvas;
  private _lastPress = 'nothing was pressed';

  constructor(
    readonly host: Host,
    readonly machine: NodeMachine,
    info: WindowInfo,
    drawsOnDemand = false,
  ) {
    present = this;
    const { painter } = host;
    this._draw = painter.draw.bind(painter);
    if (drawsOnDemand) painter.draw = () => {};
    // The player's entry puts a console of its own in place.
    for (const name of [...Object.keys(host.api), 'windowInfo', 'console'])
      this._before.set(name, scope[name]);
    host.install();
    scope.windowInfo = info;
    // What the engine remembers of the last screen.
    WindowStatic.reset();
    SALInterface.canvasWidth = 0;
    SALInterface.canvasHeight = 0;
    Math.random = sameNumbers();
  }

  /** The player's canvas; for a test without a player it's made on first use. */
  get canvas(): HostElement {
    const { width, height } = windowInfo;
    this._canvas ??= this.host.canvases[0] ?? this.host.api.SAL_getCanvas('stage', true, width, height);
    return this._canvas;
  }

  /** Runs whole frames. */
  async frames(count = 1): Promise<void> {
    const { clock } = this.machine;
    for (let i = 0; i < count; i++) {
      await this._settled();
      while (clock.fireTimer()) await this._settled();
      clock.drawFrame();
      await this._settled();
    }
  }

  /** Runs the frames of this many milliseconds. */
  async wait(milliseconds: number): Promise<void> {
    await this.frames(Math.round(milliseconds / FRAME));
  }

  /** Runs frames until something holds; fails after `patience` milliseconds with the texts on show. */
  async until(condition: () => unknown, patience = PATIENCE): Promise<void> {
    const end = this.machine.clock.now() + patience;
    while (!condition()) {
      if (this.machine.clock.now() >= end) {
        throw new Error(
          `still not so after ${patience} ms: ${condition}\n${this._onShow()}\n${this._lastPress}`,
        );
      }
      await this.frames();
    }
  }

  /** The texts on show in reading order; neighbouring characters of a line are one text. */
  texts(): string[] {
    return visibleTexts(this.host.canvases).map(seen => seen.text);
  }

  /** Whether a text is on show, alone, within another or over several lines. */
  sees(text: string): boolean {
    return this.find(text) !== undefined;
  }

  /** The middle of a text, in canvas pixels. */
  find(text: string, isLowest = false): HostTouch | undefined {
    return findText(visibleTexts(this.host.canvases), text, isLowest);
  }

  /** What a press at a point reaches, topmost first; a failure of `until` tells it of the last press. */
  touched(x: number, y: number): string[] {
    return touchedAt(this._root(), x, y);
  }

  /** Presses and releases at a point, in canvas pixels, with a frame after each. */
  async tap(x: number, y: number): Promise<void> {
    await this.press(x, y);
    await this.release(x, y);
  }

  /** Of several equal texts it taps the highest, unless told otherwise. */
  async tapText(text: string, isLowest = false): Promise<void> {
    const point = this.find(text, isLowest);
    if (!point) throw new Error(`no text "${text}" to tap\n${this._onShow()}`);
    await this.tap(point.x, point.y);
  }

  async press(x: number, y: number): Promise<void> {
    // Texts that nobody has drawn yet have no letters to touch.
    this.host.glyphs.prerender();
    const reached = this.touched(x, y).join(', ') || 'nothing';
    this._lastPress = `the last press, at ${Math.round(x)}, ${Math.round(y)}, reached ${reached}`;
    await this._point('down', x, y);
  }

  /** Drags while pressed; else the mouse hovers. */
  async move(x: number, y: number): Promise<void> {
    await this._point('move', x, y);
  }

  async release(x: number, y: number): Promise<void> {
    await this._point('up', x, y);
  }

  /** Notches, positive when the wheel turns away from the reader; at the middle of the screen unless told otherwise. */
  async turnWheel(amount: number, x = windowInfo.width / 2, y = windowInfo.height / 2): Promise<void> {
    this._surface().turnWheel({ amount, at: { x, y }, way: { x: 0, y: amount * NOTCH } });
    await this.frames();
  }

  /** What is on show: the red, green, blue and opacity of each pixel. */
  pixels(): Buffer {
    return this._look().data();
  }

  /** Saves what is on show to tests/pictures/, for people to look at; answers the file's path. */
  picture(name: string): string {
    const path = join(PICTURES, name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, this._look().toBuffer('image/png'));
    return path;
  }

  /** Notes every call that reaches the host from now on. */
  record(): Recording {
    const recording = new Recording(Object.keys(this.host.api), scope);
    this._recordings.push(recording);
    return recording;
  }

  /** Ends the host and leaves the global object as it was. */
  close(): void {
    this.host.dispose();
    if (present !== this) return;
    present = this._below;
    for (const recording of this._recordings.reverse()) recording.stop();
    Math.random = this._random;
    for (const [name, value] of this._before) {
      if (value === undefined) delete scope[name];
      else scope[name] = value;
    }
  }

  /** Closes after a failure, too: what a broken frame has asked for is answered while there is still a host. */
  async leave(): Promise<void> {
    await this.machine.settled();
    this.close();
  }

  /** Lets everything under way come, and stops a test whose time is up: it would read on beside the next one. */
  private async _settled(): Promise<void> {
    await this.machine.settled();
    if (present !== this) throw new Error('the stage was closed, or another one has come');
  }

  private _look(): Canvas {
    const { canvas } = this._surface();
    // Drawn anew, since the last frame may lie before the last changes.
    this._draw(this._root().view, canvas);
    const { width, height } = canvas;
    if (this._page?.width !== width || this._page.height !== height) this._page = createCanvas(width, height);
    const context = this._page.getContext('2d');
    // The page around the player is black.
    context.fillRect(0, 0, width, height);
    context.drawImage(canvas, 0, 0);
    return this._page;
  }

  private async _point(kind: PointerKind, x: number, y: number): Promise<void> {
    // Texts that nobody has drawn yet have no letters to touch.
    this.host.glyphs.prerender();
    this._surface().point(kind, { x, y });
    await this.frames();
  }

  private _root(): CanvasElement {
    const { canvas } = this._surface();
    return this.host.canvases.find(each => each.surface.canvas === canvas)!;
  }

  private _surface() {
    const surface = this.machine.surfaces.filter(each => !each.disposed).at(-1);
    if (!surface) throw new Error('there is no canvas yet');
    return surface;
  }

  private _onShow(): string {
    const texts = this.texts();
    return texts.length > 0 ? `on show: ${texts.map(text => `"${text}"`).join(', ')}` : 'no text is on show';
  }
}

/** Chance that falls the same way in every run: a linear congruence over 32 bits. */
function sameNumbers(): () => number {
  let state = 1;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

const decoded = new Map<string, Promise<PictureSource>>();

function decodeOnce(machine: NodeMachine): void {
  const { decodePicture } = machine;
  machine.decodePicture = bytes => {
    const digest = createHash('sha1').update(bytes).digest('hex');
    const picture = decoded.get(digest) ?? decodePicture(bytes);
    decoded.set(digest, picture);
    return picture;
  };
}

function delayAnswers({ network, clock }: NodeMachine, delayOf: (url: string) => number): void {
  const send = network.send.bind(network);
  network.send = async request => {
    const delay = delayOf(request.url);
    const reply = await send(request);
    if (delay > 0) await new Promise<void>(come => clock.setTimeout(come, delay));
    return reply;
  };
}

/** Raises a stage; see the top of this file. */
export async function openStage(options: StageOptions = {}): Promise<Stage> {
  const { width = 1080, height = 1920, windowInfo, realTextWidths = false, ...others } = options;
  const { drawsOnDemand, hasLooseActions, pictureDelay = 0, answerDelay = () => 0, ...rest } = others;
  preparePixi();
  const machine = new NodeMachine(rest);
  if (drawsOnDemand) decodeOnce(machine);
  delayAnswers(machine, url => answerDelay(url) || (PICTURE.test(url) ? pictureDelay : 0));
  const host = await Host.create(machine, hasLooseActions ? new LooseActions() : undefined);
  host.glyphs.ruler.fixedWidths = !realTextWidths;
  return new Stage(host, machine, { width, height, plat: 'h5', ...windowInfo }, drawsOnDemand);
}
