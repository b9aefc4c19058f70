/** How files of each kind begin, letter for letter. */
const BEGINNINGS: readonly (readonly [type: string, beginning: RegExp])[] = [
  ['image/png', /^\x89PNG/],
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/webp', /^RIFF....WEBP/s],
  ['image/gif', /^GIF8/],
  ['image/svg+xml', /^(\xef\xbb\xbf)?\s*(<\?xml[^>]*>\s*)?(<!--.*?-->\s*|<!DOCTYPE[^>]*>\s*)*<svg[\s>]/s],
  ['audio/mpeg', /^(ID3|\xff[\xe2-\xff])/],
  ['audio/ogg', /^OggS/],
  ['audio/wav', /^RIFF....WAVE/s],
  ['video/mp4', /^....ftyp/s],
];

/** Drawing programs begin with notes of their own. */
const LOOKED_AT = 1000;

/** The type of a file that lies under its digest, where no ending tells it. */
export function typeOf(content: Uint8Array): string {
  const beginning = Buffer.from(content.subarray(0, LOOKED_AT)).toString('latin1');
  return BEGINNINGS.find(([, pattern]) => pattern.test(beginning))?.[0] ?? 'application/octet-stream';
}
