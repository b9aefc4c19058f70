import type { Canvas } from '@napi-rs/canvas';
import { type Context, chance } from '../draw';
import { type Evening, view } from './front';
import { box, ellipse, fading, fill, HEIGHT, line, SANS, sheer, sheet, shine, WIDTH, write } from './paint';
import { CREAM, DARK_RED, GLOW, INK, LAMP, MIST, NIGHT, RED, TEAL } from './palette';

/*
 * The game's own pages and buttons: dark wood, paper and the light of one lamp.
 */

const TEXT = '#fff0d8';

export const title = (): Canvas => {
  const evening: Evening = { hasBowl: true };
  const street = view(evening, { x: 500, y: 136, scale: 0.8 });
  return sheet(WIDTH, HEIGHT, context => {
    context.drawImage(street, 0, 0);
    const dark = context.createLinearGradient(0, 0, 620, 0);
    dark.addColorStop(0, sheer(NIGHT, 0.75));
    dark.addColorStop(1, sheer(NIGHT, 0));
    context.fillStyle = dark;
    context.fillRect(0, 0, 620, HEIGHT);
    for (const [at, letter] of [...'收摊之前'].entries()) {
      const x = 116 + at * 104;
      const y = 158 + (at % 2 ? 14 : 0);
      context.save();
      context.shadowColor = sheer(RED, 0.9);
      context.shadowBlur = 26;
      write(context, letter, x, y, 104, CREAM);
      context.restore();
    }
    line(context, 'M68 250H470', LAMP, 3);
    write(context, '夜市最后一个钟头，和一碗不放葱的面', 66, 284, 23, GLOW, {
      align: 'left',
      weight: 'normal',
      spacing: 1,
    });
  });
};

interface Plate {
  text?: string;
  size?: number;
  isPressed?: boolean;
  /** The most important one of a page. */
  isMain?: boolean;
}

/** A button that looks like a sign at the stall. */
export const plate = (
  width: number,
  height: number,
  { text = '', size = 30, isPressed, isMain }: Plate = {},
): Canvas =>
  sheet(width, height, context => {
    const isBright = isPressed !== isMain && (isPressed || isMain);
    box(context, 2, 5, width - 4, height - 6, sheer(INK, 0.55), 14);
    const colours = isBright ? [LAMP, '#ee8b4a'] : ['#4a3358', '#2f2348'];
    box(context, 2, 2, width - 4, height - 8, fading(context, 0, height, ...colours), 14);
    context.strokeStyle = isBright ? GLOW : sheer(LAMP, 0.6);
    context.lineWidth = 2;
    context.beginPath();
    context.roundRect(8, 8, width - 16, height - 20, 9);
    context.stroke();
    if (text) write(context, text, width / 2, height / 2 - 3, size, isBright ? INK : TEXT, { spacing: 3 });
  });

/** A round one with a sign in it. */
export const round = (size: number, sign: (context: Context) => void, isPressed = false): Canvas =>
  sheet(size, size, context => {
    ellipse(context, size / 2, size / 2 + 2, size / 2 - 8, size / 2 - 8, sheer(INK, 0.6));
    ellipse(context, size / 2, size / 2, size / 2 - 9, size / 2 - 9, isPressed ? LAMP : '#43305a');
    context.strokeStyle = sheer(LAMP, 0.7);
    context.lineWidth = 2;
    context.beginPath();
    context.arc(size / 2, size / 2, size / 2 - 14, 0, Math.PI * 2);
    context.stroke();
    context.translate(size / 2, size / 2);
    sign(context);
  });

export const cross = (colour: string) => (context: Context) =>
  line(context, 'M-11-11L11 11M11-11L-11 11', colour, 6);
export const lines = (colour: string) => (context: Context) =>
  line(context, 'M-13-10H13M-13 0H13M-13 10H13', colour, 5);
export const arrow = (side: number, colour: string) => (context: Context) =>
  line(context, `M${side * -5}-13L${side * 8} 0L${side * -5} 13`, colour, 6);

