/*
 * Running this module writes its pictures and sounds at once, straight from the top level. Figures
 * with moods go first, then the single pictures, then the sounds. Files of the same name are
 * overwritten, and the target folder has to exist already, or the first write throws.
 */
import { writeFileSync } from 'node:fs';
import { bookPages } from './crayon';
import { faces } from './faces';
import { doudou, doudouMoods, liang, liangMoods, qiu, yiwei, yiweiMoods } from './people';
import {
  balcony,
  bedroom,
  cabin,
  foghorn,
  greenThing,
  lamp,
  landing,
  pier,
  roof,
  screenshot,
  sent,
  sharedScreenshot,
} from './places';
import { sounds } from './sounds';
import { telephone } from './telephone';

/*
 * Draws the pictures of the last ferry and makes its sounds: `npx tsx scripts/makeAssets/lastFerry/make.ts`.
 */

const FOLDER = new URL('../../../works/lastFerry/', import.meta.url);

function draw<Mood>(moods: Record<string, Mood>, figure: (mood: Mood) => string): void {
  for (const [name, mood] of Object.entries(moods))
    writeFileSync(new URL(`${name}.svg`, FOLDER), figure(mood));
}

draw(yiweiMoods, yiwei);
draw(liangMoods, liang);
draw(doudouMoods, doudou);
const places = {
  balcony: balcony(),
  bedroom: bedroom(),
  landing: landing(),
  cabin: cabin(),
  roof: roof(true),
  'roof-answered': roof(false),
  pier: pier(true),
  'pier-answered': pier(false),
  foghorn: foghorn(),
  lamp: lamp(),
  screenshot: screenshot(),
  sent: sent(),
  'shared-screenshot': sharedScreenshot(),
  'green-thing': greenThing(),
};
// The records are merged before writing, so if two share a key, the later one silently wins.
for (const [name, picture] of Object.entries({
  qiu: qiu(),
  ...faces(),
  ...bookPages(),
  ...places,
  ...telephone(),
})) {
  writeFileSync(new URL(`${name}.svg`, FOLDER), picture);
}

// These keys are used as they are, so they must bring their own file extension.
for (const [name, file] of Object.entries(sounds())) writeFileSync(new URL(name, FOLDER), file);
