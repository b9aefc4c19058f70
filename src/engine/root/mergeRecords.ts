import { type CharacterRecord, isCharacter, type TextRecord } from './textRecords';

/** A single text of the host takes no more lines than this: it must stay within a picture of 4096 pixels. */
const MOST_LINES = 22;

const LOOKS = ['lineNum', 'fontSize', 'hasUnderline', 'fontStyle', 'fontWeight'] as const;

/** Whether two characters look alike, also in what `more` names and without regard to what `ignored` names. */
export function lookAlike(
  a: TextRecord | null | undefined,
  b: TextRecord | null | undefined,
  more: readonly string[] = [],
  ignored: readonly string[] = [],
): boolean {
  if (!a || !b || !isCharacter(a) || !isCharacter(b)) return false;
  const isSame = (name: string) => a[name as keyof CharacterRecord] === b[name as keyof CharacterRecord];
  if (!LOOKS.every(name => ignored.includes(name) || isSame(name)) || !more.every(isSame)) return false;
  if (a.isEntry !== b.isEntry) return false;
  if (a.isEntry && (a.entryIndex !== b.entryIndex || a.isLastEntry !== b.isLastEntry)) return false;
  return ignored.includes('color') || a.color.every((channel, at) => channel === b.color[at]);
}

/** Joins characters of a line that look alike, and then lines of one look that stand below one another. */
export function mergeRecords(records: readonly TextRecord[]): TextRecord[] {
  return joined(joined(records, joinOnLine), joinBelow);
}

/** Hands each record to `join` with the one before it, which may take it in. */
function joined(
  records: readonly TextRecord[],
  join: (run: CharacterRecord, next: CharacterRecord) => boolean,
): TextRecord[] {
  const result: TextRecord[] = [];
  for (const record of records) {
    const run = result.at(-1);
    if (isCharacter(run) && isCharacter(record) && join(run, record)) continue;
    result.push({ ...record });
  }
  return result;
}

function joinOnLine(run: CharacterRecord, next: CharacterRecord): boolean {
  if (!lookAlike(run, next)) return false;
  run.text += next.text;
  run.width += run.fontSpace + next.width;
  return true;
}

function joinBelow(run: CharacterRecord, next: CharacterRecord): boolean {
  const lineCount = run.text.split('\n').length;
  // An empty line between paragraphs ends the run, or they would close up.
  const isBelow = next.lineNum === run.lineNum + lineCount;
  if (!isBelow || lineCount >= MOST_LINES || !lookAlike(run, next, ['x'], ['lineNum'])) return false;
  run.text += `\n${next.text}`;
  return true;
}