/** Behind every page: the street, out of focus. */
export function page(heading: string, captions: (context: Context) => void = () => {}): Canvas {
  const street = view({ hasBowl: true }, { x: 360, y: -20, scale: 1.1 });
  return sheet(WIDTH, HEIGHT, context => {
    context.filter = 'blur(14px)';
    context.drawImage(street, -30, -30, WIDTH + 60, HEIGHT + 60);
    context.filter = 'none';
    box(context, 0, 0, WIDTH, HEIGHT, sheer(NIGHT, 0.72));
    write(context, heading, 64, 66, 42, CREAM, { align: 'left', spacing: 6 });
    line(context, 'M66 100H210', LAMP, 3);
    captions(context);
  });
}

/** Where lines are told. */
export const textBox = (): Canvas =>
  sheet(1232, 178, context => {
    box(context, 0, 0, 1232, 178, fading(context, 0, 178, '#2b1f45f0', '#181432f4'), 18);
    context.strokeStyle = sheer(LAMP, 0.42);
    context.lineWidth = 2;
    context.beginPath();
    context.roundRect(7, 7, 1218, 164, 13);
    context.stroke();
  });

export const nameTag = (): Canvas =>
  sheet(210, 52, context => {
    fill(context, 'M12 0H198L210 26 198 52H12L0 26z', DARK_RED);
    fill(context, 'M12 0H198L210 26H0z', RED);
    line(context, 'M16 46H194', sheer(INK, 0.25), 3);
  });

/** Hangs from the awning: what time it is, and what's left. */
export const sign = (): Canvas =>
  sheet(232, 128, context => {
    line(context, 'M40 0V30M192 0V30', INK, 4);
    box(context, 3, 30, 226, 92, sheer(INK, 0.5), 12);
    box(context, 0, 26, 230, 92, fading(context, 26, 118, '#7c4836', '#4a2a36'), 12);
    context.strokeStyle = sheer(GLOW, 0.5);
    context.lineWidth = 2;
    context.beginPath();
    context.roundRect(7, 33, 216, 78, 8);
    context.stroke();
    write(context, '锅里还有', 22, 91, 21, GLOW, { align: 'left', weight: 'normal' });
    write(context, '份', 164, 91, 21, GLOW, { weight: 'normal' });
  });

/** Ten digits side by side, as they hang at the stall. */
export const digits = (size: number, colour: string): Canvas =>
  sheet(size * 0.62 * 10, size * 1.1, context => {
    for (let at = 0; at < 10; at++)
      write(context, String(at), size * 0.62 * (at + 0.5), size * 0.55, size, colour);
  });

// The telephone

export const PHONE = { width: 470, height: 652 };

export const phone = (group: string): Canvas =>
  sheet(PHONE.width, PHONE.height, context => {
    const { width, height } = PHONE;
    box(context, 0, 6, width, height - 6, sheer(INK, 0.5), 40);
    box(context, 0, 0, width - 4, height - 8, '#15102a', 38);
    box(context, 10, 10, width - 24, height - 28, '#efe3d6', 30);
    context.save();
    context.beginPath();
    context.roundRect(10, 10, width - 24, height - 28, 30);
    context.clip();
    box(context, 10, 10, width - 24, 70, '#3a2c55');
    write(context, group, width / 2 - 2, 48, 25, TEXT, { font: SANS });
    line(context, 'M40 36L28 48L40 60', TEXT, 4);
    const random = chance(40);
    for (let at = 0; at < 26; at++) {
      const x = 30 + random() * 400;
      const y = 110 + random() * 500;
      line(context, `M${x} ${y}q10-10 20 0t20 0`, sheer('#c9a78c', 0.25), 3);
    }
    context.restore();
  });

/** A frame for messages; it points to who speaks. */
export const bubble = (colour: string): Canvas =>
  sheet(60, 52, context => {
    box(context, 0, 0, 60, 52, colour, 14);
  });

const face = (ground: string, paint: (context: Context) => void): Canvas =>
  sheet(112, 112, context => {
    context.beginPath();
    context.roundRect(0, 0, 112, 112, 26);
    context.clip();
    box(context, 0, 0, 112, 112, ground);
    context.translate(56, 56);
    paint(context);
  });

