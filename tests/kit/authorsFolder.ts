import { mkdirSync, mkdtempSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const CACHE = fileURLToPath(new URL('../../.cache/', import.meta.url));

/** The works' folder, as files in `authorsFolder` name it. */
export const WORKS = '../../works';

/** A new folder for an author's files. The system's own may lie on another drive of Windows, and no import leads there. */
export function authorsFolder(): string {
  mkdirSync(CACHE, { recursive: true });
  return mkdtempSync(join(CACHE, 'author-'));
}
