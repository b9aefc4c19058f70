import type { CommandRecord } from '../../createScript/chapterScript';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from './BaseEvent';

export type CommandClass = new (record: CommandRecord, core?: BaseCore | null) => BaseEvent;

/** The class of each command code. The engine's bring-up fills it, so that the factory imports no command. */
export const commandRegistry = new Map<number, CommandClass>();