/** What people have put beside their names. */
export const contactFaces = (ahe: Canvas): Record<string, Canvas> => ({
  'face-granny': face('#f3b1a0', context => {
    // A lotus that says good morning
    for (const turn of [-1.1, 1.1, -0.6, 0.6, 0]) {
      context.save();
      context.translate(0, 30);
      context.rotate(turn);
      fill(context, 'M0 0Q-24-30 0-66Q24-30 0 0z', turn ? '#fbd9dd' : '#fff3f2');
      context.restore();
    }
    ellipse(context, 0, 34, 46, 9, TEAL);
  }),
  'face-k': face('#f0a94a', context => {
    fill(context, 'M0-46Q30-26 24 6H-24Q-30-26 0-46z', '#d9523f');
    for (const x of [-20, -7, 7, 20]) line(context, `M${x} 6q${x * 0.3} 18 0 34`, '#d9523f', 9);
    for (const side of [-1, 1]) {
      ellipse(context, side * 10, -8, 7, 8, '#fff');
      ellipse(context, side * 10, -6, 3.5, 4, INK);
    }
    line(context, 'M-52 52L52-52', '#8a5638', 6);
  }),
  'face-hua': face('#8fc7b4', context => {
    fill(context, 'M-40-6H40Q36 36 12 38H-12Q-36 36-40-6z', '#fff6ea');
    ellipse(context, 0, -7, 40, 11, '#b35a4a');
    for (const [x, y] of [
      [-20, -8],
      [-4, -5],
      [14, -9],
      [24, -5],
    ])
      ellipse(context, x, y, 6, 4, '#fff1d8');
    line(context, 'M16-12L38-46', '#fff6ea', 6);
  }),
  'face-liang': face('#4f6fb4', context => {
    fill(context, 'M-44 4Q-40-40 0-42Q40-40 44 4Q30-8 15 4Q0-8-15 4Q-30-8-44 4z', '#f4e4c8');
    line(context, 'M0 0V32q0 12 12 10', '#f4e4c8', 6);
    line(context, 'M-26-16l12 12M-14-16l-12 12', RED, 5);
  }),
  'face-ahe': face('#6a4a78', context => context.drawImage(ahe, 20, 0, 212, 212, -62, -58, 124, 124)),
});

/** Flowers are what the neighbours pay with. */
export const flower = (size: number): Canvas =>
  sheet(size, size, context => {
    context.translate(size / 2, size / 2);
    for (let turn = 0; turn < 5; turn++) {
      const angle = turn * 1.257 - 1.571;
      ellipse(
        context,
        Math.cos(angle) * size * 0.25,
        Math.sin(angle) * size * 0.25,
        size * 0.2,
        size * 0.2,
        '#f4909c',
      );
    }
    ellipse(context, 0, 0, size * 0.14, size * 0.14, GLOW);
  });

/** A strip that tells how loud something is. */
export const bar = (isFull: boolean): Canvas =>
  sheet(480, 40, context => {
    box(context, 0, 8, 480, 24, isFull ? fading(context, 0, 40, GLOW, LAMP) : sheer(MIST, 0.28), 12);
  });

/** A card between two parts of the evening. */
export const card = (heading: string, below: string): Canvas =>
  sheet(WIDTH, HEIGHT, context => {
    box(context, 0, 0, WIDTH, HEIGHT, fading(context, 0, HEIGHT, '#0d0b22', '#1c1738'));
    shine(context, 640, 210, 520, LAMP, 0.24);
    write(context, heading, 640, 214, 82, CREAM, { spacing: 14 });
    line(context, 'M580 290H700', LAMP, 3);
    write(context, below, 640, 330, 27, GLOW, { weight: 'normal', spacing: 3 });
  });

/** Beside the strips of the settings. */
export const volumes = (context: Context) => {
  for (const [at, text] of ['音乐', '音效', '人声'].entries()) {
    write(context, text, 340, 190 + at * 90, 30, CREAM, { spacing: 4 });
  }
};

