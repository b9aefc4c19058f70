import { ProjectMgr } from '../engine/corePack/data/ProjectMgr';
import { UserMgr } from '../engine/corePack/data/UserMgr';
import { type StartData, WindowStatic } from '../engine/root/WindowStatic';
import { UtilFun } from '../engine/utils/UtilFun';

/** An entry of the start data; empty when it isn't there. */
export function startText(name: string): string {
  return String(UtilFun.getQueryString(name) ?? '');
}

/** The start data that were taken over last. */
let taken: StartData | undefined;

/** Takes over who reads which work. A player who begins anew has heard from its host since, and keeps what it knows. */
export function takeReaderAndWork(): void {
  if (taken && taken === WindowStatic.GameInfo) return;
  taken = WindowStatic.GameInfo;
  const index = startText('w_index');
  console.log(`w_index:${index}`);
  if (index) ProjectMgr.wIndex = index;
  const token = startText('token');
  if (token) UserMgr.token = token;
}
