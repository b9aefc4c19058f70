import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { environment, type PackagedWork } from '../src/engine/config/environment';
import type { PublishedGame } from './PublishedGame';

const repository = fileURLToPath(new URL('..', import.meta.url));

/** Where the local platform finds its files; the addresses are those of the engine's settings. */
export const settings = {
  /** Tried first; a taken port gives way to the next free one. */
  port: Number(process.env.PORT) || Number(new URL(environment.cdn).port) || 8080,

  /** Folders by the path under which they are served; the longest path that fits wins. */
  folders: {
    '/': `${repository}dist`,
    '/resource/': `${repository}works/resource`,
    '/res_ver3/': `${repository}platform/assets/res_ver3`,
    '/engine/': `${repository}platform/pictures`,
    '/ui/': `${repository}platform/ui`,
  } as Record<string, string>,

  /** Answers nothing where there is no such file. */
  readFile: (path: string): string | undefined => (existsSync(path) ? readFileSync(path, 'utf8') : undefined),

  /** Keeps what readers have told the platform. */
  stateFile: `${repository}platform/state.json`,

  /** Published works by work index. */
  works: { 1: environment.work } as Record<string, PackagedWork>,

  /** Published works of the older player, by work index. */
  games: {} as Record<string, PublishedGame>,

  /** Seconds a day that readers may play those; without a number there is no limit. */
  playTime: undefined as number | undefined,
};
