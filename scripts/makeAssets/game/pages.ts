/*
 * Paints pictures that fill the screen, the parts of a loading bar and the guides to the save
 * screen. Welcome pictures and guides are made once for each entry of SIZES and carry the size in
 * their names. They scale by the shorter side, so an upright and a wide work with the same sides
 * get marks of equal size. night lies under the welcome picture and also serves as a background by
 * itself.
 */
import { at, type Context, disc, drawHills, glow, type Paint, upright } from '../draw';
import { AMBER, GLOW, NIGHT, PAPER, WHITE } from '../skin/paper';
import { wheelOf } from '../wheel';
import { flower, jpeg, png, write } from './parts';
import { cloud, device } from './stage';

/** The sizes in which works are made. */
const SIZES = [
  [800, 600],
  [960, 540],
  [1280, 720],
  [1920, 1080],
  [540, 960],
  [720, 1280],
  [1080, 1920],
] as const;

/** A night without anything in it that a work could disagree with; it's stretched to any shape. */
const night: Paint = (context, width, height) => {
  context.fillStyle = upright(context, height, '#141b38', '#26335a', '#4a4468');
  context.fillRect(0, 0, width, height);
  const hills = [
    { top: 0.78, wave: 0.035, colour: '#243055' },
    { top: 0.87, wave: 0.025, colour: '#1c2647' },
  ];
  for (const [at, each] of hills.entries()) {
    // A step of 4 divides every width used here, so the last point lies on the right edge. With
    // the default of 12, hills 800 wide would end at 792 and slant to the corner from there. The
    // second range starts 2 radians further on, so the crests don't line up.
    drawHills(context, width, height, each, { from: at * 2, step: 4 });
  }
};

/** The platform's name beside its sign. */
function wordmark(context: Context, x: number, y: number, size: number): void {
  context.font = `600 ${size}px "Noto Sans CJK SC", sans-serif`;
  // Measured before anything is painted, as the sign's place depends on it. Sign, gap and name are
  // centred as one: at size 50 they take 62 + 12 + the name's width.
  const width = context.measureText('Pelora').width;
  const sign = size * 0.62;
  const left = x - (width + sign * 2 + size * 0.24) / 2;
  flower(context, left + sign, y, sign);
  write(context, 'Pelora', left + sign * 2 + size * 0.24 + width / 2, y + size * 0.02, size, PAPER[0], 600);
}

const welcome: Paint = (context, width, height) => {
  night(context, width, height);
  const unit = Math.min(width, height);
  glow(context, width / 2, height * 0.46, unit * 0.42, 'rgba(255, 212, 142, 0.16)', 'rgba(255, 212, 142, 0)');
  wordmark(context, width / 2, height * 0.46, unit * 0.13);
};

/** Stands where a review has taken a picture back. */
const withheld: Paint = (context, width, height) => {
  context.fillStyle = upright(context, height, '#3a4158', '#2a3046');
  context.fillRect(0, 0, width, height);
  // The measures below are meant for a shorter side of 540; a picture of 1280 x 720 enlarges them
  // by 4/3.
  const unit = Math.min(width, height) / 540;
  const frame = () => {
    context.strokeStyle = '#8d96b3';
    context.fillStyle = '#8d96b3';
    context.lineWidth = 5;
    context.beginPath();
    context.roundRect(-48, -36, 96, 72, 10);
    context.stroke();
    disc(context, -20, -10, 8);
    context.fill();
    context.beginPath();
    for (const [x, y] of [
      [-38, 26],
      [-12, 2],
      [2, 14],
      [18, -6],
      [38, 26],
    ])
      context.lineTo(x, y);
    context.fill();
  };
  at(context, width / 2, height / 2 - 30 * unit, frame, 0, unit);
  write(context, '图片正在审核', width / 2, height / 2 + 44 * unit, 24 * unit, '#c2c9de');
};

// The bar of a start

const BAR = { width: 392, height: 20 };
/**
 * Leaves the same margin of the bar all around: (392 - 380) / 2 = 6 at the ends, (20 - 8) / 2 = 6
 * above and below.
 */
const FILL = { width: 380, height: 8 };

const pill =
  (...colours: string[]): Paint =>
  (context, width, height) => {
    const fill = context.createLinearGradient(0, 0, width, 0);
    // With a single colour the number less one is 0, and dividing by 1 instead puts that colour at
    // the start.
    for (const [at, colour] of colours.entries()) fill.addColorStop(at / (colours.length - 1 || 1), colour);
    context.fillStyle = fill;
    context.beginPath();
    context.roundRect(0, 0, width, height, height / 2);
    context.fill();
  };

// The guide to the save screen

