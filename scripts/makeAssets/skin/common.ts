import type { CommonUIDescription } from '../../../src/engine/corePack/file/UIData';
import { type Context, chance, disc, drawHills, picture, upright } from '../draw';
import { BUTTONS_TOP, NIGHT, WHITE } from './paper';

/** Points down: there is more. */
function arrow(context: Context, width: number, height: number): void {
  context.fillStyle = NIGHT;
  disc(context, width / 2, height / 2, width / 2);
  context.fill();
  context.strokeStyle = WHITE;
  context.lineWidth = 6;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.beginPath();
  context.moveTo(width / 2 - 14, height / 2 - 5);
  context.lineTo(width / 2, height / 2 + 9);
  context.lineTo(width / 2 + 14, height / 2 - 5);
  context.stroke();
}

/** The plate behind a name on wide screens; it's plain, and stretched from 10 by 10 pixels. */
function nameBox(context: Context, width: number, height: number): void {
  context.fillStyle = NIGHT;
  context.fillRect(0, 0, width, height);
}

/** Behind the menu: a quiet night sky, dark enough for white text all over. */
function menu(context: Context, width: number, height: number): void {
  context.fillStyle = upright(context, height, '#141b38', '#2c3a60', '#4d4668');
  context.fillRect(0, 0, width, height);
  const hills = [
    { top: 0.76, wave: 0.04, colour: '#28355a' },
    { top: 0.84, wave: 0.03, colour: '#1f2a4a' },
    { top: 0.93, wave: 0.02, colour: '#182139' },
  ];
  // Small and faint enough to lie behind any text.
  const random = chance(5);
  context.fillStyle = WHITE;
  for (let star = 0; star < 60; star++) {
    context.globalAlpha = 0.08 + random() * 0.24;
    disc(context, random() * width, random() * height * 0.68, 1.5 + random() * 1.5);
    context.fill();
  }
  context.globalAlpha = 1;
  for (const [at, each] of hills.entries()) {
    drawHills(context, width, height, each, { from: at * 2 });
  }
}

const MENU_SIZE = 112;

/** Opens the menu: three lines on a disc that lets the picture behind it through. */
function menuButton(context: Context, width: number, height: number): void {
  context.fillStyle = 'rgba(28, 36, 64, 0.72)';
  disc(context, width / 2, height / 2, width / 2 - 6);
  context.fill();
  context.strokeStyle = 'rgba(255, 255, 255, 0.55)';
  context.lineWidth = 3;
  context.stroke();
  context.strokeStyle = WHITE;
  context.lineWidth = 7;
  context.lineCap = 'round';
  for (const [y, reach] of [
    [-17, 22],
    [0, 22],
    [17, 12],
  ]) {
    context.beginPath();
    context.moveTo(width / 2 - 22, height / 2 + y);
    context.lineTo(width / 2 + reach, height / 2 + y);
    context.stroke();
  }
}

/** Pictures that all modes share, by their files. */
export const commonPictures = {
  // Nothing to be seen: it keeps taps from the option that is cut off there.
  'pictures/dialog/rectangle.png': picture(12, 70, () => {}, 'png'),
  'pictures/dialog/white.png': picture(64, 64, arrow, 'png'),
  'pictures/img/name-box.png': picture(10, 10, nameBox, 'png'),
  'ui/menu.png': picture(1080, 1920, menu, 'png'),
  'ui/menu-button.png': picture(MENU_SIZE, MENU_SIZE, menuButton, 'png'),
};

/** What the buttons of the reading screen have in common. */
export const systemLook: CommonUIDescription = {
  click_se: 'ui/sounds/click.mp3',
  logo_button: { button: { x: 944, y: BUTTONS_TOP, choose_src: { x: 0, y: 0, w: MENU_SIZE, h: MENU_SIZE } } },
};
