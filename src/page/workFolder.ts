import type { PackagedWork } from '../engine/config/environment';
import { HTTPURL } from '../engine/config/HTTPURL';

/** What the platform says of a published work. */
export type WorkDetail = Pick<PackagedWork, 'project_id' | 'material_ver'> & { w_ver: number | string };

/** The address of the folder that holds a work's published files. */
export function workFolder({ project_id, w_ver, material_ver }: WorkDetail): string {
  const path = material_ver === 3 ? HTTPURL.CDN_PATH_URL : 'resource/project/';
  return `${HTTPURL.CDN_URL}${path}${project_id}/${w_ver}/`;
}
