import type { BaseCore } from '../BaseCore';
import type { ExSpriteEvent } from './ExSpriteEvent';

/** What the author has filled in, as texts or numbers. */
export type PresetValues = Record<string, string | number | undefined>;

export interface PresetPerformance {
  createEvent(core: BaseCore, values: PresetValues): ExSpriteEvent[];
}

/** The preset performances that have a class of their own, by their number. The engine's bring-up fills it. */
export const presetRegistry = new Map<number, new () => PresetPerformance>();
