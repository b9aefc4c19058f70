import { pause } from '../writer/game/flow';
import type { GamePart } from '../writer/game/script';
import { curtain, stage, title } from './layers';

export const darkness = () => curtain.show('Other/dark.webp');

export const light = (seconds = 1.2): GamePart => [
  curtain.moveTo({ opacity: 0 }, seconds),
  pause(seconds),
  curtain.hide(),
];

export const getDark = (seconds = 1): GamePart => [
  curtain.show('Other/dark.webp', { opacity: 0 }),
  curtain.moveTo({}, seconds),
  pause(seconds),
];

/** What the evening is called in the end. Below it the stage is empty. */
export const titleCard = (number: number): GamePart => [
  stage.map(layer => layer.hide()),
  title.show(`Other/card-${number}.webp`, { opacity: 0 }),
  title.moveTo({}, 1.2),
  pause(3),
];

/** The card would lie over whatever is told next. */
export const takeCardAway = (seconds = 1): GamePart => [
  title.moveTo({ opacity: 0 }, seconds),
  pause(seconds),
  title.hide(),
];
