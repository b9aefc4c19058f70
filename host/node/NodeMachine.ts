import { Image } from '@napi-rs/canvas';
import type { Device, Machine, PictureSource, PlayingVideo, TextStore, VideoRequest } from '../Machine';
import { SteppedClock } from '../time/SteppedClock';
import { type Answer, type AnswerRequest, FileNetwork } from './FileNetwork';
import { lengthOf } from './lengthOf';
import { MemoryStore } from './MemoryStore';
import { MemorySurface } from './MemorySurface';
import { makeCanvas } from './pixiInNode';
import { SilentOutput } from './SilentOutput';

export interface NodeOptions {
  /** What the network has, by address or by the end of its path. */
  files?: Record<string, Answer>;
  /** Asked before the files. */
  answer?: AnswerRequest;
  /** Lengths of sounds in milliseconds, by address or file name; null for one that can't be had. */
  sounds?: Record<string, number | null>;
  /** Milliseconds that the file of a sound takes to come. */
  soundDelay?: (url: string) => number;
  /** Lengths of videos, given like those of sounds; without one a video is over at once. */
  videos?: Record<string, number | null>;
  /** What the app around the player answers. */
  device?: Device;
  /** Turns of the wheel become drags. */
  dragsByWheel?: boolean;
  /** Pixels of the surfaces for each of the player's. */
  density?: number;
  /** Texts kept from an earlier run. */
  store?: TextStore;
}

/**
 * A device without a screen: its clock moves by hand, its sounds are silent and its network is a list. Tests and
 * benchmarks run the player on it, and do to it what a reader and his phone would.
 */
export class NodeMachine implements Machine {
  readonly clock = new SteppedClock();
  readonly network: FileNetwork;
  readonly store: TextStore;
  readonly sound: SilentOutput;
  readonly device: Device;
  readonly protocol = 'http:';
  readonly webgl = false;
  readonly dragsByWheel: boolean;
  readonly density: number;
  readonly surfaces: MemorySurface[] = [];
  /** The lines of the host's log. */
  readonly lines: string[] = [];
  private readonly _videos: Record<string, number | null>;
  private readonly _visibility: ((hidden: boolean) => void)[] = [];
  private readonly _online = new Set<() => void>();

  constructor({
    files,
    answer,
    sounds,
    soundDelay,
    videos = {},
    device = {},
    dragsByWheel = false,
    density = 1,
    store = new MemoryStore(),
  }: NodeOptions = {}) {
    this.network = new FileNetwork(files, answer);
    this.sound = new SilentOutput(this.clock, sounds, soundDelay);
    this._videos = videos;
    this.device = device;
    this.dragsByWheel = dragsByWheel;
    this.density = density;
    this.store = store;
  }

  createSurface(_id: string, _fullScreen: boolean, width: number, height: number): MemorySurface {
    const surface = new MemorySurface(width * this.density, height * this.density);
    this.surfaces.push(surface);
    return surface;
  }

  createCanvas(width: number, height: number): HTMLCanvasElement {
    return makeCanvas(width, height);
  }

  /** Shows nothing and keeps time. */
  playVideo({ url, onEnd }: VideoRequest): PlayingVideo {
    const length = lengthOf(url, this._videos, 0);
    const end = () => onEnd(length === null ? 'no such video' : undefined);
    const timer = this.clock.setTimeout(end, length ?? 0);
    return { stop: () => this.clock.clear(timer) };
  }

  /** Decodes within the call, so that pictures are ready in the order they were asked for. */
  async decodePicture(bytes: Uint8Array): Promise<PictureSource> {
    const image = new Image();
    image.onerror = () => {};
    image.src = bytes;
    if (!image.width || !image.height) throw new Error('not a picture');
    const canvas = makeCanvas(image.width, image.height);
    canvas.getContext('2d').drawImage(image, 0, 0);
    return canvas;
  }

  onVisibility(listener: (hidden: boolean) => void): void {
    this._visibility.push(listener);
  }

  /** Sends the app to the background, or brings it back. */
  hide(hidden: boolean): void {
    for (const listener of this._visibility) listener(hidden);
  }

  onOnline(listener: () => void): () => void {
    this._online.add(listener);
    return () => this._online.delete(listener);
  }

  /** The network is back. */
  goOnline(): void {
    for (const listener of [...this._online]) listener();
  }

  log(line: string): void {
    this.lines.push(line);
  }

  /** Done when no promise, request or picture is under way any more; the clock stands still meanwhile. */
  async settled(): Promise<void> {
    do await new Promise(resolve => setImmediate(resolve));
    while (this.network.underWay > 0);
  }
}
