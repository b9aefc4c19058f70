import type { LSprite } from '../../root/LSprite';
import { Tween } from '../../root/Tween';

const VALUES = ['x', 'y', 'myScaleX', 'myScaleY'] as const;

/** Where a picture stands, in fractions of the screen, and the scale that the story gives it. */
export type Place = Record<(typeof VALUES)[number], number>;

/** A move or a scale, and how far it still keeps the picture from the end of its course. */
interface Change {
  /** How much of it is still to come, from 1 to 0. */
  left: number;
  by: Place;
  tween?: Tween;
}

const courses = new WeakMap<LSprite, PictureCourse>();

/**
 * The way of a picture that is moved and scaled over time, often both at once, and a scale moves it, too. Each change
 * begins where those before it lead, so that they end where they would have ended one after another.
 */
export class PictureCourse {
  private readonly _end: Place;
  private readonly _changes: Record<'move' | 'scale', Change> = { move: noChange(), scale: noChange() };

  /** The course that the picture is on, or a new one from where it stands. */
  static of(picture: LSprite): PictureCourse {
    const former = courses.get(picture);
    if (former?._isUnderWay) return former;
    const course = new PictureCourse(picture);
    courses.set(picture, course);
    return course;
  }

  private constructor(private readonly _picture: LSprite) {
    const { x, y, myScaleX, myScaleY } = _picture;
    this._end = { x, y, myScaleX, myScaleY };
  }

  /** Where the picture will be when everything has ended. */
  get end(): Readonly<Place> {
    return this._end;
  }

  /** Leads the picture elsewhere within so many milliseconds, from where it's seen now. It takes over from the last change of its kind. */
  lead(kind: 'move' | 'scale', end: Partial<Place>, time: number, clock: typeof Tween = Tween): void {
    const change = this._changes[kind];
    change.tween?.remove();
    for (const name of VALUES) {
      const next = end[name] ?? this._end[name];
      change.by[name] = change.by[name] * change.left + next - this._end[name];
      this._end[name] = next;
    }
    const play = (done: number) => {
      change.left = 1 - done;
      this._place();
    };
    if (time > 0) change.tween = clock.get(this._picture).play(play, time);
    else play(1);
  }

  private get _isUnderWay(): boolean {
    return Object.values(this._changes).some(({ tween }) => tween?.isActive);
  }

  private _place(): void {
    const { move, scale } = this._changes;
    for (const name of VALUES) {
      const value = this._end[name] - move.left * move.by[name] - scale.left * scale.by[name];
      if (value !== this._picture[name]) this._picture[name] = value;
    }
  }
}

const noChange = (): Change => ({ left: 0, by: { x: 0, y: 0, myScaleX: 0, myScaleY: 0 } });
