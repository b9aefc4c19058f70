import { parsePath } from '../../engine/corePack/data/storyPaths';

/** The tables of a store. The last three are lists. */
export type Table = 'int' | 'str' | 'list' | 'obj' | 'constant' | 'in' | 'out';

/** A key such as "this.list-0.name", taken apart. */
export interface SceneKey {
  text: string;
  /** The story's values, those that outlive every scene, or the store's own. */
  home: 'story' | 'static' | 'own';
  /** How the store of static values calls the same place. */
  staticKey: string;
  /** Absent when the key names none. */
  table?: Table;
  slot: string;
  /** The members and positions that lead on from the slot. */
  steps: string[];
  /** What the key names, however it's written, behind all that this lies in: "list", "list.0", "list.0.name". */
  places: readonly string[];
}

const TABLES = new Map<string, Table>([
  ['int', 'int'],
  ['str', 'str'],
  ['list', 'list'],
  ['obj', 'obj'],
  ['constant_lib', 'constant'],
  ['sys_constant_lib', 'constant'],
]);

const STATIC = 'static_';

/** The story has one table for each of these, under both of its roots. */
const BOTH_ROOTS = ['str', 'obj', 'plus_int'];

/** Scripts use few keys again and again; those made from values could go on without end. */
const KEYS_KEPT = 2000;
const keysRead = new Map<string, SceneKey>();

/** A key that was read before; one with "#v{key}" parts never is. */
export function knownKey(text: string): SceneKey | undefined {
  return keysRead.get(text);
}

/** The parts of a key whose "#v{key}" parts are replaced. */
export function readKey(text: string): SceneKey {
  let key = keysRead.get(text);
  if (!key) {
    if (keysRead.size >= KEYS_KEPT) keysRead.clear();
    key = takeApart(text);
    keysRead.set(text, key);
  }
  return key;
}

function takeApart(text: string): SceneKey {
  const [prefix, kind = '', ...path] = text.split(/[.-]/);
  const places = placesOf(kind, ...path);
  const key: SceneKey = { text, home: 'own', staticKey: '', slot: '', steps: [], places };
  if (prefix === 'root' || prefix === 'sys_root') return { ...key, home: 'story', places: storyPlaces(text) };
  if (kind.includes(STATIC)) {
    const staticPlaces = placesOf('static', kind.replace(STATIC, ''), ...path);
    return { ...key, home: 'static', staticKey: text.replace(STATIC, ''), places: staticPlaces };
  }
  const table = kind === 'p' ? (path.shift() === 'in' ? 'in' : 'out') : TABLES.get(kind);
  const [slot, ...steps] = path;
  // Through it a script would write into every object of the page.
  if (!slot || path.includes('__proto__')) return key;
  return { ...key, table, slot, steps };
}

function storyPlaces(text: string): string[] {
  const path = parsePath(text);
  if (!path) return placesOf('story');
  const { isSystem, kind, key, row = '', steps } = path;
  const root = isSystem && !BOTH_ROOTS.includes(kind) ? 'system' : 'work';
  return placesOf('story', root, kind, key, row, ...steps);
}

function placesOf(...parts: string[]): string[] {
  const named = parts.filter(part => part !== '');
  return named.map((_part, at) => named.slice(0, at + 1).join('.'));
}
