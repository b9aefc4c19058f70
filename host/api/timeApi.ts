import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type TimeApi = Pick<
  HostApi,
  | 'SALAction'
  | 'SAL_runAction'
  | 'SAL_stopElementAction'
  | 'SAL_setTimeout'
  | 'SAL_setInterval'
  | 'SAL_clearTimeout'
  | 'SAL_clearInterval'
>;

/** Actions and timers. */
export function timeApi(_host: Host): TimeApi {
  throw new Error('not built yet');
}
