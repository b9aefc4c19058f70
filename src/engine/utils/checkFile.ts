/** What a field must be. A number may be written as a text, and an id as a number. */
type Kind = 'text' | 'id' | 'number' | 'list' | 'record';

/** The fields without which a record can't be used. */
export interface NeededFields {
  readonly [field: string]: Kind | NeededFields;
}

const NAMES: Record<Kind, string> = {
  text: 'a text',
  id: 'an id',
  number: 'a number',
  list: 'a list',
  record: 'a record',
};

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function fits(kind: Kind, value: unknown): boolean {
  switch (kind) {
    case 'text':
      return typeof value === 'string';
    case 'id':
      return typeof value === 'number' || (typeof value === 'string' && value !== '');
    case 'number':
      return (typeof value === 'number' || typeof value === 'string') && Number.isFinite(Number(value));
    case 'list':
      return Array.isArray(value);
    case 'record':
      return isRecord(value);
  }
}

/**
 * Whether a record of a work file has what its reader needs. Each field that is wrong is reported with the file and
 * the place in it, such as "chapterinfo.bin: chapter_list.3.chapter_id should be an id, not nothing". The reader
 * leaves such a record out and goes on.
 */
export function checkFile(file: string, place: string, value: unknown, needed: NeededFields | Kind): boolean {
  if (typeof needed === 'string') {
    if (fits(needed, value)) return true;
    console.error(`${file}: ${place || 'the file'} should be ${NAMES[needed]}, not ${describe(value)}`);
    return false;
  }
  if (!checkFile(file, place, value, 'record')) return false;
  const fields = value as Record<string, unknown>;
  const path = place && `${place}.`;
  return Object.entries(needed)
    .map(([name, kind]) => checkFile(file, path + name, fields[name], kind))
    .every(Boolean);
}

type Check<T> = (file: string, place: string, entry: T) => boolean;

/** The entries of a list that can be used; the others are reported. An absent list has none. */
export function soundEntries<T>(
  file: string,
  place: string,
  list: readonly T[] | null | undefined,
  needed: NeededFields | Check<T>,
): T[] {
  if (!list || !checkFile(file, place, list, 'list')) return [];
  const check: Check<T> =
    typeof needed === 'function' ? needed : (...entry) => checkFile(...entry, needed as NeededFields);
  return list.filter((entry, at) => check(file, `${place}.${at}`, entry));
}

function describe(value: unknown): string {
  if (value === undefined || value === null) return 'nothing';
  if (Array.isArray(value)) return 'a list';
  return typeof value === 'object' ? 'a record' : JSON.stringify(value);
}
