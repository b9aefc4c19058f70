import { everything } from '../../works/everything';
import { lastFerry } from '../../works/lastFerry';
import { snowyNight } from '../../works/snowyNight';
import type { Work } from '../../works/writer/Work';

/** What restless readers read, by name. */
export const sampleWorks: Record<string, Work> = { everything, lastFerry, snowyNight };
