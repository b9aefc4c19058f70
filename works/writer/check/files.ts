import { existsSync, readdirSync } from 'node:fs';
import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { typeOf } from '../../../platform/typeOf';
import { sizeOf } from '../drawings';

/** Servers take these for the end of a name, or for another letter. */
const NOT_IN_NAMES = /[#?%\\]/;

const OF_A_DRAWING = 'image/svg+xml';

/** Where a folder is, seen from where the author works: "works/lighthouse/". */
export const shownFolder = (folder: URL): string =>
  `${relative(process.cwd(), fileURLToPath(folder)).replaceAll('\\', '/').replace(/\/$/, '') || '.'}/`;

/** The paths of all files in a folder; nothing without the folder. */
export function filesIn(folder: URL): string[] | undefined {
  const path = fileURLToPath(folder);
  if (!existsSync(path)) return undefined;
  return readdirSync(path, { recursive: true, encoding: 'utf8' }).map(name => name.replaceAll('\\', '/'));
}

/** What is wrong with the name of a file, as the end of a sentence that begins with the name. */
export function wrongName(file: string): string | undefined {
  const sign = NOT_IN_NAMES.exec(file)?.[0];
  return sign && `has a "${sign}" in its name, with which no player finds it. Give it a name without that`;
}

const bytesOf = (content: string | Uint8Array) =>
  typeof content === 'string' ? Buffer.from(content) : content;

/** By the types of pictures: whether all of a file is there. */
const IS_WHOLE: Record<string, ((file: Buffer) => boolean) | undefined> = {
  [OF_A_DRAWING]: file => /<\/svg\s*>|<svg[^>]*\/>/.test(file.toString()),
  'image/png': file => file.includes('IEND'),
  'image/jpeg': file => file.includes('ffd9', headOf(file), 'hex'),
  // It says how many bytes follow.
  'image/webp': file => file.length >= file.readUInt32LE(4) + 8,
};

/** The bytes before what a JPEG shows. Cameras put a small picture there, which has an end of its own. */
function headOf(file: Buffer): number {
  let at = 2;
  while (at + 4 <= file.length && file.readUInt16BE(at) !== 0xffda) {
    const isFiller = file[at + 1] === 0xff;
    at += isFiller ? 1 : 2 + file.readUInt16BE(at + 2);
  }
  return at;
}

/** What is wrong with what a picture holds, in the same way. */
export function wrongContent(content: string | Uint8Array): string | undefined {
  const file = Buffer.from(bytesOf(content));
  const type = typeOf(file);
  if (!type.startsWith('image/')) return 'is no picture. Pictures are SVG, PNG, JPEG or WebP';
  if (IS_WHOLE[type]?.(file) === false) return 'is cut off: its end is missing. Copy or export it once more';
  const hasSize = type !== OF_A_DRAWING || sizeOf(Buffer.from(content).toString());
  return hasSize ? undefined : "doesn't say how large it is. Give its <svg> a width and a height";
}

/** What is wrong with a picture whose name has to say what it is. */
export function wrongPicture(file: string, content: string | Uint8Array): string | undefined {
  const isDrawing = typeOf(bytesOf(content)) === OF_A_DRAWING;
  const wrong = wrongContent(content);
  if (wrong || isDrawing === file.endsWith('.svg')) return wrong;
  return isDrawing
    ? 'is a drawing: its name has to end in .svg'
    : 'is no drawing: its name must not end in .svg';
}

/** What is wrong with a sound. Players know more kinds than we do. */
export const wrongSound = (_file: string, content: Uint8Array): string | undefined =>
  typeOf(content).startsWith('image/') ? 'is a picture' : undefined;

/** What is wrong with a film. */
export const wrongFilm = (content: string | Uint8Array): string | undefined =>
  typeOf(bytesOf(content)) === 'video/mp4' ? undefined : 'is no MP4, and many phones play no other films';

/** The name that an author may have meant: the same in other letters, or one that is nearly the same. */
export function meantName(file: string, names: readonly string[]): string | undefined {
  const whole = names.find(name => name.startsWith(`${file}.`));
  if (whole) return whole;
  const [nearest] = names
    .map(name => ({ name, slips: slipsBetween(name.toLowerCase(), file.toLowerCase()) }))
    .sort((one, other) => one.slips - other.slips);
  return nearest && nearest.slips <= Math.max(2, file.length / 4) ? nearest.name : undefined;
}

/** How many letters have to be changed, added or taken away to make one text of another. */
function slipsBetween(one: string, other: string): number {
  let row = Array.from({ length: other.length + 1 }, (_, at) => at);
  for (const [at, letter] of [...one].entries()) {
    const next = [at + 1];
    for (let to = 0; to < other.length; to++) {
      next.push(Math.min(row[to + 1] + 1, next[to] + 1, row[to] + Number(letter !== other[to])));
    }
    row = next;
  }
  return row[other.length];
}
