import { vi } from 'vitest';
import { base64Encode } from '../../codec/base64';
import { ProjectMgr } from '../../src/engine/corePack/data/ProjectMgr';
import { UserMgr } from '../../src/engine/corePack/data/UserMgr';
import { NqCommon } from '../../src/engine/sal/NqCommon';
import { type FakeHost, fakeHost } from './fakeHost';
import { fakeUpper } from './fakeUpper';

/** A login token as the platform makes them. */
export const tokenOf = (userId: string) => base64Encode(`${userId}:account:key`);

export interface FakeReader {
  host: FakeHost;
  /** What the engine told on its bus of host requests. */
  notices: unknown[][];
  /** The alerts: title, text, button, and what the button does. */
  alerts: [title: string, text: string, button: string, press: () => void][];
  refreshRestoreCmd: () => void;
}

/** A reader without a login in front of work 77, whom the server knows to like the work but not to keep it. */
export function fakeReader(): FakeReader {
  const host = fakeHost({
    SAL_request: (_url, _method, _type, callback) =>
      callback(200, { data: { praise_num: 2, is_collection: 0 } }),
  });
  vi.stubGlobal('windowInfo', { plat: 'h5' });
  const notices: unknown[][] = [];
  const alerts: FakeReader['alerts'] = [];
  const refreshRestoreCmd = vi.fn();
  NqCommon.observer.removeAllWatch();
  for (const name of ['toLoginSuccess', 'toPaySuccess', 'endingShareCallBack', 'endingCommentCallBack']) {
    NqCommon.observer.watch(name, (...args) => notices.push([name, ...args]));
  }
  NqCommon.bLike = false;
  NqCommon.bFavor = false;
  UserMgr.clearToken();
  UserMgr.behindTokens = [];
  UserMgr.userId = '0';
  UserMgr.userName = '';
  ProjectMgr.wIndex = '77';
  fakeUpper({
    coreMgrFun: { refreshRestoreCmd },
    publicWatch: {
      observe: { notice: (name, ...args) => name === 'showAlert' && alerts.push(args as (typeof alerts)[0]) },
    },
  });
  return { host, notices, alerts, refreshRestoreCmd };
}
