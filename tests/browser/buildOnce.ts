import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import { buildPages } from '../../scripts/build';

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of the built pages. */
    pages: string;
  }
}

/** Builds the pages once for all browser tests, apart from those that `npm start` serves. */
export default async function buildOnce({ provide }: TestProject): Promise<() => void> {
  const folder = mkdtempSync(join(tmpdir(), 'player-pages-'));
  await buildPages(folder);
  provide('pages', folder);
  return () => rmSync(folder, { recursive: true });
}
