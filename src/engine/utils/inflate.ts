import { gunzipSync, strFromU8, unzlibSync } from 'fflate';

const GZIP = [0x1f, 0x8b];

/** The text in zlib or gzip data; throws when the data is neither, or damaged. */
export function inflateText(data: ArrayBuffer | Uint8Array): string {
  const bytes = new Uint8Array(data);
  const isGzip = GZIP.every((byte, at) => bytes[at] === byte);
  return strFromU8(isGzip ? gunzipSync(bytes) : unzlibSync(bytes));
}
