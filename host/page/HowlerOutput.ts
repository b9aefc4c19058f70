import { Howl, Howler, type HowlOptions } from 'howler';
import type { PlayingSound, SoundOutput, SoundRequest } from '../Machine';
import { onGesture } from './onGesture';

/** Decoded sounds are large, some 20 MB a minute: this much stays at hand, the latest used. */
const KEPT_SECONDS = 300;

/**
 * Addresses often end in a bare hash, which tells Howler no format. Any format that every browser plays opens
 * its gate; the browser itself looks at the bytes.
 */
const FORMAT = ['wav'];

/** Milliseconds: a sound that is cut off within a wave clicks. What is heard lags behind the page. */
const FADE_OUT = 20;
/** How far what is heard may be ahead of the page's time, in milliseconds. */
const AHEAD = 50;
const FADED = 150;

interface SoundFile {
  howl: Howl;
  loaded: Promise<void>;
}

/** Plays through Howler, and wakes the browser's sound at the first tap where it sleeps until then. */
export class HowlerOutput implements SoundOutput {
  /** While one of these stands, Howler keeps what it has decoded. The longest unused comes first. */
  private readonly _files = new Map<string, SoundFile>();

  constructor() {
    // A sleeping output would swallow the start of the next short sound.
    Howler.autoSuspend = false;
    // Howler would ask when a finger comes down, which is too early for browsers: they refuse and complain.
    Howler.autoUnlock = false;
    onGesture(wake);
  }

  play(request: SoundRequest): PlayingSound {
    return new HowlerSound(request, this.preload(request.url));
  }

  preload(url: string): Promise<void> {
    const file = this._files.get(url) ?? this._load(url);
    this._files.delete(url);
    this._files.set(url, file);
    return file.loaded;
  }

  private _load(url: string): SoundFile {
    const howl = newHowl(url, {});
    const loaded = new Promise<void>((resolve, reject) => {
      howl.once('load', () => {
        this._trim();
        resolve();
      });
      howl.once('loaderror', (_id, error) => {
        this._drop(url);
        reject(new Error(reason(error)));
      });
    });
    return { howl, loaded };
  }

  private _trim(): void {
    let seconds = 0;
    for (const [url, { howl }] of [...this._files].reverse()) {
      if (seconds > KEPT_SECONDS && howl.state() === 'loaded') this._drop(url);
      else seconds += howl.duration();
    }
  }

  private _drop(url: string): void {
    this._files.get(url)?.howl.unload();
    this._files.delete(url);
  }
}

/** One sound on its way from the request to its end. */
class HowlerSound implements PlayingSound {
  /** Absent until the sound may be heard. */
  private _howl: Howl | null = null;
  private _volume: number;
  private _paused = false;
  private _over = false;

  constructor(
    private readonly _request: SoundRequest,
    loaded: Promise<void>,
  ) {
    this._volume = _request.volume;
    loaded.then(outputAwake).then(
      () => this._start(),
      (error: Error) => this._end(error.message),
    );
  }

  pause(): void {
    this._paused = true;
    this._howl?.pause();
  }

  resume(): void {
    this._paused = false;
    const howl = this._howl;
    if (!howl) return;
    // Howler would ask for the device once, and stay silent where a call still has it.
    wake();
    void outputAwake().then(() => {
      if (this._howl === howl && !this._paused && !howl.playing()) howl.play();
    });
  }

  stop(): void {
    this._over = true;
    const howl = this._howl;
    this._howl = null;
    if (!howl?.playing()) {
      howl?.unload();
      return;
    }
    fadeOut(howl, this._volume);
    setTimeout(() => howl.unload(), FADED);
  }

  setVolume(volume: number): void {
    this._volume = volume;
    this._howl?.volume(volume);
  }

  private _start(): void {
    if (this._over) return;
    const { url, loop, onStart } = this._request;
    const howl = newHowl(url, { volume: this._volume, loop });
    this._howl = howl;
    howl.on('playerror', (_id, error) => this._end(reason(error)));
    howl.on('loaderror', (_id, error) => this._end(reason(error)));
    if (!loop) howl.on('end', () => this._end());
    if (!this._paused) howl.play();
    // In a busy page Howler tells of it late.
    if (howl.playing()) onStart();
    else howl.once('play', onStart);
  }

  private _end(failure?: string): void {
    if (this._over) return;
    this.stop();
    this._request.onEnd(failure);
  }
}

/** Also brings sound back that the device has taken away, for a call for example. While that lasts it's refused. */
function wake(): void {
  if (Howler.ctx && Howler.ctx.state !== 'running') Howler.ctx.resume().catch(() => {});
}

/** Settles when sounds can be heard. In Howler's own queue, one that is stopped meanwhile would still sound briefly. */
async function outputAwake(): Promise<void> {
  const { ctx, usingWebAudio } = Howler;
  while (usingWebAudio && ctx.state !== 'running') {
    await new Promise(resolve => ctx.addEventListener('statechange', resolve, { once: true }));
  }
}

function newHowl(url: string, options: Omit<HowlOptions, 'src' | 'format'>): Howl {
  return new Howl({ ...options, src: [url], format: FORMAT, xhr: { headers: { Accept: 'audio/*' } } });
}

/** Howler's errors are texts, or the number of a media error. */
function reason(error: unknown): string {
  return typeof error === 'number' ? `media error ${error}` : String(error ?? 'unknown format');
}

/**
 * Howler's own fade begins at the page's time. What is heard is ahead of that by some milliseconds, and a fade that short
 * would be over before it begins.
 */
function fadeOut(howl: Howl, volume: number): void {
  const [sound] = (howl as unknown as { _sounds: { _node?: Partial<GainNode> }[] })._sounds;
  const gain = sound?._node?.gain;
  if (!gain) {
    howl.fade(volume, 0, FADE_OUT);
    return;
  }
  const start = Howler.ctx.currentTime + AHEAD / 1000;
  gain.setValueAtTime(volume, start);
  gain.linearRampToValueAtTime(0, start + FADE_OUT / 1000);
}
