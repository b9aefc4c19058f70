import { readFileSync } from 'node:fs';
import type { SourceMapPayload } from 'node:module';
import { dirname, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { Script } from 'node:vm';
import type * as parts from './engineParts';
import { traceToSource } from './sourceTrace';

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
  const built = ENGINE_SCRIPT ? JSON.parse(readFileSync(ENGINE_SCRIPT, 'utf8')) : await buildEngine();
  return compileScript('engine.js', built);
}

/** Modules as one script, whose value is all that they export, and where in them each of its places comes from. */
interface BuiltScript {
  code: string;
  map: SourceMapPayload;
}

export const buildEngine = (): Promise<BuiltScript> => buildScript('engineParts.ts');

/** Its errors name the files and lines of the modules. */
export function compileScript(filename: string, { code, map }: BuiltScript): Script {
  traceToSource(filename, map);
  return new Script(code, { filename });
}

/** Builds modules of this folder into one script. */
export async function buildScript(parts: string): Promise<BuiltScript> {
  const { build } = await import('vite');
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      sourcemap: 'hidden',
      target: 'es2022',
      lib: {
        entry: fileURLToPath(new URL(parts, import.meta.url)),
        formats: ['iife'],
        name: 'parts',
      },
      rolldownOptions: {
        output: {
          // Object pools and scripts find classes by name.
          keepNames: true,
          sourcemapPathTransform: (source, map) => resolve(dirname(map), source),
        },
      },
    },
  });
  const [{ output }] = [built].flat() as { output: unknown[] }[];
  const [{ code, map }] = output as BuiltScript[];
  return { code: `${code}\nparts;`, map };
}
