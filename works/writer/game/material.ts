import { readdirSync, readFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { resized } from '../drawings';
import type { GameFiles } from './Game';

/** All files of a folder, by their paths in it. */
export function readMaterial(folder?: URL): GameFiles {
  if (!folder) return {};
  const root = fileURLToPath(folder);
  const entries = readdirSync(root, { recursive: true, withFileTypes: true });
  return Object.fromEntries(
    entries
      .filter(entry => entry.isFile())
      .map(({ parentPath, name }) => join(parentPath, name))
      .map(path => [relative(root, path).replaceAll(sep, '/'), contentOf(path)]),
  );
}

/** A drawing says how large it is, also where its author has left that to whoever shows it. */
function contentOf(path: string): string | Uint8Array {
  const content = readFileSync(path);
  return path.endsWith('.svg') ? resized(content.toString()) : content;
}
