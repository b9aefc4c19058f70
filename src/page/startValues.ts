import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { UtilFun } from '../engine/utils/UtilFun';

/** An entry of the start data; empty when it isn't there. */
export function startText(name: string): string {
  return String(UtilFun.getQueryString(name) ?? '');
}

/** Takes over who reads which work. */
export function takeReaderAndWork(): void {
  const index = startText('w_index');
  console.log(`w_index:${index}`);
  if (index) ProjectMgr.wIndex = index;
  const token = startText('token');
  if (token) UserMgr.token = token;
}
