import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { strToU8, zlibSync } from 'fflate';
import type { PackagedWork } from '../../src/engine/config/environment';
import type { ValuesFile } from '../../src/engine/corePack/data/DataStore';
import type { ChapterListFile } from '../../src/engine/corePack/file/ChapterInfoDetail';
import type { FileMapFile } from '../../src/engine/corePack/file/FileMap';
import type { RoleListFile } from '../../src/engine/corePack/file/RoleList';
import type { SystemPackageData } from '../../src/engine/corePack/file/systemDocument';
import type { WorkInfoFile } from '../../src/engine/corePack/file/workInfo';
import { checkWork } from './checkWork';
import { drawCloseUp, usualCloseUps } from './closeUps';
import { resized } from './drawings';
import { followEdition } from './Edition';
import { closeUpName } from './Material';
import { cutCloseUp, partsOf } from './pictures';
import { plainSigns } from './script';
import type { Work } from './Work';

/** The files of a published work by their names. */
export type WorkFiles = Record<string, string | Uint8Array>;

/** Where published works lie, seen from the folder of the platform's resources. */
export const folderOf = ({ id, version }: Work) => `v3/project/${id}/${version}/`;

/** What the platform says of the work. */
export const detailOf = ({ id, name, version }: Work, isPacked = false): PackagedWork => ({
  project_id: id,
  work_name: plainSigns(name),
  w_ver: version,
  material_ver: 3,
  privateMaterialibCompressStatus: 0,
  binCompressStatus: isPacked ? 1 : 0,
});

/** All files that players read, each as plain JSON and packed, and the pictures and sounds. */
export function publish(work: Work): WorkFiles {
  frameFigures(work);
  const files: WorkFiles = {};
  for (const [name, content] of Object.entries(records(work))) {
    const text = JSON.stringify(content);
    files[`${name}.bin`] = text;
    files[`${name}_mini.bin`] = zlibSync(strToU8(text));
  }
  return { ...files, ...materialOf(work) };
}

/** Where it's kept what readers know works by, from one start to the next. */
export interface Editions {
  goOn(work: string, follow: (former?: object) => object): void;
}

/**
 * Writes the published work below the platform's resources, in place of what was there. Where editions are kept it follows
 * the last one, so that readers find their places again.
 */
export function publishTo(resources: string, work: Work, editions?: Editions): void {
  checkWork(work);
  editions?.goOn(work.id, former => followEdition(work, former));
  const folder = join(resources, folderOf(work));
  rmSync(folder, { recursive: true, force: true });
  for (const [name, content] of Object.entries(publish(work))) {
    const path = join(folder, name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, content);
  }
}

function records(work: Work): Record<string, object> {
  const scripts = work.chapters.map(chapter => [`chapter_${chapter.id}`, chapter.script]);
  return {
    workinfo: workInfo(work),
    values: values(work),
    rolelist: { roles: work.roles.map(({ entry }) => entry) } satisfies RoleListFile,
    filemap: fileMap(work),
    chapterinfo: { chapter_list: work.chapters.map(({ record }) => record) } satisfies ChapterListFile,
    cultivate: work.systemPackage satisfies Partial<SystemPackageData>,
    ...Object.fromEntries(scripts),
  };
}

/** The play types of a work with the value bar, and without. */
const WITH_BAR = 3;
const PLAIN = 0;

const workInfo = ({ id, name, valueBar, ownButton }: Work): WorkInfoFile => ({
  project_id: id,
  work_name: plainSigns(name),
  data_ver: 1,
  works_template_info: {
    works_uistyle: { s_id: 1 },
    works_play: valueBar ? { s_id: WITH_BAR, values: [valueBar] } : { s_id: PLAIN },
  },
  pc_desktop_data: ownButton && { float_comp: ownButton },
});

const values = (work: Work): ValuesFile => ({
  values: work.numbers.map(({ index, name }) => ({ index, key_name: name })),
  system_value: work.systemValues,
  term_list: work.terms,
  pc_desktop_data: {
    sys_list: work.systemLists,
    plus_values: work.keptNumbers.map(({ index, name }) => ({ index, key_name: name })),
  },
});

function fileMap(work: Work): FileMapFile {
  const folder = `resource/${folderOf(work)}`;
  return { file_list: Object.fromEntries(work.materials.map(item => [item.key, item.entry(folder)])) };
}

/** Figures that don't say what is seen of them where there is little room show what most do. */
function frameFigures({ material, materials }: Work): void {
  for (const item of material ? materials : []) {
    if (item.kind !== 'roleImg' || Object.keys(item.closeUps).length > 0) continue;
    item.seenCloser(usualCloseUps(partsOf(readFileSync(new URL(item.files[0], material)))));
  }
}

/** The widths that players ask for, and how large a picture is at each. */
const SIZES = { 1080: 1, 720: 0.7, 540: 0.5 };

function materialOf({ material, materials }: Work): WorkFiles {
  const files: WorkFiles = {};
  if (!material) return files;
  for (const item of materials) {
    const add = (name: string, content: string | Uint8Array) => {
      for (const [width, size] of Object.entries(SIZES)) {
        files[item.publishedName(name, Number(width))] = name.endsWith('.svg')
          ? resized(String(content), size)
          : content;
      }
    };
    for (const name of item.files) {
      const content = readFileSync(new URL(name, material));
      if (item.isSound) files[name] = content;
      else add(name, content);
      for (const closeUp of ['bust', 'face'] as const) {
        if (!item.closeUps[closeUp]) continue;
        const cut = name.endsWith('.svg')
          ? drawCloseUp(String(content), closeUp, item.closeUps)
          : cutCloseUp(content, closeUp, item.closeUps);
        add(closeUpName(name, closeUp), cut);
      }
    }
  }
  return files;
}
