import { halfBody } from './halfBody';
import type { StoryMode } from './modes';

/** One speaker at a time. Nobody stands where pictures of roles could be changed. */
export const bust: StoryMode = { ...halfBody, name: 'bust' };
