import { NqCommon } from '../sal/NqCommon';

/** Whether a system scene may load the picture at this address: from the work's hosts or from the device. */
export function checkUrlLegal(url: string): boolean {
  const hosts = NqCommon.cmd48JSON?.domain;
  if (!hosts?.length || !url.includes('//')) return true;
  const [scheme, , host] = url.split('/');
  return scheme === 'file:' || hosts.includes(host);
}
