import { Sprite } from 'pixi.js';
import type { Host } from '../Host';
import { Element } from './Element';

/** Particles on the canvas for each step of strength, which is the weather's type. */
const DENSITY = 40;
const STRONGEST = 5;

/** Pixels for each frame, and how far a particle sways to the sides. */
const SLOWEST = 2;
const FASTEST = 6;
const SWAY = 0.8;

interface Particle {
  readonly sprite: Sprite;
  readonly speed: number;
  readonly phase: number;
}

/** A picture that falls all over the canvas in many copies. Type 0 is no weather; higher ones bring more of it. */
export class WeatherElement extends Element {
  override readonly kind = 'weather';
  private _particles: Particle[] = [];
  private _frame = 0;
  private _kept = false;
  /** Everybody sees the same weather, so that a run looks the same every time. */
  private _seed = 1;

  constructor(
    private readonly _host: Host,
    private readonly _url: string,
  ) {
    super();
    _host.moving.add(this);
    this._load();
  }

  private _load(): void {
    const { pictures, machine } = this._host;
    if (!this._url) return;
    pictures.load(this._url).then(
      texture => {
        if (this.destroyed || this._kept) return;
        pictures.keep(this._url);
        this._kept = true;
        for (const { sprite } of this._particles) sprite.texture = texture;
      },
      error => machine.log(`the weather's picture is missing: ${error}`),
    );
  }

  get width(): number {
    return this._host.canvases[0]?.width ?? 0;
  }

  get height(): number {
    return this._host.canvases[0]?.height ?? 0;
  }

  setSize(_width: number, _height: number): void {}

  /** A picture that got lost is asked for once more. */
  override reset(content: unknown): void {
    if (!this._kept) this._load();
    const strength = Math.min(Math.max(Math.floor(Number(content)) || 0, 0), STRONGEST);
    while (this._particles.length > strength * DENSITY) this._particles.pop()!.sprite.destroy();
    while (this._particles.length < strength * DENSITY) this._particles.push(this._make());
  }

  step(): void {
    this._frame++;
    for (const { sprite, speed, phase } of this._particles) {
      sprite.x += Math.sin(this._frame / 40 + phase) * SWAY;
      sprite.y += speed;
      if (sprite.y < this.height) continue;
      sprite.y = -sprite.height;
      sprite.x = this._random() * this.width;
    }
  }

  protected override _free(): void {
    this._host.moving.delete(this);
    for (const { sprite } of this._particles) sprite.destroy();
    this._particles = [];
    if (this._kept) this._host.pictures.release(this._url);
  }

  private _make(): Particle {
    const sprite = this.view.addChild(new Sprite(this._host.pictures.peek(this._url)));
    sprite.position.set(this._random() * this.width, this._random() * this.height);
    sprite.scale.set(0.5 + this._random() / 2);
    return { sprite, speed: SLOWEST + this._random() * (FASTEST - SLOWEST), phase: this._random() * 7 };
  }

  private _random(): number {
    this._seed = (this._seed * 16807) % 2147483647;
    return this._seed / 2147483647;
  }
}
