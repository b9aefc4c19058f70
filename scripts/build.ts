import { readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';

const repository = fileURLToPath(new URL('..', import.meta.url));

/** Builds every page below web/ into dist/, each with one script of its own. */
export async function buildPages(): Promise<void> {
  const web = join(repository, 'web');
  const pages = readdirSync(web, { recursive: true, encoding: 'utf8' }).filter(name =>
    name.endsWith('.html'),
  );
  rmSync(join(repository, 'dist'), { recursive: true, force: true });
  for (const page of pages) {
    await build({
      configFile: join(repository, 'vite.config.ts'),
      logLevel: 'warn',
      build: { emptyOutDir: false, rolldownOptions: { input: join(web, page) } },
    });
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildPages();
