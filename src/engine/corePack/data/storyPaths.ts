import type { StoryValue } from './storyValues';
import { hasRoom } from './valueRoom';

/** A path such as "root.list-3.item-0.name", taken apart. */
export interface StoryPath {
  /** Begins at "sys_root", where the system values lie. */
  isSystem: boolean;
  /** "int", "str", "plus_int", "list", "obj" or "constant_lib". */
  kind: string;
  /** Empty when the path names only a kind. */
  key: string;
  /** The row of a constant library. */
  row?: string;
  steps: string[];
}

/** Reads what a reference stands for. */
interface PathReader {
  getVal(path: string): StoryValue;
}

/** A script uses few paths again and again; those made from values could go on without end. */
const PATHS_KEPT = 2000;
const keptPaths = new Map<string, StoryPath | null>();

/** Positions in a list. The length keeps a mistaken step from filling the memory. */
const POSITION = /^\d{1,6}$/;

/** The parts of a path whose inner paths are replaced; null when it names nothing. */
export function parsePath(text: string): StoryPath | null {
  let path = keptPaths.get(text);
  if (path === undefined) {
    if (keptPaths.size >= PATHS_KEPT) keptPaths.clear();
    path = takeApart(text);
    keptPaths.set(text, path);
  }
  return path;
}

function takeApart(text: string): StoryPath | null {
  const [root, place, ...parts] = text.split('.');
  if ((root !== 'root' && root !== 'sys_root') || !place) return null;
  const [kind, key = '', row] = place.split('-');
  const steps = parts.map(part => part.slice(part.lastIndexOf('-') + 1));
  // Through it a script would write into every object of the engine.
  if ([key, row, ...steps].includes('__proto__')) return null;
  return { isSystem: root === 'sys_root', kind, key, row, steps };
}

/** An own member of a record, or an element of a list. */
export function memberOf(value: StoryValue, name: string): StoryValue {
  if (typeof value !== 'object' || value === null) return undefined;
  if (Array.isArray(value)) return POSITION.test(name) ? value[Number(name)] : undefined;
  return Object.hasOwn(value, name) ? value[name] : undefined;
}

/** Gives false when the container has no such place. */
export function setMember(container: StoryValue, name: string, value: StoryValue): boolean {
  if (typeof container !== 'object' || container === null) return false;
  if (!Array.isArray(container)) {
    container[name] = value;
    return true;
  }
  if (!POSITION.test(name)) return false;
  while (container.length < Number(name)) container.push(null);
  container[Number(name)] = value;
  return true;
}

/** Constants and lists made from them carry each value in a member "data"; an empty one isn't taken out. */
export function unwrap(value: StoryValue): StoryValue {
  return memberOf(value, 'data') || value;
}

/** The same for the value that a read ends with, empty or not. */
export function unwrapResult(value: StoryValue): StoryValue {
  const data = memberOf(value, 'data');
  return data === undefined ? value : data;
}

/** The value that a list element or object stands for, when it refers to one. */
function sourceOf(value: StoryValue, reader: PathReader): StoryValue {
  const path = memberOf(value, 'sourceKey');
  return typeof path === 'string' ? reader.getVal(path) : undefined;
}

/** Members that a reference lacks are those of its source, at every depth. */
export function readList(entry: StoryValue, steps: string[], reader: PathReader): StoryValue {
  let value = entry;
  for (const step of steps) {
    value = unwrap(memberOf(value, step) ?? memberOf(sourceOf(value, reader), step));
    if (value === undefined) return undefined;
  }
  return value;
}

/** Only the object itself can be a reference; its source is followed beside it. */
export function readObject(entry: StoryValue, steps: string[], reader: PathReader): StoryValue {
  let value = entry;
  let source = steps.length > 0 ? sourceOf(entry, reader) : undefined;
  for (const step of steps) {
    source = memberOf(source, step);
    value = unwrap(memberOf(value, step) ?? source);
    if (value === undefined) return undefined;
  }
  return value;
}

export function readConstant(library: StoryValue, { row, steps }: StoryPath): StoryValue {
  let value = unwrap(library);
  if (row !== undefined) value = memberOf(value, row);
  for (const step of steps) value = memberOf(unwrap(value), step);
  return value;
}

/** Sets a member at any depth; what is missing on the way becomes an object. False when there is no room for it. */
export function writeMember(entry: StoryValue, steps: string[], value: StoryValue): boolean {
  let container = unwrap(entry);
  const last = steps.length - 1;
  for (let at = 0; at < last; at++) {
    if (!memberOf(container, steps[at])) setMember(container, steps[at], {});
    container = unwrap(memberOf(container, steps[at]));
  }
  if (typeof container === 'object' && container && !hasRoom(container, value, steps[last])) return false;
  setMember(container, steps[last], value);
  return true;
}
