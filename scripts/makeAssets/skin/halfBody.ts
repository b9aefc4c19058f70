import { Atlas } from './Atlas';
import { band, bandTimes } from './bands';
import { optionsOn, optionTimes } from './options';
import { speechOn, speechTimes } from './speech';

/** The half-body scene: figures behind their speech. */
const atlas = new Atlas(1908, 562);

/** The description of the mode; the player adds the path of the picture. */
export const halfBodyLook = {
  animation: { ...speechTimes, ...bandTimes, ...optionTimes },
  ...speechOn(atlas),
  diff_text: optionsOn(atlas),
  aside: band,
  cg: band,
};
export const halfBodyAtlas = () => atlas.file;
