import { NqCommon } from '../../../sal/NqCommon';
import { type PresetFile, presetFile } from './presetFiles';
import { scriptLine as line } from './scriptLine';

/** Times in milliseconds. */
const SKY_MOVE = 13000;
const GROUND_MOVE = 2000;
const FADE_IN = 600;
const FADE_OUT = 800;

const WINDOW_SIZE = [1200, 1800] as const;
const SKY_SIZE = [3200, 1800] as const;
const SKY_END = -540;
const SKY_Y = -250;

const GROUND = 1;
const CLOCK = 13;
const PLACE = 14;
const PICTURES = 0;
const TEXTS = 1;

/** The numbers by which the performance knows its variables. */
const Var = {
  HOUR: 0,
  MINUTE: 1,
  END_HOUR: 2,
  END_MINUTE: 3,
  /** 1: the flight ends earlier in the hour in which it began, a day later. */
  IS_WHOLE_DAY: 4,
  /** Full hours until the day is over. */
  HOURS_LEFT: 5,
  HOUR_TEXT: 6,
  MINUTE_TEXT: 7,
} as const;

/** A part of the day: the numbers of its sky and its window frame, and their pictures. */
interface Period {
  sky: number;
  frame: number;
  files: { sky: PresetFile; frame: PresetFile; ground: PresetFile };
}

const DAY: Period = {
  sky: 3,
  frame: 10,
  files: { sky: 'skyDay', frame: 'windowDay', ground: 'groundDay' },
};
const DUSK: Period = {
  sky: 4,
  frame: 11,
  files: { sky: 'skyDusk', frame: 'windowDusk', ground: 'groundDusk' },
};
const NIGHT: Period = {
  sky: 5,
  frame: 12,
  files: { sky: 'skyNight', frame: 'windowNight', ground: 'groundNight' },
};
const PERIODS = [DAY, DUSK, NIGHT];

export interface Flight {
  startHour: number;
  startMin: number;
  startPos: string;
  endHour: number;
  endMin: number;
  endPos: string;
}

/** Where things stand, which differs on wide screens. */
const layout = () =>
  NqCommon.isSpecialShowShowUI
    ? { dayFrameY: 0.6, skyStart: -3500, groundStart: -1200, groundEnd: -550 }
    : { dayFrameY: 0.5, skyStart: -2700, groundStart: 0, groundEnd: 635 };

/** A flight seen through the cabin window: take-off, the hours passing by, and the landing. */
export function planeWindowScript(flight: Flight): string[] {
  return [...takeOff(flight), ...fly(flight), ...land(flight)];
}

function takeOff({ startHour, startMin, startPos, endHour, endMin }: Flight): string[] {
  const period = periodOf(startHour);
  const { groundStart, groundEnd } = layout();
  const isWholeDay = startHour === endHour && endMin < startMin;
  return [
    line('role_fade_out'),
    line('fade_message'),
    set(Var.HOUR, startHour),
    set(Var.MINUTE, startMin),
    set(Var.END_HOUR, endHour),
    set(Var.END_MINUTE, endMin),
    set(Var.IS_WHOLE_DAY, isWholeDay ? 1 : 0),
    set(Var.HOURS_LEFT, 23),
    line('play_se', 1, presetFile('engine'), 1),
    ...PERIODS.flatMap(each => [showFrame(each), line('alpha', each.frame, 0)]),
    showSky(DAY),
    line('alpha', DAY.sky, 0),
    showFrame(period),
    cover(period.frame),
    line('alpha', period.frame, 1),
    showGround(period),
    showSky(period),
    line('alpha', period.sky, 0),
    ...passBy(period),
    line('move_group', PICTURES, 540, 960),
    showText(CLOCK, `${twoDigits(startHour)}:${twoDigits(startMin)}`),
    line('move', CLOCK, 0, 1700),
    showText(PLACE, startPos),
    line('move', PLACE, 0, 1600),
    line('move_screen_center_x', PLACE),
    line('move_screen_center_x', CLOCK),
    line('move', GROUND, groundStart, -400),
    line('wait', 1000),
    line('move_to', GROUND, groundEnd, -200, GROUND_MOVE),
    line('wait', 500),
    showText(PLACE, ''),
    line('alpha_to', period.sky, 1, FADE_IN),
  ];
}

