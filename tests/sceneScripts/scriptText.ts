/*
 * Renders the scripts of a work as plain text, one line for each list that has events. scriptText
 * goes through scenes, then functions, then showcases, and hands each list to listText. From there
 * the helpers call one another: an event's arguments may hold further lists, which appear in
 * braces inside the same line.
 */
import { EventCode } from '../../codec/EventCode';
import type { ScriptRecord, SystemPackageData } from '../../src/engine/corePack/file/systemDocument';

const NAMES = new Map(Object.entries(EventCode).map(([name, code]) => [code as number, name.toLowerCase()]));

/** What an event is told with, as shortly as people can read it. */
function argumentText(value: unknown): string {
  if (Array.isArray(value))
    return value.some(isEvent) ? `{ ${listText(value)} }` : `[${value.map(argumentText)}]`;
  if (isEvent(value)) return eventText(value);
  if (typeof value !== 'object' || value === null) return String(value);
  const { c_type, c_value, key, ...others } = value as Record<string, unknown>;
  // A number {c_type: 5, c_value: 3} becomes "3", and a variable {c_type: 16, key: 'this.int-1'}
  // becomes its path, since key goes before c_value.
  if (c_type !== undefined) return String(c_type === 7 ? 'asked' : (key ?? c_value));
  // key and c_value were taken out above, so they are put back in front. Setting this.int-1 to 0
  // with key 4 gives "4 this.int-1 0".
  return Object.values({ key, c_value, ...others })
    .filter(each => each !== undefined)
    .map(argumentText)
    .join(' ');
}

const isEvent = (value: unknown): value is ScriptRecord => !!(value as ScriptRecord | null)?.cmd_event;

const eventText = ({ cmd_event: { code, argv } }: ScriptRecord): string =>
  `${NAMES.get(code)}(${argumentText(argv)})`;

const listText = (events: readonly ScriptRecord[] = []): string => events.map(eventText).join('; ');

/** The scripts of a work's scenes, for people to read. */
export function scriptText({ scene_lib, function_lib, xml_lib }: SystemPackageData): string {
  const lines: string[] = [];
  const add = (owner: string, lists: object) => {
    for (const [name, events] of Object.entries(lists)) {
      // Members that aren't lists, such as a group's id and eventsName, are passed over here.
      if (Array.isArray(events) && events.length > 0) lines.push(`${owner} ${name}: ${listText(events)}`);
    }
  };
  for (const { index, scene_code } of scene_lib) {
    const owner = `scene ${index}${scene_code.property?.model ? ' (modal)' : ''}`;
    add(owner, { ...scene_code.scripts });
    for (const group of scene_code.event_lib ?? []) add(owner, group);
  }
  for (const { func_index, scripts } of function_lib) add(`function ${func_index}`, { scripts });
  for (const { alias, scripts, event_lib } of xml_lib.include_layout ?? []) {
    add(alias, { ...scripts });
    for (const group of event_lib ?? []) add(alias, group);
  }
  return lines.join('\n');
}
