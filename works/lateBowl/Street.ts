/*
 * Builds the script steps for a rainy evening at a street stall: the methods return lists of
 * steps, which act when a story plays them. The constructor makes the animations and the sign
 * once, and the methods reuse them on several layers. The clock and the pot are values placed on
 * that sign, so a step that changes them changes what it shows. Choices that depend on an
 * argument, such as a dry evening or a picture with rain, are made while the list is built, not
 * while it plays. Where a step has to wait for a fade, a pause of the same length follows the
 * move.
 */
import type { Frame } from '../writer/game/Animation';
import { pause } from '../writer/game/flow';
import type { Game } from '../writer/game/Game';
import {
  type FloatingControl,
  hideFloating,
  numberOf,
  pictureOf,
  showFloating,
  textOf,
} from '../writer/game/screens';
import type { GamePart } from '../writer/game/script';
import { sound } from '../writer/game/stage';
import type { NumberValue, TextValue } from '../writer/game/values';
import {
  bowl,
  bowlSteam,
  far,
  lamp,
  next,
  nextPicture,
  picture,
  pictureRain,
  potSteam,
  rain,
  stall,
} from './layers';

const SOLID = 255;

/** On the counter, in front of whoever stands there. */
const serveAt = { x: 510, y: 394 };

// What moves

const turns = (frames: number, frame: (way: number) => Frame): Frame[] =>
  Array.from({ length: frames }, (_, at) => frame(at / frames));

/** Drops fall a little to the left: each sheet of them begins where the last one ends. */
const DRIFT = 86;
/**
 * Two copies of the sheet move down by 720 and left by 86 in one turn. At way 0 they lie at (-86,
 * 0) and (0, -720), halfway at (-129, 360) and (-43, -360). As way nears 1 the second reaches
 * (-86, 0), where the first began, so the loop closes without a jump.
 */
const falling = (picture: string, way: number): Frame =>
  [0, 1].map(sheet => ({
    picture,
    x: Math.round(DRIFT * (sheet - way)) - DRIFT,
    y: Math.round((way - sheet) * 720),
  }));

function rising(way: number): Frame {
  return [1, 2, 3].map(cloud => {
    // The clouds are a third of a turn apart, and the remainder wraps them round: at way 0 they
    // stand at 1/3, 2/3 and 0, at way 0.5 at 5/6, 1/6 and 1/2.
    const own = (way + cloud / 3) % 1;
    // Half a sine is 0 at both ends, so a cloud is invisible when it drops from the top back to y
    // 70. Midway it peaks at 217.
    const opacity = Math.round(SOLID * 0.85 * Math.sin(own * Math.PI));
    return { picture: `steam-${cloud}.webp`, x: 0, y: Math.round(70 - own * 70), opacity };
  });
}

/**
 * The factors make about 1, 5 and 2 whole sine turns, so the loop ends near the 150 it began with.
 * The swings add up to 70 at most, which keeps the opacity between 80 and 220.
 */
const trembling = (way: number): Frame => [
  {
    picture: 'flicker.webp',
    opacity: Math.round(150 + 40 * Math.sin(way * 6.283) + 30 * Math.sin(way * 31.4) * Math.sin(way * 12.57)),
  },
];

/** Pictures in which it rains. */
const WET = new Set(['last-seat', 'somebody-came', 'two-at-last', 'own-taste', 'first-bowl', 'first-night']);

/** The evening as the stage shows it. */
export class Street {
  readonly pot: NumberValue;
  private readonly _clock: TextValue;
  private readonly _sign: FloatingControl;
  /**
   * These three have no written type: TypeScript infers it from the assignments in the
   * constructor, so those have to stay there.
   */
  private readonly _rain;
  private readonly _steam;
  private readonly _glow;

