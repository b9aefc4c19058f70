import { ScriptCode } from '../../codec/ScriptCode';
import type { Operand } from '../../src/engine/corePack/core/cmdEvent/operations';
import { breakLines } from './breakLines';
import { command } from './commands';
import type { Picture, Sound } from './Material';
import { needColour } from './needColour';
import { needText } from './needText';
import type { Scene } from './Scene';
import { type Moment, plainSigns, plainValue } from './script';
import { type Amount, operandOf, type Place } from './values';

// Background and foreground

/** How a background comes in. */
const ENTRIES = {
  direct: 4,
  fade: 1,
  dissolve: 2,
  speedLines: 3,
  left: 5,
  right: 6,
  up: 7,
  down: 8,
} as const;

/** Where a background moves to once it's there. */
const MOVES = { up: 1, down: 2, left: 3, right: 4 } as const;

export interface BackgroundSettings {
  entry?: keyof typeof ENTRIES;
  move?: { to: keyof typeof MOVES; seconds: number };
}

export function background(picture: Picture, { entry = 'dissolve', move }: BackgroundSettings = {}) {
  const single = move && {
    move_direction: MOVES[move.to],
    move_time: move.seconds,
    move_speed_type: 1,
    wait_timeout: 0,
  };
  return command(ScriptCode.CHANGE_BG, 'change_bg', {
    res_id: picture.key,
    status: 1,
    animation_fadein: ENTRIES[entry],
    animation_tween: move && { move_style: 2, move_single: single },
    often_index: -1,
  });
}

export const noBackground = () =>
  command(ScriptCode.CHANGE_BG, 'change_bg', { status: 0, animation_fadeout: 1 });

/** Lies over everybody, such as falling snow. */
export const foreground = (picture: Picture, milliseconds = 500) =>
  command(ScriptCode.CHANGE_FG, 'change_fg', { res_id: picture.key, status: 1, animation: milliseconds });

export const noForeground = (milliseconds = 500) =>
  command(ScriptCode.CHANGE_FG, 'change_fg', { status: 0, animation: milliseconds });

/** A picture over the whole screen, with a caption. */
export const illustration = (picture: Picture, text = ''): Moment => ({
  cmd_event: command(ScriptCode.SHOW_CG, 'show_cg', {
    cg_id: picture.key,
    text: needText(text),
    text_pos: 2,
    animation_timein: 500,
    animation_timeout: 500,
  }),
});

// Sounds

export interface SoundSettings {
  /** 0 to 100; the reader's own volume unless told otherwise. */
  volume?: number;
  /** Whole seconds. */
  fade?: number;
}

const sounding = (sound: Sound, { volume, fade = 0 }: SoundSettings) => ({
  res_id: sound.key,
  status: 1,
  often_index: -1,
  volume: volume === undefined ? '' : String(volume),
  time: String(fade),
});

export const music = (sound: Sound, settings: SoundSettings = {}) =>
  command(ScriptCode.PLAY_BGM_VL, 'play_bgm_vl', sounding(sound, settings));

const silence = (fade: number) => ({ res_id: '', status: 0, often_index: -1, time: String(fade) });

/** Whole seconds in which it fades. */
export const noMusic = (fade = 0) => command(ScriptCode.PLAY_BGM_VL, 'play_bgm_vl', silence(fade));

export const sound = (effect: Sound, settings: SoundSettings = {}) =>
  command(ScriptCode.PLAY_SE_VL, 'play_se_vl', sounding(effect, settings));

/** Ends the effect that plays on, such as a telephone that rings; whole seconds in which it fades. */
export const noSound = (fade = 0) => command(ScriptCode.PLAY_SE_VL, 'play_se_vl', silence(fade));

/** Speaks the line that follows; the line stays until it's spoken. */
export const voice = (recording: Sound) => ({
  ...command(ScriptCode.PLAY_VOICE_VL, 'play_voice_vl', { res_id: recording.key }),
  pc_desktop_data: { resId: recording.key },
});

// Effects

