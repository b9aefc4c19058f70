import { readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';

const repository = fileURLToPath(new URL('..', import.meta.url));

/** Builds every page below web/ into a folder, in place of what was there. Each page has one script of its own. */
export async function buildPages(folder = join(repository, 'dist')): Promise<void> {
  const web = join(repository, 'web');
  const pages = readdirSync(web, { recursive: true, encoding: 'utf8' }).filter(name =>
    name.endsWith('.html'),
  );
  rmSync(folder, { recursive: true, force: true });
  for (const page of pages) {
    await build({
      configFile: join(repository, 'vite.config.ts'),
      logLevel: 'warn',
      build: { outDir: folder, emptyOutDir: false, rolldownOptions: { input: join(web, page) } },
    });
  }
}

/** Builds the engine alone, as one script for hosts that have nothing but the language and their own functions. */
export async function buildEngine(folder = join(repository, 'dist')): Promise<string> {
  const name = 'engine.js';
  await build({
    configFile: join(repository, 'vite.config.ts'),
    logLevel: 'warn',
    publicDir: false,
    build: {
      outDir: folder,
      emptyOutDir: false,
      lib: {
        entry: join(repository, 'src/Main.ts'),
        formats: ['iife'],
        name: 'storyEngine',
        fileName: () => name,
      },
    },
  });
  return join(folder, name);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  await buildPages();
  await buildEngine();
}
