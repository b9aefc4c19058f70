import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type DeviceApi = Pick<
  HostApi,
  | 'SAL_log'
  | 'SAL_alert'
  | 'SAL_setVisibleChangeListener'
  | 'SAL_openWebView'
  | 'SAL_share'
  | 'SAL_openShareMenu'
  | 'SAL_showADVideo'
  | 'SAL_sendMessage'
>;

/** The log and the app around the player. */
export function deviceApi(_host: Host): DeviceApi {
  throw new Error('not built yet');
}
