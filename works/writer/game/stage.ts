import { StoryCode } from '../../../codec/StoryCode';
import { needText } from '../needText';
import type { Animation } from './Animation';
import { event, frames, type GameEvent } from './event';
import type { Colour, Place } from './records';
import { NumberValue, type TextValue } from './values';

/** Works on the platform's servers shake and flash for half of the time that their events say. */
const HALVED = 2;
const SOLID = 255;

/** How a picture lies on its layer. */
export interface Look {
  /** Pixels, or numbers of the story that hold them. */
  x?: number | NumberValue;
  y?: number | NumberValue;
  /** Percent, for both sides or each. */
  scale?: number | readonly [x: number, y: number];
  /** 0 is gone, 255 is solid. */
  opacity?: number;
  mirror?: boolean;
}

const sizeOf = (amount: number | NumberValue) => (typeof amount === 'number' ? amount : amount.index);

/** Both places come from the story, or none. */
function fieldsOf({ x = 0, y = 0, scale = 100, opacity = SOLID, mirror = false }: Look) {
  const isNamed = x instanceof NumberValue;
  if (isNamed !== y instanceof NumberValue)
    throw new Error('x and y are both numbers of the story, or none is');
  const [across, down] = typeof scale === 'number' ? [scale, scale] : scale;
  return [isNamed, sizeOf(x), sizeOf(y), across, down, opacity, mirror] as const;
}

/** A layer of the scene; higher ones lie above lower ones. */
export class Layer {
  constructor(readonly index: number) {}

  /** A picture with its folder below "Graphics/": `show('Other/lamp.png')`. A text of the story names one of "Other/". */
  show(picture: string | TextValue, look: Look = {}): GameEvent {
    if (typeof picture === 'string') return event(StoryCode.PICTURE, this.index, picture, ...fieldsOf(look));
    return event(StoryCode.PICTURE, this.index, '', ...fieldsOf(look), '', '', true, picture.index);
  }

  hide = () => event(StoryCode.CLEAR_LAYER, this.index);

  /** Whatever isn't said is as it would be at first. */
  moveTo = (look: Look, seconds: number) =>
    event(StoryCode.MOVE_LAYER, this.index, '', ...fieldsOf(look), frames(seconds));

  /** Degrees, around the middle or a point of the picture. */
  turnTo(angle: number | NumberValue, seconds: number | NumberValue, around?: Place): GameEvent {
    const time = typeof seconds === 'number' ? [false, frames(seconds)] : [true, seconds.index];
    const pivot = around ? [10, `${around.x},${around.y}`] : [0, ''];
    return event(
      StoryCode.TURN_LAYER,
      this.index,
      ...time,
      angle instanceof NumberValue,
      sizeOf(angle),
      '',
      ...pivot,
    );
  }

  /** `{ wave: 'again' }` repeats the action "wave", `once` ends with its last picture; `speaking` moves with a voice. */
  play(
    animation: Animation,
    actions: Readonly<Record<string, 'once' | 'again' | 'speaking'>>,
    { instead = '', speaker = '', ...look }: Look & { instead?: string; speaker?: string } = {},
  ): GameEvent {
    const plays = Object.entries(actions).map(([name, how]) => {
      const action = animation.actionNames.indexOf(name);
      if (action < 0) throw new Error(`"${animation.file}" has no action "${name}"`);
      return `${action},${['once', 'again', 'speaking'].indexOf(how)}`;
    });
    const what = [false, '', instead, plays.join('|'), speaker] as const;
    return event(animation.code, this.index, animation.file, ...fieldsOf(look), '', '', ...what);
  }
}

/** Waits until these pictures are there. They are named by their whole path: `preload('Graphics/Other/lamp.png')`. */
export const preload = (...files: string[]) => event(StoryCode.PRELOAD, files.join('|'));

// Effects

export const shake = (seconds: number, strength = 5, speed = 5) =>
  event(StoryCode.SHAKE, strength, speed, false, frames(seconds) * HALVED);

export const shakeOn = (strength = 5, speed = 5) => event(StoryCode.SHAKE, strength, speed, true, 0);

export const flash = (seconds: number, colour: Colour = [255, 255, 255]) =>
  event(StoryCode.FLASH, colour.slice(0, 3).join(), frames(seconds) * HALVED);

/** Snow, the denser the higher; 0 ends it. */
export const snow = (density: 0 | 1 | 2 | 3 | 4 | 5) => event(StoryCode.WEATHER, density);

// Galleries

/** What a reader has met is kept in the galleries, by its place in them. */
export const unlockMusic = (entry: number) => event(StoryCode.UNLOCK_MUSIC, entry);
export const unlockPicture = (entry: number) => event(StoryCode.UNLOCK_PICTURE, entry);

// Sounds

export interface SoundSettings {
  /** 0 to 100. */
  volume?: number;
  /** Seconds until it has its volume. */
  fade?: number;
}

const LOUD = 80;

const sounding = (
  code: number,
  folder: string,
  file: string,
  { volume = LOUD, fade = 0 }: SoundSettings = {},
) => event(code, `${folder}/${needText(file)}`, volume, '', '', fade > 0, frames(fade));

/** A file of "Audio/BGM/". */
export const music = (file: string, settings?: SoundSettings) =>
  sounding(StoryCode.MUSIC, 'BGM', file, settings);
/** A file of "Audio/SE/". */
export const sound = (file: string, settings?: SoundSettings) =>
  sounding(StoryCode.EFFECT, 'SE', file, settings);
/** A file of "Audio/Voice/". */
export const voice = (file: string, settings?: SoundSettings) =>
  sounding(StoryCode.VOICE, 'Voice', file, settings);
/** Goes on below the music, such as rain; a file of "Audio/BGS/". */
export const ambience = (file: string, settings?: SoundSettings) =>
  sounding(StoryCode.AMBIENCE, 'BGS', file, settings);

/** Whole seconds in which it fades. */
export const noMusic = (fade = 0) => event(StoryCode.FADE_MUSIC, fade);
/** Ends the effect that plays on, such as a telephone that rings. */
export const noSound = (fade = 0) => event(StoryCode.STOP_EFFECT, fade);
export const noVoice = (fade = 0) => event(StoryCode.STOP_VOICE, fade);
export const noAmbience = (fade = 0) => event(StoryCode.FADE_AMBIENCE, fade);

/** A film with its folder below "Graphics/", such as "Other/sea.mp4"; the story waits for its end. */
export const film = (file: string, { x, y, width, height }: Place & { width: number; height: number }) =>
  event(StoryCode.VIDEO, file, false, x, y, false, width, height);
