import { type Context, picture, TURN } from './draw';

const WIDTH = 340;
const HEIGHT = 300;
/** Where the frame's body lies; its tail points to the lower right corner, at which the bubble is held. */
const BODY = { x: 170, y: 150, rx: 146, ry: 126 };

const INK = '#2b2733';

type Outline = (context: Context) => void;

/** A comic frame: its outline with a tail, a soft shadow and a tinted edge. */
function frame(fill: string, edge: string, outline: Outline): Buffer {
  const paint = (context: Context) => {
    const body = () => {
      context.beginPath();
      outline(context);
      context.closePath();
    };
    context.lineJoin = 'round';
    context.save();
    context.shadowColor = 'rgba(20, 16, 40, 0.35)';
    context.shadowBlur = 14;
    context.shadowOffsetY = 5;
    context.strokeStyle = INK;
    context.lineWidth = 16;
    body();
    context.stroke();
    context.restore();
    context.fillStyle = fill;
    body();
    context.fill();
    context.save();
    context.clip();
    context.strokeStyle = edge;
    context.lineWidth = 30;
    body();
    context.stroke();
    context.restore();
  };
  return picture(WIDTH, HEIGHT, paint, 'png');
}

/** The body's outline, in polar steps, broken open where the tail grows out of it. */
function around(context: Context, points: number, radius: (step: number) => number): void {
  const tailFrom = 0.09;
  const tailTo = 0.18;
  for (let i = 0; i <= points; i++) {
    const part = tailTo + (i / points) * (1 - tailTo + tailFrom);
    const r = radius(i);
    context.lineTo(
      BODY.x + Math.cos(part * TURN) * BODY.rx * r,
      BODY.y + Math.sin(part * TURN) * BODY.ry * r,
    );
  }
  context.lineTo(WIDTH - 14, HEIGHT - 14);
}

/** The frames of the emotion bubbles, in the order of their numbers. */
export const bubbles = [
  // Speech
  frame('#ffffff', '#e6f0ff', context => around(context, 80, () => 1)),
  // A shout
  frame('#fff6c9', '#ffd85c', context => around(context, 26, step => (step % 2 ? 0.84 : 1.04))),
  // A thought
  frame('#ffffff', '#f9d5e5', context =>
    around(context, 160, step => 0.92 + 0.09 * Math.abs(Math.sin((step / 160) * Math.PI * 9))),
  ),
  // A shiver
  frame('#e4f7ef', '#a9dfc8', context => around(context, 120, step => 0.97 + 0.035 * Math.sin(step * 1.05))),
];
