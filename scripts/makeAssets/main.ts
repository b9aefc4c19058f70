/*
 * Builds all assets at import and writes them below PLATFORM, one group after the other.
 * Everything goes through write(); descriptions pass through writeLook() first, and pathOf() turns
 * addresses from the engine's configuration into local paths. The work is synchronous, so an error
 * ends the run and leaves the files written until then in place.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { type PresetFile, presetFile } from '../../src/engine/corePack/core/cmdEvent/presetFiles';
import { cms47 } from '../../src/engine/corePack/file/cms47';
import { bubbles } from './bubbles';
import { caller } from './caller';
import * as crow from './crow';
import * as dayAndNight from './dayAndNight';
import { dialogs } from './dialogs';
import * as flight from './flight';
import { dialogPictures } from './game/dialogs';
import { pagePictures } from './game/pages';
import { stagePictures } from './game/stage';
import { gestures } from './gestures';
import { loadingSheet } from './loading';
import { commonDrawings } from './menu/common';
import { menuPageDrawings } from './menu/menuPage';
import { saveDrawings } from './menu/save';
import { packSheet } from './menu/sheet';
import { storyDrawings } from './menu/story';
import { hurry, ringMask } from './quickSkip';
import { roleCard } from './roleCard';
import { articleAtlas, articleLook, articlePictures } from './skin/article';
import { bustAtlas, bustLook } from './skin/bust';
import { chatAtlas, chatLook } from './skin/chat';
import { commonPictures, systemLook } from './skin/common';
import { endingAtlas, endingLook, reader } from './skin/ending';
import { halfBodyAtlas, halfBodyLook } from './skin/halfBody';
import { phoneAtlas, phoneLook } from './skin/phone';
import { namePlate, pictureBookAtlas, pictureBookLook } from './skin/pictureBook';
import { valueBarAtlas, valueBarLook } from './skin/valueBar';
import { click, crowCall, engine, messageReceived, messageSent, optionsIn, shutter } from './sounds';
import { speedLines } from './speedLines';
import { tapEffect } from './tapEffects';
import { terms } from './terms';
import { timeline } from './timeline';
import * as titles from './titles';
import { wheel } from './wheel';

/*
 * Draws the engine's own pictures and makes the sounds of its preset performances, at the places where the local
 * platform serves them: `npx tsx scripts/makeAssets/main.ts`.
 */

const PLATFORM = fileURLToPath(new URL('../../platform/', import.meta.url));

/**
 * Takes a path relative to PLATFORM, which ends in a slash already. Folders are made as needed,
 * and a file that exists is replaced.
 */
function write(path: string, file: Buffer): void {
  mkdirSync(dirname(PLATFORM + path), { recursive: true });
  writeFileSync(PLATFORM + path, file);
}

/** Writes the description of a look. Lists of numbers stand on one line, as the formatter has them. */
function writeLook(name: string, look: object): void {
  // Matches only lists that hold no further list or object, so outer ones keep their line breaks.
  // Spaces and breaks shrink to one space, and those next to the brackets go: a list of 1 and 2
  // over four lines becomes [1, 2]. Lists of strings are joined in the same way.
  const text = JSON.stringify(look, null, 2).replace(/\[[^[\]{}]*\]/g, list =>
    list.replace(/\s+/g, ' ').replace(/\[ | \]/g, end => end.trim()),
  );
  write(`ui/${name}.json`, Buffer.from(`${text}\n`));
}

/** The path of an address on the resource server; some leave its scheme out. */
function pathOf(address: string): string {
  // Both sides lose their scheme, so that an address starting with two slashes is cut at the same
  // place. The server's part is counted off and not compared: the address has to be on that
  // server.
  const server = HTTPURL.CDN_URL.replace(/^https?:/, '');
  return address
    .split('?')[0]
    .replace(/^https?:/, '')
    .slice(server.length);
}

const sounds = { crowCall, engine, shutter };
/**
 * The type demands a file for each PresetFile. Every export of crow, dayAndNight, flight and
 * titles lands here under its own name, so a helper exported there would be taken for a preset
 * too.
 */
const presets: Record<PresetFile, Buffer> = { ...crow, ...dayAndNight, ...flight, ...sounds, ...titles };
for (const [name, file] of Object.entries(presets)) {
  write(`assets/${pathOf(presetFile(name as PresetFile))}`, file);
}

// The engine's own configuration says which sheets are needed and where; styles without one are
// skipped.
for (const { type, sprite_sheet } of cms47().click_effect.style) {
  if (sprite_sheet) write(`assets/${pathOf(sprite_sheet.src)}`, tapEffect(type, sprite_sheet));
}

// Frames are counted from 1, so the first entry becomes frame-1.png.
for (const [at, file] of bubbles.entries()) write(`pictures/bubble/frame-${at + 1}.png`, file);
// Keys serve as file names. Of two equal ones in these modules, the later in the list wins without
// notice.
for (const [name, file] of Object.entries({ ...terms, ...dialogs, ...gestures, ...timeline }))
  write(`pictures/${name}`, file);
for (const [name, file] of Object.entries({ ...dialogPictures, ...stagePictures, ...pagePictures }))
  write(`pictures/res/${name}`, file);
write('pictures/dialog/speed-lines.png', speedLines);
write('pictures/dialog/loading-circle.png', wheel);
write('pictures/quick-skip/mask.png', ringMask);
write('pictures/quick-skip/ring.png', hurry);

write('ui/caller.webp_m_0_0_1080', caller);
/**
 * A key names both the description and its picture. Atlases are given as functions, so each is
 * called only when its turn to be written comes.
 */
const looks: Record<string, [look: object, atlas: () => Buffer]> = {
  'half-body': [halfBodyLook, halfBodyAtlas],
  phone: [phoneLook, phoneAtlas],
  bust: [bustLook, bustAtlas],
  chat: [chatLook, chatAtlas],
  'picture-book': [pictureBookLook, pictureBookAtlas],
  article: [articleLook, articleAtlas],
  'value-bar': [valueBarLook, valueBarAtlas],
  ending: [endingLook, endingAtlas],
};
for (const [name, [look, atlas]] of Object.entries(looks)) {
  writeLook(name, look);
  write(`ui/${name}.png`, atlas());
}
/**
 * Picture and table come from the same packing and belong together. The name given here is also
 * the one that the picture gets next to its table in ui/scenes.
 */
const sheet = packSheet('sheet.png', {
  ...commonDrawings,
  ...menuPageDrawings,
  ...saveDrawings,
  ...storyDrawings,
});
write('ui/scenes/sheet.png', sheet.picture);
writeLook('scenes/sheet', sheet.table);
writeLook('role-card', roleCard.table);
write('pictures/role-card/atlas.png', roleCard.picture);
write('ui/loading.svg', loadingSheet);
write('ui/name-plate.png', namePlate);
write('ui/reader.png', reader);
writeLook('system', systemLook);
write('ui/sounds/click.mp3', click);
write('ui/sounds/options.mp3', optionsIn);
write('ui/sounds/message-sent.mp3', messageSent);
write('ui/sounds/message-received.mp3', messageReceived);
// These keys are whole paths below PLATFORM, unlike the bare names above.
for (const [path, file] of Object.entries({ ...commonPictures, ...articlePictures })) write(path, file);
