import type { Texture } from 'pixi.js';
import type { Machine } from '../Machine';

/** The pictures that the host holds, by address: each is fetched and decoded once. */
export class PictureStore {
  constructor(protected readonly _machine: Machine) {}

  /** The picture when it's held already. */
  peek(_url: string): Texture | undefined {
    throw new Error('not built yet');
  }

  /** Fetches and decodes a picture; rejects with a readable reason. */
  load(_url: string): Promise<Texture> {
    throw new Error('not built yet');
  }
}
