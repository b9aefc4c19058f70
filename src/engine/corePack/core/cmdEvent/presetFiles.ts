/*
 * Keeps the table of built-in pictures and sounds and turns a name from it into an address below
 * HTTPURL.CDN_URL. Scripts such as planeWindow put the result into their show_sprite and play_se
 * lines. That script also has window and sky sizes of its own, 1200 by 1800 and 3200 by 1800,
 * which must keep matching the entries here.
 */
import { HTTPURL } from '../../../config/HTTPURL';

/** Pictures and sounds of the preset performances: their digest on the resource server, and the size in pixels. */
const FILES = {
  photo: ['76b196d25792cc5760c27ce9efdb9086', '1200x1800'],
  shutter: ['d949860a15f6188c5507b8f8072cb36d'],

  windowDay: ['0e0a750bb4c0758cafd0416a84568faf', '1200x1800'],
  windowDusk: ['3c30fe7b3ae70563efb83ceb04fdaaf6', '1200x1800'],
  windowNight: ['281e3e01f96aa3c4114229b2a14c58d2', '1200x1800'],
  /** While the plane flies through the night. */
  windowNightFlight: ['6cdb70dee261104cb3c86a21a37da524', '1200x1800'],
  groundDay: ['8f28bdd7870b73dd3bfa885818250893', '3200x1800'],
  groundDusk: ['14a70710e2e7087cce0964e47e973c1b', '3200x1800'],
  groundNight: ['24895df975a164941ace1b9e01cf8e06', '3200x1800'],
  skyDay: ['6a6ee5fdc046cdac6caed72f4dd88ab2', '3200x1800'],
  skyDusk: ['6cfc20eff20fa25ce86b1d11e6ecd025', '3200x1800'],
  skyNight: ['a43366f3f5aa39d8c0d58ddcbcea6cdc', '3200x1800'],
  engine: ['a9c3ff717eeda82ee44ecbf898ac218e'],

  crowWingsUp: ['47fef7d992d6a5d2f698191ed4d9b7dc', '1536x864'],
  crowWingsDown: ['cf471f3c84fc9e0fff6b384c5a5e98fd', '1536x864'],
  crowCall: ['7d01e3f9e6f6918df95e13801a3599b2', '1536x864'],

  backdrop: ['a170bbbb211778e46c90eea8143de9f1', '1200x1800'],
  sun: ['833a542166d3184166106214bb1315c6', '1080x1080'],
  dayCloud1: ['4c2a76a07e8c04ce3114debd5286fd54', '1080x1080'],
  dayCloud2: ['f2c1dd57855b81cf7c6ffbb20105aaa0', '1080x1080'],
  dayCloud3: ['efc824cbb54e4043b66e9d2186344078', '1080x1080'],
  moon: ['d15c0c48cc769bcc14f9b6d694139b20', '1080x1080'],
  nightCloud1: ['9ed0d8e5a254b60902e6e0cb6290ab64', '1080x1080'],
  nightCloud2: ['67964ad7cc9c29a805ed78431a0c8054', '1080x1080'],
  nightCloud3: ['75710b70ceac314b97464bf8a49c89b7', '1080x1080'],

  whiteLine: ['6e123b583b607b64043704685d0cdd07', '1080x100'],
  blackScreen: ['32bec24598c5667ba6087510ae440cd6', '1200x1800'],
  blackBar: ['294218db6f6cb517945277749f449586', '1080x231'],
} as const;

/**
 * Taken from the table's keys, so a misspelt name fails to compile and a new entry can be used at
 * once.
 */
export type PresetFile = keyof typeof FILES;

/** The address of a picture or sound. */
export function presetFile(name: PresetFile): string {
  // Sounds have no second element, so size is undefined for them and the address gets no query.
  const [digest, size] = FILES[name];
  // The first two characters of the digest name the folder: crowCall lies in 7d, and its query
  // asks for 1536x864.
  const address = `${HTTPURL.CDN_URL}res_ver3/${digest.slice(0, 2)}/${digest}`;
  return size ? `${address}?relaywh=${size}` : address;
}
