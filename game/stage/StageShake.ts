import type { OContainer } from '../display/OContainer';

/** What moves a layer to and fro: the distance grows and shrinks between twice the power on both sides. */
export class StageShake {
  shakePower = 0;
  shakeSpeed = 0;
  /** Frames left. A rest below one isn't counted any more: it shakes on until it passes the middle. */
  shakeDuration = 0;
  /** 1 outwards, -1 back, 0 while it turns. */
  shakeDirection = 1;
  /** Pixels from the middle. */
  shake = 0;
  shakeInfinite = false;

  constructor(private readonly _shaken: OContainer) {}

  /** Frames; -1 shakes until it's stopped. */
  start(power: number, speed: number, duration: number): void {
    this.shakePower = power;
    this.shakeSpeed = speed;
    this.shakeDuration = duration;
    this.shakeDirection = 1;
    this.shake = 0;
    this.shakeInfinite = duration === -1;
  }

  stop(): void {
    this.start(0, 0, 0);
    this._shaken.setPosition(0, 0);
  }

  update(): void {
    if (this.shakeDuration < 1 && this.shake === 0 && !this.shakeInfinite) return;
    this._step();
    if (this.shakeDuration >= 1) this.shakeDuration--;
    if (this.shakeDuration <= 0 && !this.shakeInfinite) this._shaken.setPosition(0, 0);
    else this._shaken.setPosition(eitherSide(this.shake), eitherSide(this.shake));
  }

  private _step(): void {
    const { shakePower: power, shakeSpeed: speed } = this;
    const next = this.shake + (power * speed * this.shakeDirection) / 10;
    const isLast = !this.shakeInfinite && this.shakeDuration <= 1;
    this.shake = isLast && this.shake * next < 0 ? 0 : next;
    if (this.shake > 2 * power) this.shakeDirection--;
    else if (this.shake < -2 * power) this.shakeDirection++;
  }
}

function eitherSide(distance: number): number {
  return Math.random() < 0.5 ? distance : -distance;
}
