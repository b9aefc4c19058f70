import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type TouchApi = Pick<
  HostApi,
  | 'SAL_addClick'
  | 'SAL_addTouchDown'
  | 'SAL_addTouchUp'
  | 'SAL_addTouchMove'
  | 'SAL_addTouchCancel'
  | 'SAL_addTouchEnter'
  | 'SAL_removeClick'
  | 'SAL_removeTouchDown'
  | 'SAL_removeTouchUp'
  | 'SAL_removeTouchMove'
  | 'SAL_removeTouchCancel'
  | 'SAL_removeTouchEnter'
  | 'SAL_removeAllTouchEvent'
  | 'SAL_setElementMouseEnable'
  | 'SAL_setElementBlockTouch'
>;

/** Touch listeners and what takes a touch. */
export function touchApi(_host: Host): TouchApi {
  throw new Error('not built yet');
}
