import type { Animation, Frame } from '../writer/game/Animation';
import { pause } from '../writer/game/flow';
import type { Game } from '../writer/game/Game';
import { speaker } from '../writer/game/lines';
import type { Place } from '../writer/game/records';
import type { GamePart } from '../writer/game/script';
import type { Look } from '../writer/game/stage';
import { bowl, bowlSteam, guests } from './layers';

/** In the middle, behind the counter. */
const PLACE = { x: 423, y: 12 };
const SIZE = { width: 434, height: 448 };

/** Where eyes and mouth lie around the bridge of the nose. */
const EYES = { x: -64, y: -38 };
const MOUTH = { x: -40, y: 28 };

interface GuestSettings {
  /** Without the first one, which has no name. */
  moods: readonly string[];
  nose?: Place;
}

/** Somebody at the counter, who blinks, and whose mouth moves with his words. */
export class Guest {
  private readonly _animation: Animation;
  private readonly _says: (text: string) => GamePart;

  constructor(
    game: Game,
    private readonly _name: string,
    file: string,
    { moods, nose = { x: 217, y: 174 } }: GuestSettings,
  ) {
    this._says = speaker(_name);
    const all = ['', ...moods].map(mood => [mood, `${file}${mood && `-${mood}`}`] as const);
    const part = (picture: string, { x, y }: Place) => [{ picture, x: nose.x + x, y: nose.y + y }];
    // Later actions lie above earlier ones.
    const actions = [
      ...all.map(([mood, picture]) => [`stands ${mood}`, [[{ picture: `${picture}.webp` }]]]),
      ...all.map(([mood, picture]) => [`blinks ${mood}`, blinking(part(`${picture}-eyes.webp`, EYES))]),
      ...all.map(([mood, picture]) => [`speaks ${mood}`, speaking(part(`${picture}-mouth.webp`, MOUTH))]),
    ];
    this._animation = game.animation(file, { ...SIZE, actions: Object.fromEntries(actions) });
  }

  comes = (mood = ''): GamePart => [
    this.looks(mood, { ...PLACE, x: PLACE.x + 50, opacity: 0 }),
    guests.moveTo(PLACE, 0.6),
    pause(0.6),
  ];

  looks = (mood = '', place: Look = PLACE): GamePart =>
    guests.play(
      this._animation,
      { [`stands ${mood}`]: 'again', [`blinks ${mood}`]: 'again', [`speaks ${mood}`]: 'speaking' },
      { ...place, speaker: this._name },
    );

  /** Without a mood it stays as it was. */
  says = (text: string, mood?: string): GamePart =>
    mood === undefined ? this._says(text) : [this.looks(mood), this._says(text)];

  leaves = (): GamePart => [
    [bowl, bowlSteam].map(layer => layer.hide()),
    guests.moveTo({ ...PLACE, x: PLACE.x - 50, opacity: 0 }, 0.7),
    pause(0.7),
    guests.hide(),
  ];
}

const frames = (count: number, frame: Frame): Frame[] => Array.from({ length: count }, () => frame);

const blinking = (closed: Frame) => [
  ...frames(190, null),
  ...frames(7, closed),
  ...frames(70, null),
  ...frames(6, closed),
];

/** Short, for it's played to its end when the last word is written; the mouth is closed then. */
const speaking = (open: Frame) => [...frames(3, null), ...frames(6, open), ...frames(3, null)];
