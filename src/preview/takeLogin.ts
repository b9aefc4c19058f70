import { UserMgr } from '../engine/corePack/data/UserMgr';

/**
 * Takes a login that the host hands over; an empty one changes nothing. On iOS the shop reads it where the app tells of
 * its reader, so that one which the app renews there by itself counts, too.
 */
export function takeLogin(token?: string): void {
  if (!token) return;
  UserMgr.token = token;
  const { iOSinfo } = windowInfo;
  if (iOSinfo && typeof iOSinfo === 'object') Object.assign(iOSinfo, { token, uid: UserMgr.userId });
}