  constructor(game: Game, onSign: GamePart = []) {
    this.pot = game.number();
    this._clock = game.text();
    // Both actions cover the same height, but the near rain needs 22 frames and the far rain 34,
    // so the near drops fall faster.
    this._rain = game.animation('rain', {
      width: 1280,
      height: 720,
      actions: {
        far: turns(34, way => falling('rain-far.webp', way)),
        near: turns(22, way => falling('rain-near.webp', way)),
      },
    });
    this._steam = game.animation('steam', { width: 220, height: 330, actions: { rise: turns(150, rising) } });
    this._glow = game.animation('lamp', {
      width: 900,
      height: 560,
      actions: { burn: turns(180, trembling) },
    });
    // Comes after the clock and the pot, because the sign is given both values as it is made.
    this._sign = game.floats(
      'sign',
      { x: 40, y: 46 },
      [
        pictureOf('sign.webp', { x: 0, y: 0 }),
        textOf(this._clock, { x: 74, y: 30 }, [255, 224, 163]),
        numberOf(this.pot, { x: 126, y: 71 }, [255, 224, 163]),
      ],
      onSign,
    );
  }

  /** The stall, its lamp and its pot, as the hour has them. */
  opens = (time: string, hour: string, isDry = false): GamePart => [
    this._clock.set(time),
    far.show(`Background/street-${hour}.webp`),
    isDry ? rain.hide() : rain.play(this._rain, { far: 'again', near: 'again' }),
    stall.show('Other/stall.webp'),
    potSteam.play(this._steam, { rise: 'again' }, { x: 42, y: 96 }),
    lamp.play(this._glow, { burn: 'again' }, { x: -78, y: 20 }),
  ];

  /** Neighbours put out their lamps. */
  turnsTo = (time: string, hour: string): GamePart => [
    next.show(`Background/street-${hour}.webp`, { opacity: 0 }),
    next.moveTo({}, 1.6),
    pause(1.6),
    far.show(`Background/street-${hour}.webp`),
    next.hide(),
    this._clock.set(time),
  ];

  /**
   * No pause follows the move, so the sound and the steam don't wait for the bowl to fade in.
   */
  serves = (): GamePart => [
    this.pot.take(1),
    bowl.show('Other/bowl.webp', { ...serveAt, opacity: 0 }),
    bowl.moveTo(serveAt, 0.25),
    sound('bowl.mp3'),
    bowlSteam.play(this._steam, { rise: 'again' }, { x: 530, y: 130 }),
  ];

  /** Nothing is left in it, but perhaps what somebody hasn't asked for. */
  emptiesBowl = (left: '' | '-egg' | '-greens' | '-garlic' = ''): GamePart => [
    bowl.show(`Other/bowl-empty${left}.webp`, serveAt),
    bowlSteam.hide(),
  ];

  poursSoup = (): GamePart => [sound('pour.mp3'), bowl.show('Other/bowl-soup.webp', serveAt)];

  /** A picture fills the screen. */
  recalls = (name: string): GamePart => [
    picture.show(`Background/${name}.webp`, { opacity: 0 }),
    picture.moveTo({}, 0.9),
    WET.has(name) ? this._rainsThere(0.9) : [],
    pause(0.9),
  ];

  /** Another one comes out of it. */
  recallsNext = (name: string): GamePart => [
    nextPicture.show(`Background/${name}.webp`, { opacity: 0 }),
    nextPicture.moveTo({}, 1.2),
    WET.has(name) ? [] : pictureRain.moveTo({ opacity: 0 }, 1.2),
    pause(1.2),
    picture.show(`Background/${name}.webp`),
    nextPicture.hide(),
  ];

  /** Back to the counter. */
  wakesUp = (): GamePart => [
    [picture, pictureRain].map(layer => layer.moveTo({ opacity: 0 }, 0.7)),
    pause(0.7),
    [picture, pictureRain].map(layer => layer.hide()),
  ];

  /**
   * Starts unseen and fades in without waiting; the caller passes the length of its own fade and
   * does the pausing.
   */
  private _rainsThere = (seconds: number): GamePart => [
    pictureRain.play(this._rain, { far: 'again', near: 'again' }, { opacity: 0 }),
    pictureRain.moveTo({}, seconds),
  ];

  showsSign = () => showFloating(this._sign);
  hidesSign = () => hideFloating(this._sign);
}
