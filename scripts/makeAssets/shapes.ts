/*
 * Draws small shapes at unit size, which callers move and scale to where they want them. The path
 * functions only leave a path behind, so that a caller can fill it or stroke it at its own scale;
 * the others also fill it, in the colour already set.
 */
import { type Context, TURN } from './draw';

/** Shapes around the origin, about 2 across. */
export type Shape = (context: Context) => void;

/** Only the way around it. */
export const heartPath: Shape = context => {
  context.beginPath();
  context.moveTo(0, 0.9);
  context.bezierCurveTo(-1.5, -0.1, -0.8, -1.1, 0, -0.4);
  context.bezierCurveTo(0.8, -1.1, 1.5, -0.1, 0, 0.9);
  context.closePath();
};

export const heart: Shape = context => {
  heartPath(context);
  context.fill();
};

/** The way around a star with so many points, deeper the smaller `inner` is. */
export const starPath =
  (points: number, inner: number): Shape =>
  context => {
    context.beginPath();
    for (let i = 0; i < points * 2; i++) {
      // Five points make ten corners, 36 degrees apart, the first at (0, -1).
      const angle = (i / points / 2) * TURN - TURN / 4;
      const radius = i % 2 ? inner : 1;
      context.lineTo(Math.cos(angle) * radius, Math.sin(angle) * radius);
    }
    context.closePath();
  };

export const star =
  (points: number, inner: number): Shape =>
  context => {
    starPath(points, inner)(context);
    context.fill();
  };

/** Four thin rays, as light breaks on glass. */
export const sparkle: Shape = context => {
  context.beginPath();
  context.moveTo(0, -1);
  // Each side bends towards the origin, its control point, which keeps the rays thin.
  for (const [x, y] of [
    [1, 0],
    [0, 1],
    [-1, 0],
    [0, -1],
  ])
    context.quadraticCurveTo(0, 0, x, y);
  context.fill();
};

export const petal: Shape = context => {
  context.beginPath();
  context.moveTo(0, 1);
  context.bezierCurveTo(-1, 0.4, -0.8, -0.8, -0.15, -0.9);
  // The outer end has a notch: its middle lies at -0.7, its two sides at -0.9.
  context.lineTo(0, -0.7);
  context.lineTo(0.15, -0.9);
  context.bezierCurveTo(0.8, -0.8, 1, 0.4, 0, 1);
  context.fill();
};

export const leaf: Shape = context => {
  context.beginPath();
  context.moveTo(0, -1.2);
  // A curve goes only halfway to its control point, so the leaf is 0.42 wide at most.
  context.quadraticCurveTo(0.42, -0.1, 0, 1.2);
  context.quadraticCurveTo(-0.42, -0.1, 0, -1.2);
  context.fill();
};

export const feather: Shape = context => {
  context.beginPath();
  context.moveTo(0, 1.1);
  context.bezierCurveTo(-0.75, 0.4, -0.5, -0.9, 0.25, -1.2);
  context.bezierCurveTo(0.65, -0.5, 0.5, 0.5, 0, 1.1);
  context.fill();
  context.save();
  // The strokes now erase instead of painting, as far as the stroke colour is opaque, and they
  // also take what already lay beneath. `restore` must follow, or later drawing would erase too.
  context.globalCompositeOperation = 'destination-out';
  context.lineWidth = 0.05;
  context.beginPath();
  for (const y of [-0.55, -0.15, 0.25]) {
    context.moveTo(0.08, y + 0.2);
    context.lineTo(0.6, y - 0.15);
    context.moveTo(0.05, y + 0.3);
    context.lineTo(-0.6, y);
  }
  context.stroke();
  context.restore();
};
