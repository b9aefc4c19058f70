import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import type { Canvas } from '@napi-rs/canvas';
import { lateBowl } from '../../../works/lateBowl';
import { fontFiles } from '../../../works/writer/game/font';
import { board, dishes, toppings } from './board';
import { goodsPictures, homePhoto } from './extras';
import * as page from './interface';
import { moments } from './moments';
import { photograph, sheet } from './paint';
import { CREAM, GLOW, INK } from './palette';
import * as people from './people';
import { sounds } from './sounds';
import { bowl, flicker, rain, stall, steam } from './stall';
import { hours, street } from './street';

/*
 * Draws the pictures of the late bowl and makes its sounds: `npx tsx scripts/makeAssets/lateBowl/make.ts`.
 */

const FOLDER = new URL('../../../works/lateBowl/material/', import.meta.url);

function write(path: string, content: Uint8Array): void {
  const file = new URL(path, FOLDER);
  mkdirSync(new URL('.', file), { recursive: true });
  writeFileSync(file, content);
}

/** Pictures of one folder of "Graphics/". */
function draw(folder: string, pictures: Record<string, Canvas>): void {
  for (const [name, picture] of Object.entries(pictures))
    write(`Graphics/${folder}/${name}.webp`, photograph(picture));
}

const figures = <Mood>(moods: Record<string, Mood>, figure: (mood: Mood) => Canvas) =>
  Object.fromEntries(Object.entries(moods).map(([name, mood]) => [name, figure(mood)]));

for (const folder of ['Graphics', 'Audio', 'font'])
  rmSync(new URL(folder, FOLDER), { recursive: true, force: true });

// The stage

const album = moments();

draw('Background', {
  ...Object.fromEntries(Object.entries(hours).map(([name, hour]) => [name, street(hour)])),
  ...album,
  title: page.title(),
});
const ahe = figures(people.aheMoods, people.ahe);
draw('Face', { ...ahe, ...page.contactFaces(ahe.ahe) });
draw('Oafs', {
  ...people.alive(people.driverMoods, people.driver),
  ...people.alive(people.girlMoods, people.girl),
  ...people.alive(people.inspectorMoods, people.inspector),
  ...people.alive(people.grannyMoods, people.granny),
  'steam-1': steam(1),
  'steam-2': steam(2.6),
  'steam-3': steam(4.1),
  'rain-far': rain(3, 240, 46, 0.3),
  'rain-near': rain(5, 70, 120, 0.4),
  flicker: flicker(),
});

// The counter, and what floats over the story

draw('Other', {
  stall: stall(),
  bowl: bowl('noodles'),
  'bowl-empty': bowl('nothing'),
  'bowl-empty-egg': bowl('egg'),
  'bowl-empty-greens': bowl('greens'),
  'bowl-empty-garlic': bowl('garlic'),
  'bowl-soup': bowl('soup'),
  board: board(),
  ...toppings(),
  phone: page.phone('夜市互助群(31)'),
  sign: page.sign(),
  digits: page.digits(38, GLOW),
  shade: sheet(1280, 720, context => {
    context.fillStyle = '#0b0a1ebb';
    context.fillRect(0, 0, 1280, 720);
  }),
  dark: sheet(1280, 720, context => {
    context.fillStyle = '#0b0a1e';
    context.fillRect(0, 0, 1280, 720);
  }),
  ...Object.fromEntries(
    [
      ['不放葱', '结局一'],
      ['有时候来', '结局二'],
      ['高一截', '结局三'],
      ['我路过', '结局四 · 第二晚'],
      ['垫凳子', '番外'],
    ].map(([heading, below], at) => [`card-${at + 1}`, page.card(heading, below)]),
  ),
});

// The player's own screens

const COLOURS = ['', '-pressed'] as const;

function buttons(plates: Record<string, string>, width: number, height: number, main = ''): void {
  for (const [name, text] of Object.entries(plates)) {
    for (const state of COLOURS) {
      const isPressed = state !== '';
      const picture = page.plate(width, height, { text, isPressed, isMain: name === main });
      draw('Button', { [name + state]: picture });
    }
  }
}

buttons(
  { 'new': '开摊', load: '续一碗', album: '相片', music: '听雨', settings: '设置', exit: '回家' },
  200,
  84,
  'new',
);
buttons(
  { save: '存档', read: '读档', log: '回顾', auto: '自动', system: '设置', back: '回摊上' },
  260,
  84,
  'back',
);
buttons(
  { 'to-title': '回标题', 'auto-on': '自动翻', 'auto-off': '点着翻', serve: '端上去' },
  250,
  88,
  'serve',
);
buttons({ option: '' }, 440, 84);
buttons({ slot: '' }, 560, 132);
buttons({ moment: '' }, 286, 176);
buttons({ piece: '' }, 560, 100);
for (const state of COLOURS) {
  const isPressed = state !== '';
  const colour = isPressed ? INK : CREAM;
  draw('Button', {
    [`close${state}`]: page.round(88, page.cross(colour), isPressed),
    [`previous${state}`]: page.round(88, page.arrow(-1, colour), isPressed),
    [`next${state}`]: page.round(88, page.arrow(1, colour), isPressed),
    [`menu${state}`]: page.round(88, page.lines(colour), isPressed),
  });
}
draw('Button', dishes());

const [offered, kept, taken] = [street(hours['street-2350']), album['last-seat'], album['own-taste']];
for (const state of COLOURS) {
  const isPressed = state !== '';
  draw('Button', {
    [`to-girl${state}`]: page.destination(offered, [480, 250, 300], '端给她', isPressed),
    [`to-nobody${state}`]: page.destination(kept, [350, 150, 420], '按规矩，放着', isPressed),
    [`to-me${state}`]: page.destination(taken, [330, 60, 520], '我也饿了', isPressed),
  });
}
draw('Button', { rules: page.rules() });
draw('System', { locked: page.lockedMoment() });
draw('Chat', { home: homePhoto(album['open-case']) });
draw('UI', goodsPictures());

draw('UI', {
  box: page.textBox(),
  name: page.nameTag(),
  menu: page.page('歇一会儿'),
  shop: page.shop(),
  // Both for what is kept and for what is taken up again
  saves: page.page('记下的时刻'),
  album: page.page('相片'),
  music: page.page('听雨'),
  log: page.page('刚才说到'),
  settings: page.page('设置', page.volumes),
  bar: page.bar(false),
  'bar-full': page.bar(true),
  bubble: page.bubble('#ffffff'),
  'bubble-own': page.bubble('#ffd391'),
});

for (const [path, file] of Object.entries(sounds())) write(`Audio/${path}`, file);

const font = fontFiles(lateBowl, { family: 'Noto Serif CJK SC' });
for (const [path, file] of Object.entries(font)) write(path, file as Uint8Array);
