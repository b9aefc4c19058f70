import { checkFile, type NeededFields, soundEntries } from '../../utils/checkFile';
import type { SystemPackageData } from './systemDocument';

type Fields = Record<string, unknown>;

const FILE = 'cultivate.bin';
const LIFE = ['scripts_before_ui', 'scripts_init', 'scripts_update', 'scripts_follow_parameters'];
const PARAMETERS = ['in_key', 'in', 'out_key'];

/**
 * Makes the scenes, routines and showcases of a work, and those of the system, such as their readers expect: what can't
 * be used is left out, and reported. One careless record must not cost a chapter.
 */
export function checkPackage(data: Partial<SystemPackageData>): void {
  const libraries = data as Fields;
  for (const owner of ['', 'sys_']) {
    const scenes = `${owner}scene_lib`;
    for (const { index, scene_code } of keepSound(libraries, scenes, { index: 'id', scene_code: 'record' })) {
      checkScripted(`scene ${index}`, scene_code as Fields);
    }
    for (const routine of keepSound(libraries, `${owner}function_lib`, { func_index: 'id' })) {
      const place = `function ${routine.func_index}`;
      makeLists(place, routine, ['scripts']);
      makeLists(place, routine.params, PARAMETERS);
    }
    const layouts = libraries[`${owner}xml_lib`];
    for (const showcase of keepSound(layouts, 'include_layout', { alias: 'id', content: 'text' })) {
      checkScripted(`showcase ${showcase.alias}`, showcase);
    }
  }
}

/** Leaves in a list only the entries that can be used, and answers them. */
function keepSound(holder: unknown, name: string, needed: NeededFields, place = name): Fields[] {
  if (!isRecord(holder) || holder[name] === undefined) return [];
  const entries = soundEntries(FILE, place, holder[name] as Fields[] | null, needed);
  holder[name] = entries;
  return entries;
}

/** What scenes and showcases have in common. */
function checkScripted(place: string, scripted: Fields): void {
  keepSound(scripted, 'event_lib', {}, `${place}.event_lib`);
  makeLists(place, scripted.scripts, LIFE);
  makeLists(place, scripted.params, PARAMETERS);
  makeLists(place, scripted.params_1, PARAMETERS);
}

/** Puts an empty list in place of what is none. Nothing at all is an empty list, too. */
function makeLists(place: string, holder: unknown, names: readonly string[]): void {
  if (!isRecord(holder)) return;
  for (const name of names) {
    const list = holder[name];
    if (list === undefined || Array.isArray(list)) continue;
    if (list !== null) checkFile(FILE, `${place}.${name}`, list, 'list');
    holder[name] = [];
  }
}

function isRecord(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
