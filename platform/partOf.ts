const WANTED = /^bytes=(\d*)-(\d*)$/;

const PART = 206;
const NO_SUCH_PART = 416;

export interface FilePart {
  status: number;
  /** Where it lies in the file, as the answer says it. */
  place: string;
  body: Uint8Array;
}

/**
 * The part of a file that a request names, such as "bytes=500-"; one that names none gets the whole file. Films are fetched
 * so: some browsers play none otherwise, and none goes on where a film broke off.
 */
export function partOf(file: Uint8Array, wanted = ''): FilePart | undefined {
  const [, from = '', to = ''] = WANTED.exec(wanted) ?? [];
  if (!from && !to) return undefined;
  const size = file.length;
  const first = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to) + 1, size) : size;
  const body = file.subarray(first, end);
  return body.length > 0
    ? { status: PART, place: `bytes ${first}-${end - 1}/${size}`, body }
    : { status: NO_SUCH_PART, place: `bytes */${size}`, body };
}
