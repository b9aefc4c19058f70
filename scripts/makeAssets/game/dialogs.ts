/*
 * Paints dialogs, their buttons and small signs as PNG files, kept by name in one table and
 * painted while the module loads. The table gives each picture's size and the Paint works from it,
 * so one Paint can serve several files: notice fills three, and button two in different colours.
 * Grounds are painted first and details on top of them.
 */
import { type Context, disc, type Paint, TURN, upright } from '../draw';
import { AMBER, DUSK, EDGE, GLOW, NIGHT, PALE_INK, PAPER } from '../skin/paper';
import { crossOf, flower, png, strokes } from './parts';

/** Dialogs and buttons are stretched: so much of each edge keeps its size. */
const CORNER = 8;
/** The band at the head of a dialog, as its stretching leaves it alone. */
const BAND = 52;

const shade: Paint = (context, width, height) => {
  context.fillStyle = 'rgba(12, 16, 30, 0.66)';
  context.fillRect(0, 0, width, height);
};

function card(context: Context, width: number, height: number, radius: number): void {
  context.fillStyle = PAPER[0];
  context.beginPath();
  context.roundRect(0, 0, width, height, radius);
  context.fill();
  context.strokeStyle = EDGE;
  context.lineWidth = 1;
  context.beginPath();
  // A stroke lies half on either side of its path. Half a pixel further in, the line fills the
  // outermost pixels instead of losing half its width outside the picture.
  context.roundRect(0.5, 0.5, width - 1, height - 1, radius);
  context.stroke();
}

/** Has a band at its head. The ornament in it looks right at every width to which it's stretched. */
const question: Paint = (context, width, height) => {
  card(context, width, height, 10);
  // Ends at the band and not at the picture's foot, so the whole run of DUSK shows within 52
  // pixels.
  context.fillStyle = upright(context, BAND, ...DUSK);
  context.beginPath();
  // Rounded like the card above, square below where the paper goes on.
  context.roundRect(0, 0, width, BAND, [10, 10, 0, 0]);
  context.fill();
  context.fillStyle = AMBER;
  context.fillRect(0, BAND - 2, width, 2);
  // One pixel above the band's middle, since the amber line takes the lowest two: (52 - 2) / 2 =
  // 25.
  const [x, y] = [width / 2, BAND / 2 - 1];
  const line = context.createLinearGradient(x - 110, 0, x + 110, 0);
  line.addColorStop(0, 'rgba(255, 212, 142, 0)');
  line.addColorStop(0.5, 'rgba(255, 212, 142, 1)');
  line.addColorStop(1, 'rgba(255, 212, 142, 0)');
  context.fillStyle = line as unknown as CanvasGradient;
  context.fillRect(x - 110, y - 0.75, 220, 1.5);
  context.fillStyle = GLOW[1];
  context.beginPath();
  // On an empty path the first lineTo only sets the start, and fill closes the shape.
  for (const [dx, dy] of [
    [-15, 0],
    [0, -5],
    [15, 0],
    [0, 5],
  ])
    context.lineTo(x + dx, y + dy);
  context.fill();
};

const notice: Paint = (context, width, height) => card(context, width, height, 16);

const button =
  (...colours: string[]): Paint =>
  (context, width, height) => {
    // The colours run downwards, so stretching in width leaves them as they are.
    context.fillStyle = upright(context, height, ...colours);
    context.beginPath();
    context.roundRect(0, 0, width, height, CORNER);
    context.fill();
  };

const limitHead: Paint = (context, width, height) => {
  context.fillStyle = upright(context, height, ...DUSK);
  context.beginPath();
  context.roundRect(0, 0, width, height, [12, 12, 0, 0]);
  context.fill();
  context.fillStyle = AMBER;
  context.fillRect(0, height - 2, width, 2);
};

/** Waves that reach nobody. */
const offline: Paint = (context, width, height) => {
  const [x, y] = [width / 2, height * 0.7];
  context.fillStyle = '#e9e2ef';
  disc(context, width / 2, height / 2, width / 2);
  context.fill();
  context.strokeStyle = PALE_INK;
  context.lineWidth = 6;
  context.lineCap = 'round';
  for (const radius of [16, 29]) {
    context.beginPath();
    // 0.75 of a turn points straight up, so each wave spans 0.11 to either side of it, about 79
    // degrees in all.
    context.arc(x, y, radius, TURN * 0.64, TURN * 0.86);
    context.stroke();
  }
  context.fillStyle = PALE_INK;
  disc(context, x, y - 2, 5);
  context.fill();
  const line: [number, number][] = [
    [-18, -20],
    [18, 20],
  ];
  // The strike is drawn twice: first broad in the disc's colour, which cuts the waves, then
  // narrower in red, so that a gap stays on both sides of it.
  strokes(context, width / 2, height / 2, 12, '#e9e2ef', line);
  strokes(context, width / 2, height / 2, 5, '#c4585f', line);
};

const close: Paint = (context, width, height) =>
  strokes(context, width / 2, height / 2 - 4, 3.5, PALE_INK, ...crossOf(8));

const payment: Paint = (context, width, height) => flower(context, width / 2, height / 2 + 1, width / 2);

const coolDown: Paint = (context, width, height) => {
  context.fillStyle = 'rgba(20, 27, 56, 0.82)';
  context.beginPath();
  context.roundRect(0, 0, width, height, height / 2);
  context.fill();
};

/** What asks and tells over everything else. */
export const dialogPictures = {
  'autoSave/mask.png': png(16, 16, shade),
  'autoSave/autobg.png': png(360, 220, question),
  'autoSave/autojx.png': png(145, 46, button('#dc9440', '#bd6f29')),
  'autoSave/autoks.png': png(145, 46, button('#3a4a78', NIGHT)),
  'autoSave/addictionTitleBg.png': png(480, 86, limitHead),
  'autoSave/addictionContentBg.png': png(480, 270, notice),
  'hpLock/h_hpbg.png': png(480, 320, notice),
  'hpLock/s_hpbg.png': png(480, 320, notice),
  'hpLock/error.png': png(80, 80, offline),
  'hpLock/close.png': png(42, 42, close),
  'adList/adCountDown.png': png(320, 30, coolDown),
  'pelMenuBtn/commen/oflowerIcon.png': png(42, 42, payment),
};
