import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { PlatformReply } from './Platform';

/** Readers wait for the first time: the best quality would take seconds for a few kilobytes less. */
const QUALITY = { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } };

/** The best one first. */
const CODINGS = {
  br: (body: Uint8Array) => promisify(brotliCompress)(body, QUALITY),
  gzip: (body: Uint8Array) => promisify(gzip)(body),
};
type Coding = keyof typeof CODINGS;

/** Pictures, sounds and films are packed already, but for drawings. */
const PACKED = /^(image\/(?!svg)|audio\/|video\/)/;

/** What shrinks less was packed before, and isn't worth the unpacking. */
const WORTH_IT = 0.9;

interface CompressedFile {
  version: string;
  bodies: Partial<Record<Coding, Promise<Uint8Array>>>;
}

/** Packs files as browsers accept it: each once, for as long as it stays as it is. */
export class Compressor {
  private readonly _files = new Map<string, CompressedFile>();

  /** The body to send and its coding; without a coding it's the file itself. */
  async pack(reply: PlatformReply, accepted = ''): Promise<[body: string | Uint8Array, coding?: Coding]> {
    const { body, file, type } = reply;
    const coding = (Object.keys(CODINGS) as Coding[]).find(name => accepts(accepted, name));
    if (!file || !coding || typeof body === 'string' || PACKED.test(type)) return [body];
    let known = this._files.get(file.path);
    if (known?.version !== file.version) {
      known = { version: file.version, bodies: {} };
      this._files.set(file.path, known);
    }
    known.bodies[coding] ??= CODINGS[coding](body);
    const packed = await known.bodies[coding];
    return packed.length < body.length * WORTH_IT ? [packed, coding] : [body];
  }
}

/** Reads a header such as "gzip, br;q=0". */
function accepts(header: string, coding: Coding): boolean {
  return header.split(',').some(item => {
    const [name, weight = ''] = item.split(';').map(part => part.trim());
    return name === coding && !/^q=0(\.0*)?$/.test(weight);
  });
}