interface Guide {
  icon: (context: Context, colour: string) => void;
  title: string;
  lines: string[];
  /** Of the tab, as the save screen has it, in a game of 540 or fewer pixels in height. */
  y: number;
}

const LOCAL: Guide = {
  icon: device,
  title: '本地存档',
  lines: ['存档保存在这台设备上，', '没有网络也能读取。'],
  y: 30,
};
const CLOUD: Guide = {
  icon: cloud,
  title: '云存档',
  lines: ['登录后存到云端，', '换一台设备也能接着看。'],
  y: 100,
};

/** Everything is dark but a tab, and a note says what it's for. */
const guide =
  ({ icon, title, lines, y }: Guide): Paint =>
  (context, width, height) => {
    // Larger works have larger tabs.
    const unit = Math.max(1, Math.min(width, height) / 540);
    const tab = { x: width - 60 * unit, y: y * unit, width: 60 * unit, height: 62 * unit };
    context.fillStyle = 'rgba(12, 16, 30, 0.78)';
    // Under the even-odd rule the rounded shape inside the rectangle stays unpainted, which leaves
    // the tab visible. It reaches 15 pixels past the right edge, so it looks open to that side.
    context.beginPath();
    context.rect(0, 0, width, height);
    context.roundRect(tab.x - 5, tab.y - 5, tab.width + 20, tab.height + 10, 16);
    context.fill('evenodd');
    context.strokeStyle = GLOW[1];
    context.lineWidth = 3;
    context.beginPath();
    context.roundRect(tab.x - 5, tab.y - 5, tab.width + 20, tab.height + 10, 16);
    context.stroke();
    const note = { width: 300, height: 146 };
    const middle = tab.y + tab.height / 2;
    // The arrow stands 34 units below the note's top: at unit 1 the local tab has its middle at
    // 61, so the note begins at 27. For a tab too near the top the note would stop at 14; tip then
    // shrinks, and the arrow still meets the tab's middle.
    const top = Math.max(14, middle - 34 * unit);
    const tip = (middle - top) / unit;
    const draw = () => {
      context.fillStyle = PAPER[0];
      context.beginPath();
      context.roundRect(-note.width, 0, note.width, note.height, 16);
      context.moveTo(-1, tip - 12);
      context.lineTo(16, tip);
      context.lineTo(-1, tip + 12);
      context.fill();
      // A character is taken to be as wide as the size of 24, so half the title is 12 for each.
      // The icon's middle thus stays 26 left of the text: -208 against -182 for four characters.
      at(context, -note.width / 2 - title.length * 12 - 10, 38, () => icon(context, AMBER));
      write(context, title, -note.width / 2 + 16, 38, 24, NIGHT, 600);
      for (const [row, line] of lines.entries())
        write(context, line, -note.width / 2, 82 + row * 28, 18, '#4b4458');
      // Stands below the note, which ends at 146, hence in white on the dark.
      write(context, '点击任意位置继续', -note.width / 2, 172, 16, WHITE);
    };
    // The origin is the note's upper right corner. Of the 24 units between it and the hole's edge
    // the arrow takes 16.
    at(context, tab.x - 5 - 24 * unit, top, draw, 0, unit);
  };

/**
 * Pairs from all sizes go into one object, where an equal name would replace the earlier file:
 * each name must hold its size.
 */
const perSize = (paint: (width: number, height: number) => [name: string, file: Buffer][]) =>
  Object.fromEntries(SIZES.flatMap(([width, height]) => paint(width, height)));

/** What fills the screen, and what passes the time while a work loads. */
export const pagePictures = {
  'newLoading/bg.png': png(640, 640, night),
  'newLoading/logo.png': png(260, 72, (context, width, height) =>
    wordmark(context, width / 2, height / 2, 50),
  ),
  'newLoading/pbg.png': png(BAR.width, BAR.height, pill('rgba(12, 16, 30, 0.6)', 'rgba(12, 16, 30, 0.6)')),
  'newLoading/pf.png': png(FILL.width, FILL.height, pill(AMBER, GLOW[1])),
  'newLoading/ph.png': png(30, 30, (context, width) => flower(context, width / 2, width / 2, 15)),
  'common/ROTATE_LOADING_URL.png': wheelOf(72, WHITE),
  'investigate/investigate960x540.jpg': jpeg(960, 540, withheld),
  'investigate/investigate540x960.jpg': jpeg(540, 960, withheld),
  'investigate/investigate1280x720.jpg': jpeg(1280, 720, withheld),
  ...perSize((width, height) => [
    [`logo/${width}x${height}.jpg`, jpeg(width, height, welcome)],
    [`cloud/${width}_${height}_pc_local.png`, png(width, height, guide(LOCAL))],
    [`cloud/${width}_${height}_pc_cloud.png`, png(width, height, guide(CLOUD))],
  ]),
};
