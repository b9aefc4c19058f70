import { HTTPURL } from '../../config/HTTPURL';

/** What the address of an uploaded picture contains, in small letters: the host's name and the folder. */
export function materialMark(): string {
  // The host's address may lack its scheme.
  const [host] = HTTPURL.CDN_URL.toLowerCase()
    .replace(/^([a-z]+:)?\/\//, '')
    .split('/');
  return `${host}/res_ver3`;
}
