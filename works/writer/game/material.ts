import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { resized } from '../drawings';
import type { GameFiles } from './Game';

/** All files of a folder, by their paths in it. */
export function readMaterial(folder?: URL): GameFiles {
  if (!folder) return {};
  const entries = readdirSync(fileURLToPath(folder), { recursive: true, withFileTypes: true });
  const root = fileURLToPath(folder);
  return Object.fromEntries(
    entries
      .filter(entry => entry.isFile())
      .map(({ parentPath, name }) => `${parentPath}/${name}`)
      .map(path => [path.slice(root.length).replace(/^\/+/, ''), contentOf(path)]),
  );
}

/** A drawing says how large it is, also where its author has left that to whoever shows it. */
function contentOf(path: string): string | Uint8Array {
  const content = readFileSync(path);
  return path.endsWith('.svg') ? resized(content.toString()) : content;
}
