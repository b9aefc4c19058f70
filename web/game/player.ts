import type { PlayerEntries } from '../../game/Main';

/** What pages call of the player; it puts that on the global object. */
export const player = globalThis as unknown as PlayerEntries;

/** What the platform says of a work that is to be played. */
export interface PlayedWork {
  index: number;
  guid: string;
  version: number;
  name: string;
  width: number;
  height: number;
  /** The recordings that speak its lines. */
  voices?: { id: string; version: string };
}

/** Pictures as they were made. */
const ORIGINALS = '32';
const CANVAS = 'game';

/** Starts a work on a canvas of its own size: all of it is laid out in those pixels. */
export function play({ index, guid, version, width, height, voices }: PlayedWork): void {
  const speakers = ['', voices?.id ?? '', voices?.version ?? ''] as const;
  player.start(String(index), ORIGINALS, '', width, height, CANVAS, guid, String(version), ...speakers);
}