export const shake = (seconds: number, strength = 5) =>
  command(ScriptCode.SHAKE_VIEW, 'show_shake', {
    time: seconds,
    rate: 3,
    max_dis: strength,
    direction: 0,
    wait_timeout: 0,
  });

export const flash = (seconds: number, color = '#ffffff') =>
  command(ScriptCode.LIGHTNING_VIEW, 'show_flash', {
    time: seconds,
    color: needColour(color),
    wait_timeout: 0,
  });

/** A ready-made performance; the numbers and their values are those of the authoring tool. */
export function preset(index: number, settings: Record<string, string | number> = {}) {
  const values = Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [name, plainValue(value)]),
  );
  return command(ScriptCode.SIMPLE_SHOW, 'simple_show', { animation_detail: { index, values } });
}

/** Calls of the performance language, one a line. */
export const perform = (...scripts: string[]) => command(ScriptCode.EX_SPRITE, 'ex_sprite', { scripts });

const quoted = (text: string) => `'${plainSigns(text).replace(/['\\]/g, '\\$&')}'`;

/** Of titles; the letters stand apart. */
const TITLE = { size: 100, gap: 14, foot: 570 };
/** A title that is longer than one line is smaller. */
const LONG_TITLE = { ...TITLE, size: 72, gap: 10 };
const SUBTITLE = { size: 42, gap: 8, top: 610 };
const SCREEN_WIDTH = 1080;
const TITLE_ROOM = SCREEN_WIDTH - 2 * 60;
const LINE = 1.2;
const WIDE = /[\u2e80-\u9fff\uac00-\ud7af\uff00-\uffef]/;

/** About as wide as the letters of most fonts. */
const widthIn =
  ({ size, gap }: { size: number; gap: number }) =>
  (text: string) =>
    [...text].reduce((width, letter) => width + gap + size * (WIDE.test(letter) ? 1 : 0.6), 0);

/** A title over the scene, with a smaller text below it; both come and go by themselves. */
export function title(text: string, below: string) {
  for (const each of [text, below]) needText(each);
  const isLong = text.includes('\n') || widthIn(TITLE)(text) > TITLE_ROOM;
  const look = isLong ? LONG_TITLE : TITLE;
  const upper = breakLines(text, TITLE_ROOM, widthIn(look));
  const lower = breakLines(below, TITLE_ROOM, widthIn(SUBTITLE));
  const top = TITLE.foot - LINE * look.size * upper.length;
  const lines = [
    ...upper.map((line, at) => ({ line, ...look, y: top + at * LINE * look.size })),
    ...lower.map((line, at) => ({ line, ...SUBTITLE, y: SUBTITLE.top + at * LINE * SUBTITLE.size })),
  ].map((line, at) => ({ ...line, id: at + 1 }));
  const [titles, subtitles] = [lines.slice(0, upper.length), lines.slice(upper.length)];
  const fade = (faded: typeof lines, alpha: number, time: number) =>
    faded.map(({ id }) => `alpha_to(${id}, ${alpha}, ${time})`);
  return perform(
    ...lines.flatMap(({ id, line, size, gap, y }) => [
      `show_text(${id}, ${quoted(line)}, ${size}, '#fff6dc', ${SCREEN_WIDTH}, ${gap})`,
      `alpha(${id}, 0)`,
      `move(${id}, 0, ${y})`,
      `move_screen_center_x(${id})`,
    ]),
    ...fade(titles, 1, 700),
    'wait(400)',
    ...fade(subtitles, 1, 700),
    'wait(2200)',
    ...fade(lines, 0, 500),
    'wait(520)',
    'event_finish()',
  );
}

// Pictures on the layers of the scene

/** Something that the story moves, fades, scales, turns and mirrors. */
abstract class Changeable {
  constructor(protected readonly _target: Record<string, unknown>) {}

