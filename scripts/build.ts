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

/** Builds the story engine alone, as one script for hosts that have nothing but the language and their own functions. */
export const buildEngine = (folder?: string): Promise<string> =>
  buildForApps('engine.js', 'src/Main.ts', folder);

/** Builds the player of works in one file in the same way. An app may load both: they share its global object. */
export const buildGamePlayer = (folder?: string): Promise<string> =>
  buildForApps('game.js', 'game/Main.ts', folder);

async function buildForApps(name: string, entry: string, folder = join(repository, 'dist')): Promise<string> {
  await build({
    configFile: join(repository, 'vite.config.ts'),
    logLevel: 'warn',
    publicDir: false,
    build: {
      outDir: folder,
      emptyOutDir: false,
      lib: {
        entry: join(repository, entry),
        formats: ['iife'],
        // What stands behind this name when a script exports something; neither does.
        name: 'player',
        fileName: () => name,
      },
    },
  });
  return join(folder, name);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  await buildPages();
  await buildEngine();
  await buildGamePlayer();
}