/** The clock runs, a step each frame, and the light changes with it. */
function fly({ startHour, endHour }: Flight): string[] {
  const { HOUR, MINUTE, END_HOUR, END_MINUTE, IS_WHOLE_DAY, HOURS_LEFT } = Var;
  const isThere = `${value(HOUR)}==${value(END_HOUR)}&&${value(MINUTE)}>=${value(END_MINUTE)}`;
  return [
    line('loop', 'clock'),
    line('wait', 16),
    add(MINUTE, clockStep(startHour, endHour)),
    ...when('dayOver', `${value(IS_WHOLE_DAY)}==1&&${value(HOURS_LEFT)}<0`, [set(IS_WHOLE_DAY, 0)]),
    ...when('there', `${isThere}&&${value(IS_WHOLE_DAY)}==0`, [
      set(MINUTE, value(END_MINUTE)),
      ...showClock('end'),
      line('break_loop', 'clock'),
    ]),
    ...when('fullHour', `${value(MINUTE)}>59`, [set(MINUTE, 0), add(HOUR, 1), add(HOURS_LEFT, -1)]),
    // After the full hour, so that the clock never shows 24.
    ...when('midnight', `${value(HOUR)}>23`, [set(HOUR, 0)]),
    ...showClock('now'),
    ...when('day', isClockAt(6), dayComes()),
    ...when('dusk', isClockAt(18), duskComes()),
    ...when('night', isClockAt(21), nightComes()),
    line('jump_loop', 'clock'),
  ];
}

function land({ endHour, endPos }: Flight): string[] {
  const period = periodOf(endHour);
  const { groundStart, groundEnd } = layout();
  return [
    showFrame(period),
    cover(period.frame),
    showGround(period),
    ...fadeFrames(period),
    line('move', GROUND, groundStart, -200),
    line('alpha', GROUND, 1),
    ...PERIODS.map(({ sky }) => line('alpha_to', sky, 0, FADE_OUT)),
    line('move_to', GROUND, groundEnd, -400, GROUND_MOVE),
    line('wait', GROUND_MOVE),
    showText(PLACE, endPos),
    line('move_screen_center_x', PLACE),
    line('play_se', 0, '', 1),
    line('click_continue'),
    line('event_finish'),
  ];
}

// The light. What lies higher must go before what lies lower can be seen.

/** The new sky lies lowest: it's there at once, and the others fade away over it. */
function dayComes(): string[] {
  return [
    showSky(DAY),
    showFrame(DAY),
    cover(DAY.frame),
    cover(DAY.sky, SKY_SIZE),
    line('move', DAY.sky, layout().skyStart, SKY_Y),
    line('alpha', DAY.sky, 1),
    line('alpha_to', DUSK.sky, 0, FADE_OUT),
    line('alpha_to', NIGHT.sky, 0, FADE_OUT),
    line('alpha', DAY.frame, 1),
    line('alpha_to', DUSK.frame, 0, FADE_OUT),
    line('alpha_to', NIGHT.frame, 0, FADE_OUT),
    line('move_to', DAY.sky, SKY_END, SKY_Y, SKY_MOVE),
  ];
}

function duskComes(): string[] {
  return [
    ...fadeSkyIn(DUSK, DUSK.files.frame),
    line('alpha_to', NIGHT.sky, 0, FADE_OUT),
    line('alpha_to', DUSK.frame, 1, FADE_IN),
    line('alpha_to', NIGHT.frame, 0, FADE_OUT),
  ];
}

