import { basename, join } from 'node:path';
import type { PackagedWork } from '../../src/engine/config/environment';
import { HTTPURL } from '../../src/engine/config/HTTPURL';
import { cms47 } from '../../src/engine/corePack/file/cms47';
import { workFolder } from '../../src/page/workFolder';
import { done, get, post, type Route, refused } from '../Route';
import { settings } from '../settings';
import { entryOf } from '../tables';

const WORK_UNKNOWN = 404;
const NAME_BOX_UNKNOWN = 404;

/** A file of a published work; no other file is handed out. */
export function readWorkFile(work: PackagedWork | undefined, name: string): string | undefined {
  if (!work || basename(name) !== name || !name.endsWith('.bin')) return undefined;
  const [, folder] = workFolder(work).split('/resource/');
  return settings.readFile(join(settings.folders['/resource/'], folder, name));
}

/** Published works and the material that they are made of. */
export const workRoutes: Route[] = [
  // The page learns here which work it shows.
  get(`${HTTPURL.CDN_URL}work.json`, () => Object.values(settings.works)[0]),
  get(`${HTTPURL.NQ_WORK}/v1/web/opus/user/find/detail`, ({ query }) => {
    const work = entryOf(settings.works, query.w_index);
    return work ? done(work) : refused(WORK_UNKNOWN, `there is no work ${query.w_index}`);
  }),
  // The authoring tool keeps a work's files by name.
  get(HTTPURL.GET_PROJECT_INFO, ({ query }) => {
    const [name] = JSON.parse(query.structure_name) as string[];
    const work = Object.values(settings.works).find(({ project_id }) => project_id === query.project_id);
    const text = readWorkFile(work, name);
    return done(text === undefined ? [] : [{ structureContent_v3: text }]);
  }),
  post(HTTPURL.BACKGROUND_OFTEN_ANIM_CONFIG, () => done([])),

  get(HTTPURL.RESTORE_SWITCH_URL, ({ host }) => ({
    switch_restore: 1,
    diff_change_text: 0,
    // The hosts from which system scenes may load pictures.
    domain: [host],
  })),
  get(HTTPURL.PROGRESS_DEFAULT_DATA, () => ({ section_data: [] })),
  get(HTTPURL.GENERAL_CFG, () => cms47()),
  get(HTTPURL.GET_DEFAULT_ROLE, () => done({ data: [{ image_info_url: 'ui/caller.webp' }] })),
  // No name boxes are offered beside the plain one.
  get(HTTPURL.GET_TALK_NAME_UI, ({ query }) => refused(NAME_BOX_UNKNOWN, `there is no name box ${query.id}`)),
];
