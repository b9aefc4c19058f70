import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type ServiceApi = Pick<
  HostApi,
  | 'SAL_setStorage'
  | 'SAL_getStorage'
  | 'SAL_removeStorage'
  | 'SAL_clearStorage'
  | 'SAL_getStorageInfo'
  | 'SAL_request'
  | 'SAL_uploadImage'
  | 'SAL_preload'
>;

/** Storage, requests and preloading. */
export function serviceApi(_host: Host): ServiceApi {
  throw new Error('not built yet');
}
