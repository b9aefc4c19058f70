import type { EventGroup, ScriptRecord } from '../../engine/corePack/file/systemDocument';
import { sysDictionary } from '../tool/utils/sysDictionary';

/** What a group of the older form holds beside its lists. */
const NO_LISTS = ['id', 'type', 'params'];

/** The named event lists of a scene or a showcase. */
export class EventLib extends sysDictionary<EventGroup> {
  init(entries: readonly EventGroup[]): void {
    for (const entry of entries) {
      const names = entry.eventsName
        ? [entry.eventsName]
        : Object.keys(entry).filter(name => !NO_LISTS.includes(name));
      for (const name of names) this.insert(name, entry);
    }
  }

  /** A number and its text are the same id. */
  getEventsById(id: string | number): EventGroup | undefined {
    return this.find(entry => entry.id !== undefined && String(entry.id) === String(id)) ?? undefined;
  }
}

/** The events that a group holds under a name; without one, under its own. */
export function eventsOf(group: EventGroup | undefined, name = group?.eventsName): ScriptRecord[] {
  const events = group && name && Object.hasOwn(group, name) ? group[name] : undefined;
  return Array.isArray(events) ? events : [];
}
