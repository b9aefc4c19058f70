/*
 * Writes the files of the work as soon as the module is run, replacing those of the same name.
 * Figures come first, one file for each mood, then the places, then the sounds. The folder must
 * exist, and hut.svg must be in it already, since some places are made from it.
 */
import { writeFileSync } from 'node:fs';
import { clock, clockMoods } from './clock';
import { counterAndWindow } from './counter';
import { fox, foxMoods } from './fox';
import { owl, owlMoods } from './owl';
import { dawn, door, friends, ledger, parcel, pushedLetter, sky, springNight, table } from './places';
import { sounds } from './sounds';
import { xiaoman, xiaomanMoods } from './xiaoman';

/*
 * Draws the snowy night's figures and the places that aren't drawn by hand, and makes its sounds:
 * `npx tsx scripts/makeAssets/snowyNight/make.ts`.
 */

const FOLDER = new URL('../../../works/snowyNight/', import.meta.url);

/**
 * The type parameter ties the moods to the function that draws them, so owl moods can't go to the
 * fox.
 */
function draw<Mood>(moods: Record<string, Mood>, figure: (mood: Mood) => string): void {
  for (const [name, mood] of Object.entries(moods))
    writeFileSync(new URL(`${name}.svg`, FOLDER), figure(mood));
}

draw(foxMoods, fox);
draw(clockMoods, clock);
draw(owlMoods, owl);
draw(xiaomanMoods, xiaoman);

const places = {
  sky: sky(),
  dawn: dawn(),
  'spring-night': springNight(),
  door: door(false),
  'door-open': door(true),
  table: table('nothing'),
  letter: table('sealed'),
  'letter-open': table('open'),
  'pushed-letter': pushedLetter(),
  friends: friends(),
  ledger: ledger(),
  parcel: parcel(),
  ...counterAndWindow(),
};
for (const [name, place] of Object.entries(places)) writeFileSync(new URL(`${name}.svg`, FOLDER), place);

// These names go in without an added ending, so they must bring their own.
for (const [name, file] of Object.entries(sounds())) writeFileSync(new URL(name, FOLDER), file);
