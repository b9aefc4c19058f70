import { NqCommon } from '../sal/NqCommon';

/** Browsers pass over these wherever they stand in an address, and over any control character before it. */
const UNSEEN = /^[\0-\x20]+|[\t\n\r]/g;
const ON_DEVICE = /^(file|data):/i;
const WITH_HOST = /^(?:https?:)?\/\/([^/\\?#]+)\//i;
/** Leads away from the page's own host, however many slashes there are. */
const ELSEWHERE = /^(https?:|([a-z][a-z\d+.-]*:)?\/\/)/i;

/**
 * Whether a system scene may load the picture at this address: from the work's hosts, from the device, or by an
 * address that is relative to the page. A resource key is one of those.
 */
export function checkUrlLegal(url: string): boolean {
  const hosts = NqCommon.cmd48JSON?.domain;
  if (!hosts?.length) return true;
  const address = url.replace(UNSEEN, '');
  if (ON_DEVICE.test(address)) return true;
  const [, host] = WITH_HOST.exec(address) ?? [];
  if (host) return hosts.includes(host.toLowerCase());
  return !ELSEWHERE.test(address) && !address.includes('\\');
}