/** Grandmother's rules, written down by somebody who was told them. */
export const rules = (): Canvas =>
  sheet(560, 580, context => {
    context.translate(280, 290);
    context.rotate(-0.025);
    box(context, -232, -254, 480, 530, sheer(INK, 0.5), 8);
    box(context, -240, -264, 480, 530, '#fbe6bf', 6);
    for (let y = -150; y < 250; y += 58) line(context, `M-200 ${y}H200`, '#e4c590', 2);
    write(context, '看摊三件事', 0, -206, 38, DARK_RED, { spacing: 4 });
    for (const [at, text] of [
      '一、汤不能滚。',
      '二、葱不借给老K。',
      '三、十一点三刻，最里面',
      '　　那个位子，下一碗面。',
      '　　不放葱。',
      '　　别问。',
    ].entries())
      write(context, text, -196, -126 + at * 58, 30, INK, { align: 'left' });
    write(context, '（阿婆口述）', 188, 226, 22, '#9a6a4a', { align: 'right', weight: 'normal' });
    context.save();
    context.rotate(-0.1);
    box(context, -70, -282, 140, 34, sheer(LAMP, 0.75), 2);
    context.restore();
  });

/** Where a bowl can go, as pictures to choose from; cut out of a larger one. */
export const destination = (
  picture: Canvas,
  [x, y, width]: readonly [number, number, number],
  text: string,
  isPressed: boolean,
): Canvas =>
  sheet(320, 300, context => {
    box(context, 6, 10, 312, 290, sheer(INK, 0.6), 12);
    box(context, 0, 0, 312, 290, isPressed ? LAMP : '#fbeacb', 12);
    context.save();
    context.beginPath();
    context.roundRect(12, 12, 288, 208, 6);
    context.clip();
    context.drawImage(picture, x, y, width, (width * 208) / 288, 12, 12, 288, 208);
    context.restore();
    write(context, text, 156, 254, 32, INK, { spacing: 3 });
  });

/** A small picture for the notebook's page. */
export const goods = (paint: (context: Context) => void): Canvas =>
  sheet(176, 176, context => {
    box(context, 0, 0, 176, 176, fading(context, 0, 176, '#5a3f66', '#38264f'), 22);
    shine(context, 88, 60, 130, LAMP, 0.5);
    context.translate(88, 88);
    paint(context);
  });

export const lockedMoment = (): Canvas =>
  sheet(256, 144, context => {
    box(context, 0, 0, 256, 144, '#211a3c', 6);
    write(context, '？', 128, 72, 52, '#6a5a88');
  });

const RECIPES = [
  {
    heading: '糖蒜',
    lines: ['新蒜三斤，糖一斤。', '醋没过蒜。封坛。', '等四十天。别催。', '催也没用。'],
    turn: -0.02,
  },
  {
    heading: '最里面的那碗',
    lines: ['面一两，汤两勺。', '醋多一勺。', '蛋黄要流的。', '葱'],
    turn: 0.015,
  },
];

/** Grandmother's notebook, open below what it sells; on the right there's room for the reader's flowers. */
export const shop = (): Canvas => {
  const wood = page('阿婆的本子');
  return sheet(WIDTH, HEIGHT, context => {
    context.drawImage(wood, 0, 0);
    box(context, 880, 38, 268, 56, '#412d57', 28);
    for (const [at, { heading, lines, turn }] of RECIPES.entries()) {
      context.save();
      context.translate(354 + at * 572, 560);
      context.rotate(turn);
      box(context, -262, -158, 536, 340, sheer(INK, 0.5), 6);
      box(context, -270, -166, 536, 340, '#f8e3ba', 5);
      for (let y = -86; y < 160; y += 46) line(context, `M-240 ${y}H236`, '#e2c692', 2);
      write(context, heading, -238, -118, 32, DARK_RED, { align: 'left', spacing: 3 });
      for (const [row, text] of lines.entries())
        write(context, text, -238, -62 + row * 46, 27, INK, { align: 'left', weight: 'normal' });
      // Something is crossed out, twice
      if (at) line(context, 'M-246 70l44 10M-244 84l42-12', RED, 5);
      else ellipse(context, 196, 108, 26, 24, sheer('#b9793f', 0.28));
      context.restore();
    }
  });
};
