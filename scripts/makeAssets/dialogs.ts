import { at, type Context, disc, picture, TURN, upright } from './draw';
import { AMBER, card, EDGE, GLOW, NIGHT, PAPER, WHITE } from './skin/paper';

const BUTTON_INSET = 22;

/** Paper on which dark texts stand. */
const panel = (context: Context, width: number, height: number) => card(context, width, height, PAPER, EDGE);

/** The one of purchases has a flower above the text. */
function purchasePanel(context: Context, width: number, height: number): void {
  panel(context, width, height);
  const size = 88;
  at(context, (width - size) / 2, 52, () => flower(context, size));
}

/** Buttons reach up to the panel's edge: theirs is further inside. */
const inset =
  (paint: typeof mainButton): typeof mainButton =>
  (context, width, height) =>
    at(context, BUTTON_INSET, 0, () => paint(context, width - 2 * BUTTON_INSET, height));

/** What the reader is likely to want: white texts stand on it. */
function mainButton(context: Context, width: number, height: number): void {
  context.fillStyle = upright(context, height, '#d98f3b', '#bb6d28');
  context.beginPath();
  context.roundRect(0, 0, width, height, height / 2);
  context.fill();
}

/** The other way: an amber text stands on it. */
function otherButton(context: Context, width: number, height: number): void {
  context.fillStyle = NIGHT;
  context.beginPath();
  context.roundRect(0, 0, width, height, height / 2);
  context.fill();
}

function shade(context: Context, width: number, height: number): void {
  context.fillStyle = 'rgba(12, 16, 30, 0.62)';
  context.fillRect(0, 0, width, height);
}

/** It's stretched behind the notice that an ending is near; its corners keep their size. */
function tipPlate(context: Context, width: number, height: number): void {
  context.fillStyle = NIGHT;
  context.beginPath();
  context.roundRect(0, 0, width, height, 20);
  context.fill();
}

/** What is paid with on the game platform. */
function flower(context: Context, width: number): void {
  const size = width / 2;
  context.fillStyle = '#f08a8f';
  for (let petal = 0; petal < 5; petal++) {
    const draw = () => {
      disc(context, 0, -size * 0.5, size * 0.38);
      context.fill();
    };
    at(context, size, size, draw, (petal * TURN) / 5);
  }
  context.fillStyle = GLOW[1];
  disc(context, size, size, size * 0.27);
  context.fill();
}

/** What is paid with elsewhere. */
function diamond(context: Context, width: number): void {
  const shape = (points: number[][], colour: string) => {
    context.fillStyle = colour;
    context.beginPath();
    for (const [x, y] of points) context.lineTo(x * width, y * width);
    context.fill();
  };
  shape(
    [
      [0.22, 0.16],
      [0.78, 0.16],
      [0.98, 0.42],
      [0.5, 0.94],
      [0.02, 0.42],
    ],
    '#5b9be0',
  );
  shape(
    [
      [0.36, 0.42],
      [0.64, 0.42],
      [0.5, 0.94],
    ],
    '#a9d2ff',
  );
  shape(
    [
      [0.22, 0.16],
      [0.5, 0.16],
      [0.36, 0.42],
      [0.02, 0.42],
    ],
    '#82b9f2',
  );
}

const SPOKES = 14;

/** A wheel with room for the menu button in it; each spoke is fainter than the one before. */
function aroundButton(context: Context, width: number, height: number): void {
  context.strokeStyle = WHITE;
  context.lineWidth = 9;
  context.lineCap = 'round';
  for (let spoke = 0; spoke < SPOKES; spoke++) {
    context.globalAlpha = (spoke + 1) / SPOKES;
    const draw = () => {
      context.beginPath();
      context.moveTo(0, -60);
      context.lineTo(0, -76);
      context.stroke();
    };
    at(context, width / 2, height / 2, draw, (spoke * TURN) / SPOKES);
  }
}

/** Two arrows that run after each other around the menu button: once more. */
function circlingArrows(context: Context, width: number, height: number): void {
  const radius = 56;
  const half = () => {
    context.beginPath();
    context.arc(0, 0, radius, 0.58 * TURN, TURN);
    context.stroke();
    const head = () => {
      context.beginPath();
      context.moveTo(-9, -1);
      context.lineTo(9, -1);
      context.lineTo(0, 17);
      context.fill();
    };
    at(context, radius, 0, head);
  };
  context.strokeStyle = AMBER;
  context.fillStyle = AMBER;
  context.lineWidth = 8;
  at(context, width / 2, height / 2, half);
  at(context, width / 2, height / 2, half, TURN / 2);
}

/** The dialogs and signs that scenes of a work can show, by their files. */
export const dialogs = {
  'dialog/back.png': picture(600, 400, panel, 'png'),
  'dialog/button.png': picture(300, 84, mainButton, 'png'),
  'dialog/ending-tip.png': picture(80, 60, tipPlate, 'png'),
  'buy-tip/back.png': picture(760, 460, purchasePanel, 'png'),
  'buy-tip/confirm.png': picture(340, 96, inset(mainButton), 'png'),
  'buy-tip/cancel.png': picture(340, 96, inset(otherButton), 'png'),
  'buy-tip/flower.png': picture(42, 42, flower, 'png'),
  'money/flower.png': picture(42, 42, flower, 'png'),
  'money/diamond.png': picture(42, 42, diamond, 'png'),
  'loading/cover.png': picture(10, 10, shade, 'png'),
  'img/try-slow.png': picture(170, 184, aroundButton, 'png'),
  'img/try-again.png': picture(130, 134, circlingArrows, 'png'),
};
