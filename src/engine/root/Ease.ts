/** Turns the elapsed fraction of a step (0 to 1) into the fraction of the way that is done; it may overshoot. */
export type Easing = (t: number) => number;

const FULL_TURN = 2 * Math.PI;
const BACK_AMOUNT = 1.7;
const ELASTIC_PERIOD = 0.3;

/** The easing curves of tweens, each by its usual name, and the factories to make more of them. */
export class Ease {
  static getPowIn(pow: number): Easing {
    return t => t ** pow;
  }

  static getPowOut(pow: number): Easing {
    return t => 1 - (1 - t) ** pow;
  }

  static getPowInOut(pow: number): Easing {
    return t => (t < 0.5 ? 0.5 * (2 * t) ** pow : 1 - 0.5 * Math.abs((2 - 2 * t) ** pow));
  }

  // The back curves are written around t - 1 and t, so that both ends are exact.

  static getBackIn(amount: number): Easing {
    return t => t * t * (t + amount * (t - 1));
  }

  static getBackOut(amount: number): Easing {
    return t => 1 + (t - 1) * (t - 1) * (t - 1 + amount * t);
  }

  static getBackInOut(amount: number): Easing {
    const backIn = Ease.getBackIn(amount * 1.525);
    return t => (t < 0.5 ? 0.5 * backIn(2 * t) : 1 - 0.5 * backIn(2 - 2 * t));
  }

  static getElasticIn(amplitude: number, period: number): Easing {
    const shift = (period / FULL_TURN) * Math.asin(1 / amplitude);
    return t => {
      if (t === 0 || t === 1) return t;
      return -amplitude * 2 ** (10 * (t - 1)) * Math.sin(((t - 1 - shift) * FULL_TURN) / period);
    };
  }

  static getElasticOut(amplitude: number, period: number): Easing {
    const shift = (period / FULL_TURN) * Math.asin(1 / amplitude);
    return t => {
      if (t === 0 || t === 1) return t;
      return amplitude * 2 ** (-10 * t) * Math.sin(((t - shift) * FULL_TURN) / period) + 1;
    };
  }

  /** Misses 0 and 1 by a hair at its ends; a finished step puts the exact values in place. */
  static getElasticInOut(amplitude: number, period: number): Easing {
    const shift = (period / FULL_TURN) * Math.asin(1 / amplitude);
    return t => {
      const u = 2 * t - 1;
      const swing = 0.5 * amplitude * Math.sin(((u - shift) * FULL_TURN) / period);
      return u < 0 ? -swing * 2 ** (10 * u) : swing * 2 ** (-10 * u) + 1;
    };
  }

  static normal(t: number): number {
    return t;
  }

  static readonly quadIn = Ease.getPowIn(2);
  static readonly quadOut = Ease.getPowOut(2);
  static readonly quadInOut = Ease.getPowInOut(2);
  static readonly cubicIn = Ease.getPowIn(3);
  static readonly cubicOut = Ease.getPowOut(3);
  static readonly cubicInOut = Ease.getPowInOut(3);
  static readonly quartIn = Ease.getPowIn(4);
  static readonly quartOut = Ease.getPowOut(4);
  static readonly quartInOut = Ease.getPowInOut(4);
  static readonly quintIn = Ease.getPowIn(5);
  static readonly quintOut = Ease.getPowOut(5);
  static readonly quintInOut = Ease.getPowInOut(5);

  static sineIn(t: number): number {
    return 1 - Ease.sineOut(1 - t);
  }

  static sineOut(t: number): number {
    return Math.sin((t * Math.PI) / 2);
  }

  static sineInOut(t: number): number {
    return 0.5 * (1 - Math.cos(Math.PI * t));
  }

  static readonly backIn = Ease.getBackIn(BACK_AMOUNT);
  static readonly backOut = Ease.getBackOut(BACK_AMOUNT);
  static readonly backInOut = Ease.getBackInOut(BACK_AMOUNT);

  static circIn(t: number): number {
    return 1 - Math.sqrt(1 - t * t);
  }

  static circOut(t: number): number {
    return Math.sqrt(1 - (t - 1) * (t - 1));
  }

  static circInOut(t: number): number {
    return t < 0.5 ? 0.5 * Ease.circIn(2 * t) : 0.5 * Ease.circOut(2 * t - 1) + 0.5;
  }

  static bounceIn(t: number): number {
    return 1 - Ease.bounceOut(1 - t);
  }

  /** Four parabolas, one for each bounce, each 7.5625 = 2.75² steep. */
  static bounceOut(t: number): number {
    const u = 2.75 * t;
    if (u < 1) return u * u;
    if (u < 2) return (u - 1.5) ** 2 + 0.75;
    if (u < 2.5) return (u - 2.25) ** 2 + 0.9375;
    return (u - 2.625) ** 2 + 0.984375;
  }

  static bounceInOut(t: number): number {
    return t < 0.5 ? 0.5 * Ease.bounceIn(2 * t) : 0.5 * Ease.bounceOut(2 * t - 1) + 0.5;
  }

  static readonly elasticIn = Ease.getElasticIn(1, ELASTIC_PERIOD);
  static readonly elasticOut = Ease.getElasticOut(1, ELASTIC_PERIOD);
  static readonly elasticInOut = Ease.getElasticInOut(1, ELASTIC_PERIOD * 1.5);
}