  /** Pixels of a screen of 1080 by 1920. */
  moveTo = (x: Amount, y: Amount, seconds: number) =>
    command(ScriptCode.MOVE_IMAGE, 'move_image', {
      ...this._target,
      targetPos: 0,
      targetX: operandOf(x),
      targetY: operandOf(y),
      time: text(seconds),
    });

  /** 0 is gone, 255 is solid. */
  fadeTo = (alpha: Amount, seconds: number) =>
    command(ScriptCode.GRADUAL_IMAGE, 'gradual_image', {
      ...this._target,
      targetAlpha: operandOf(alpha),
      time: text(seconds),
    });

  /** Percent. */
  scaleTo = (percent: Amount, seconds: number) =>
    command(ScriptCode.SCALE_IMAGE, 'scale_image', {
      ...this._target,
      scaleCenter: [0.5, 0.5],
      targetScaleX: operandOf(percent),
      targetScaleY: operandOf(percent),
      time: text(seconds),
    });

  /** Degrees. */
  turnTo = (angle: Amount, seconds: number) =>
    command(ScriptCode.ROTATE_IMAGE, 'rotate_image', {
      ...this._target,
      rotateCenter: [0.5, 0.5],
      targetAngle: operandOf(angle),
      time: text(seconds),
    });

  mirror = () => command(ScriptCode.MIRROR_IMAGE, 'mirror_image', { ...this._target, mirror: 1 });
}

/** A picture on one of the layers 1 to 30, which stand from above the background to above the buttons. */
export class LayerPicture extends Changeable {
  constructor(
    readonly picture: Picture,
    readonly layer: number,
  ) {
    super({ res_id: { ...text(picture.key), layer }, type: 0 });
  }

  /** Pixels of a screen of 1080 by 1920. */
  show = (x: Amount, y: Amount, { scale = 100, alpha = 255 } = {}) =>
    command(ScriptCode.ADD_IMAGE, 'add_image', {
      ...this._target,
      x: operandOf(x),
      y: operandOf(y),
      scaleX: operandOf(scale),
      scaleY: operandOf(scale),
      alpha: operandOf(alpha),
      mirror: 0,
    });

  hide = () =>
    command(ScriptCode.DELETE_IMAGE, 'delete_image', { type: '', imageArr: [this._target.res_id] });
}

const PARTS = { background: 1, left: 2, centre: 3, right: 4, foreground: 5, illustration: 6 } as const;

/** A part of the scene, or the role that stands on one side. */
export class ScenePart extends Changeable {
  constructor(part: keyof typeof PARTS) {
    super({ type: PARTS[part] });
  }
}

export const hideAllPictures = () => command(ScriptCode.DELETE_IMAGE, 'delete_image', { type: 'all' });

/** A value that is taken as it stands. */
const text = (value: string | number): Operand => ({ c_type: 4, c_value: value });

// What lies over the story

/**
 * Makes the value bar stay while the story goes on, also in other chapters, until `valueBar(false)` takes it away. By
 * itself it comes with each change, and goes with the next tap.
 */
export const valueBar = (isShown: boolean) =>
  command(ScriptCode.VAR_SUSPENSION_SWITCH, 'suspend_module_switch', { status: isShown ? 1 : 0 });

/** Shows the work's own button; `Work.button` says what it opens. */
export const sceneButton = (isShown: boolean) =>
  command(ScriptCode.SCENE_SUSPENSION_SWITCH, 'scene_suspension_switch', { status: isShown ? 1 : 0 });

/** Opens a screen of the work's own; it gets these values and hands others back. The story waits for its end. */
export const openScene = ({ code }: Scene, values: Place[] = [], results: Place[] = []): Moment => ({
  cmd_event: command(ScriptCode.SHOW_SCENE, 'show_scene', {
    sceneCode: code,
    isSys: 0,
    paramsInKeys: values.map(({ path }) => path),
    paramsInItem: values.map(() => ({ syncUpdate: 0 })),
    paramsInCustom: [],
    paramsOutKeys: results.map(({ path }) => path),
  }),
});

export const callFunction = () => command(ScriptCode.CALL_FUNCTION, 'call_function');
