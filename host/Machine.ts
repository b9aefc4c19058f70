import type { HostGameInfo, HostTouch, HostUser } from './HostApi';

/** Time as the host sees it: real in a page, stepped by hand in tests. Nothing else in the host reads a clock. */
export interface HostClock {
  /** Milliseconds; only differences matter. */
  now(): number;
  /** Wall time in milliseconds since 1970. */
  wallTime(): number;
  setTimeout(callback: () => void, delay: number): number;
  setInterval(callback: () => void, period: number): number;
  clear(id: number): void;
  /** Calls once before each drawn frame until the answered function is called. */
  onFrame(callback: () => void): () => void;
}

export interface NetworkRequest {
  url: string;
  method: string;
  headers: Record<string, string>;
  body?: string | Uint8Array | FormData;
  /** A GET that may change something, such as an order: it never goes out a second time by itself. */
  once?: boolean;
  /** Without the reader's logins, for addresses that stories name: they get no more than any passer-by. */
  anonymous?: boolean;
}

export interface NetworkReply {
  status: number;
  bytes: Uint8Array;
  contentType?: string;
}

/** Sends one request; rejects only when it could not go out. */
export interface Network {
  send(request: NetworkRequest): Promise<NetworkReply>;
}

/** Texts by key that outlive the run; `set` throws when the store is full. */
export interface TextStore {
  get(key: string): string | null;
  set(key: string, text: string): void;
  remove(key: string): void;
  clear(): void;
  keys(): string[];
}

export type PointerKind = 'down' | 'move' | 'up' | 'cancel';

/** The width of a finger comes with its touches, in the player's pixels; a mouse has none. */
export type PointerListener = (kind: PointerKind, touch: HostTouch, finger?: number) => void;

/** One turn of the mouse wheel, or of what stands for it on a trackpad. */
export interface WheelTurn {
  /** Notches, positive when it turns away from the reader. */
  readonly amount: number;
  /** Where the pointer is. */
  readonly at: HostTouch;
  /** How far a page would move under the pointer. */
  readonly way: HostTouch;
}

/** What a canvas is drawn on, and where its pointer events come from. */
export interface Surface {
  /** An HTML canvas, or its stand-in in Node; `density` times as large as the player asked for. */
  readonly canvas: HTMLCanvasElement;
  /** Points arrive in the player's pixels. */
  onPointer(listener: PointerListener): void;
  onWheel(listener: (turn: WheelTurn) => void): void;
  dispose(): void;
}

/** A picture that PixiJS can draw from: an image bitmap or a canvas. */
export type PictureSource = ImageBitmap | HTMLCanvasElement | HTMLImageElement;

/** One sound that plays; volume from 0 to 1. */
export interface PlayingSound {
  pause(): void;
  resume(): void;
  stop(): void;
  setVolume(volume: number): void;
}

export interface SoundRequest {
  url: string;
  volume: number;
  loop: boolean;
  onStart(): void;
  /** Ended by itself, or could not be played. */
  onEnd(failure?: string): void;
}

export interface SoundOutput {
  play(request: SoundRequest): PlayingSound;
  preload(url: string): Promise<void>;
}

export interface VideoRequest {
  url: string;
  /** The first picture is there: from now on the source holds the present one, until there is another source. */
  onPicture(source: HTMLVideoElement): void;
  /** Ended by itself, or could not be played. */
  onEnd(failure?: string): void;
}

/** One video that plays, with its sound. After `stop` it reports nothing more. */
export interface PlayingVideo {
  stop(): void;
}

/** What the app around the player answers; a page or a test fills in what it needs. */
export interface Device {
  /** A JSON message to the app; the answer goes back to the sender. Absent: nobody answers. */
  message?(type: string, data: Record<string, unknown>): Promise<unknown> | unknown;
  /** Whether the reader watched the advert to its end. */
  watchAdvert?(mark: unknown): Promise<boolean> | boolean;
  share?(title: string, imageUrl: string): Promise<boolean> | boolean;
  openWebView?(style: unknown, value: unknown): Promise<unknown> | unknown;
  alert?(text: string): void;
  /** What differs from a guest's record. */
  user?(): Partial<HostUser>;
  /** What differs from the record of a reviewed work on a PC. */
  gameInfo?(): Partial<HostGameInfo>;
  /** Settles when the login closes, whatever came of it. */
  login?(): Promise<unknown> | unknown;
  /** Whether the reader has paid. */
  payGoods?(description: string, imageUrl: string): Promise<boolean> | boolean;
  /** Settles when the top-up closes. */
  topUp?(): Promise<unknown> | unknown;
  /** Brings the numbers of flowers in `user` up to date. */
  refreshFlowers?(): Promise<unknown> | unknown;
  /** Settles when the platform's menu closes. */
  openMenu?(): Promise<unknown> | unknown;
  setFullScreen?(fullScreen: boolean): Promise<unknown> | unknown;
  isFullScreen?(): boolean;
  exit?(): void;
}

/** Everything that differs between a page and Node. The rest of the host is one code for both. */
export interface Machine {
  readonly clock: HostClock;
  readonly network: Network;
  readonly store: TextStore;
  readonly sound: SoundOutput;
  readonly device: Device;
  /** The scheme of the page's address, with its colon. */
  readonly protocol: string;
  /** Whether a page's WebGL may be used; without it PixiJS draws with its canvas renderer. */
  readonly webgl: boolean;
  /** Whether turns of the wheel become drags, for players that don't listen to it. */
  readonly dragsByWheel: boolean;
  /** How many pixels surfaces have for each of the player's, along a side: screens may be finer than a work. */
  readonly density: number;
  createSurface(id: string, fullScreen: boolean, width: number, height: number): Surface;
  playVideo(request: VideoRequest): PlayingVideo;
  decodePicture(bytes: Uint8Array, contentType?: string): Promise<PictureSource>;
  createCanvas(width: number, height: number): HTMLCanvasElement;
  /** True goes in when the app is hidden, false when it is back. */
  onVisibility(listener: (hidden: boolean) => void): void;
  /** Calls whenever a lost network is back, until the answered function is called. */
  onOnline(listener: () => void): () => void;
  log(line: string): void;
}
