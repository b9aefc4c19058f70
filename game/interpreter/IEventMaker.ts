import type { StoryEvent } from '../data/DStory';
import type { Command } from './Command';
import type { IMain } from './IMain';

export type CommandClass = new (event: StoryEvent, story: IMain) => Command;

/** The class of each command by the code that story files name it by; filled when the player is brought up. */
export const IEventMaker = new Map<number, CommandClass>();
