import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { Script } from 'node:vm';
import type * as parts from './engineParts';

export type Engine = typeof parts;

let script: Promise<Script> | undefined;

/**
 * A fresh engine behind the player's own entry. It shares nothing with other engines, nor with the modules that a test
 * imports itself: all of it is one script, which is built once and takes a few milliseconds to run.
 */
export async function loadEngine(): Promise<Engine> {
  script ??= compile();
  return (await script).runInThisContext();
}

async function compile(): Promise<Script> {
  // Processes that read stories side by side get the script from the one that has started them.
  const { ENGINE_SCRIPT } = process.env;
  const code = ENGINE_SCRIPT ? readFileSync(ENGINE_SCRIPT, 'utf8') : await buildEngine();
  return new Script(code, { filename: 'engine.js' });
}

export const buildEngine = (): Promise<string> => buildScript('engineParts.ts');

/** Builds modules of this folder into one script, whose value is all that they export. */
export async function buildScript(parts: string): Promise<string> {
  const { build } = await import('vite');
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      target: 'es2022',
      lib: {
        entry: fileURLToPath(new URL(parts, import.meta.url)),
        formats: ['iife'],
        name: 'parts',
      },
      // Object pools and scripts find classes by name.
      rolldownOptions: { output: { keepNames: true } },
    },
  });
  const [{ output }] = [built].flat() as { output: { code: string }[] }[];
  return `${output[0].code}\nparts;`;
}
