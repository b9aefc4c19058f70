import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type TextApi = Pick<
  HostApi,
  | 'SALText'
  | 'SAL_setBitmapFont'
  | 'SAL_setTextColor'
  | 'SAL_setTextFont'
  | 'SAL_setTextFontSize'
  | 'SAL_setTextStyle'
  | 'SAL_getTextSize'
>;

/** Texts, their fonts and styles. */
export function textApi(_host: Host): TextApi {
  throw new Error('not built yet');
}
