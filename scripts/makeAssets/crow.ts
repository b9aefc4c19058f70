/*
 * Paints the same crow twice, with its wings up and with its wings down. The crow's middle is
 * moved to (430, 430) and its parts are given from there: negative x lies towards the beak,
 * negative y upwards. They are painted from back to front, the far wing first and the near one
 * last, so their order decides what covers what.
 */
import { at, type Context, disc, picture, TURN } from './draw';

const BODY = '#1f1d2b';
const SHEEN = '#3d3958';

/** A crow that flies to the left, with the dots of an awkward silence behind it. */
const crow = (wingsUp: boolean) =>
  picture(1536, 864, context => {
    context.fillStyle = 'rgba(31, 29, 43, 0.85)';
    for (let i = 0; i < 6; i++) {
      disc(context, 850 + i * 95, 452 + Math.sin(i * 1.3) * 12, 17);
      context.fill();
    }
    at(context, 430, 430, () => paintCrow(context, wingsUp));
  });

function paintCrow(context: Context, wingsUp: boolean): void {
  context.lineJoin = 'round';
  // The far wing first, half hidden by the body.
  context.fillStyle = SHEEN;
  // One wing shape serves both poses: 0.86 of half a turn, about 155 degrees, swings it from above
  // the body to below.
  at(context, 45, 0, () => wing(context), wingsUp ? 0.2 : Math.PI * 0.86, 0.9);
  context.fillStyle = BODY;
  tail(context);
  context.beginPath();
  context.ellipse(0, 10, 165, 78, 0.06, 0, TURN);
  context.fill();
  disc(context, -145, -32, 62);
  context.fill();
  beak(context);
  eye(context);
  context.fillStyle = BODY;
  at(context, -5, 0, () => wing(context), wingsUp ? -0.1 : Math.PI * 0.95);
}

/** Three long feathers, upwards. */
function wing(context: Context): void {
  context.beginPath();
  context.moveTo(-70, 15);
  context.quadraticCurveTo(-60, -190, 60, -300);
  context.quadraticCurveTo(62, -240, 88, -222);
  context.quadraticCurveTo(105, -250, 140, -255);
  context.quadraticCurveTo(118, -190, 132, -160);
  context.quadraticCurveTo(150, -180, 180, -178);
  context.quadraticCurveTo(130, -60, 80, 20);
  context.closePath();
  context.fill();
}

/**
 * Begins and ends at x = 110, inside the ellipse of the body, which is painted afterwards and
 * hides the root.
 */
function tail(context: Context): void {
  context.beginPath();
  context.moveTo(110, -25);
  for (const [x, y] of [
    [305, -52],
    [270, -12],
    [318, 8],
    [268, 30],
    [290, 66],
    [110, 55],
  ])
    context.lineTo(x, y);
  context.closePath();
  context.fill();
}

function beak(context: Context): void {
  context.fillStyle = '#f2a93b';
  context.beginPath();
  // The root lies within the head's disc, about 59 from its middle at a radius of 62, so no gap
  // shows.
  context.moveTo(-196, -62);
  context.lineTo(-292, -34);
  context.lineTo(-204, -26);
  context.closePath();
  context.fill();
  context.fillStyle = '#d98a1f';
  context.beginPath();
  context.moveTo(-204, -22);
  context.lineTo(-268, -6);
  context.lineTo(-192, -2);
  context.closePath();
  context.fill();
}

function eye(context: Context): void {
  context.fillStyle = '#ffffff';
  disc(context, -162, -52, 17);
  context.fill();
  context.fillStyle = BODY;
  disc(context, -168, -50, 7);
  context.fill();
}

/**
 * Painted while the module loads, so this must stand below the constants it uses.
 */
export const crowWingsUp = crow(true);
export const crowWingsDown = crow(false);