function nightComes(): string[] {
  return [
    ...fadeSkyIn(NIGHT, 'windowNightFlight'),
    line('alpha_to', DUSK.sky, 0, FADE_OUT),
    line('alpha_to', NIGHT.frame, 1, FADE_IN),
    line('alpha_to', DUSK.frame, 0, FADE_OUT),
  ];
}

function fadeSkyIn(period: Period, frame: PresetFile): string[] {
  return [
    showSky(period),
    showFrame(period, frame),
    cover(period.frame),
    cover(period.sky, SKY_SIZE),
    line('alpha', period.sky, 0),
    ...passBy(period),
    line('alpha_to', period.sky, 1, FADE_IN),
  ];
}

/** The frame of a period comes in, and the others go, but for the lowest. */
function fadeFrames(period: Period): string[] {
  return PERIODS.filter(each => each === period || each !== DAY).map(each =>
    each === period ? line('alpha_to', each.frame, 1, FADE_IN) : line('alpha_to', each.frame, 0, FADE_OUT),
  );
}

function passBy({ sky }: Period): string[] {
  return [line('move', sky, layout().skyStart, SKY_Y), line('move_to', sky, SKY_END, SKY_Y, SKY_MOVE)];
}

// Lines that stand in many places

function showFrame(period: Period, file: PresetFile = period.files.frame): string {
  const anchorY = period === DAY ? layout().dayFrameY : 0.5;
  return line('show_sprite', period.frame, presetFile(file), 0.5, anchorY, PICTURES, true);
}

function showSky({ sky, files }: Period): string {
  return line('show_sprite', sky, presetFile(files.sky), 0, 0.5, PICTURES, true);
}

function showGround({ files }: Period): string {
  return line('show_sprite', GROUND, presetFile(files.ground), 0.5, 0.5, PICTURES, true);
}

/** Covers the screen with a picture; on wide screens it fits already. */
function cover(id: number, [width, height]: readonly [number, number] = WINDOW_SIZE): string {
  return line('use_full_screen_scale', id, width, height, true);
}

function showText(id: number, text: string): string {
  return line('show_text', id, text, 60, '#FFFFFF', 1080, 1, true, TEXTS);
}

/** Blocks are told apart by their keys, so each place has its own. */
function showClock(place: string): string[] {
  return [
    ...twoDigitsOf(Var.HOUR, Var.HOUR_TEXT, `${place}Hour`),
    ...twoDigitsOf(Var.MINUTE, Var.MINUTE_TEXT, `${place}Minute`),
    showText(CLOCK, `${value(Var.HOUR_TEXT)}:${value(Var.MINUTE_TEXT)}`),
  ];
}

function twoDigitsOf(variable: number, text: number, key: string): string[] {
  return [
    set(text, value(variable)),
    ...when(key, `${value(variable)}<10`, [set(text, `0${value(variable)}`)]),
  ];
}

function when(key: string, condition: string, lines: string[]): string[] {
  return [line('if', key, condition), ...lines, line('end_if', key)];
}

function set(variable: number, to: number | string): string {
  return line('set_ex_sprite_var', variable, '=', to);
}

function add(variable: number, amount: number): string {
  return line('set_ex_sprite_var', variable, '+', amount);
}

/** The code of a variable in texts and conditions. */
function value(variable: number): string {
  return `#ex_sprite_var[${variable}]`;
}

function isClockAt(hour: number): string {
  return `${value(Var.HOUR)}==${hour}&&${value(Var.MINUTE)}==0`;
}

function periodOf(hour: number): Period {
  if (hour >= 6 && hour <= 17) return DAY;
  return hour >= 18 && hour <= 20 ? DUSK : NIGHT;
}

/** The minutes of one step: long flights pass faster. */
function clockStep(startHour: number, endHour: number): number {
  const hours = endHour - startHour + (startHour > endHour ? 24 : 0);
  if (hours > 12) return 12;
  return hours > 3 ? 10 : 4;
}

const twoDigits = (number: number) => String(number).padStart(2, '0');
