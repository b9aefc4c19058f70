import { getQueryString } from '../../../utils/misc';
import type { IGamePrivewData, PreviewStart } from '../IGamePrivewData';
import { AndroidPreview } from './client/AndroidPreview';
import { H5LocalPreview } from './client/H5LocalPreview';
import { IOSPreview } from './client/IOSPreview';
import { H5Preview } from './H5Preview';

/**
 * Makes the source of a preview's files. Editors name themselves in the start data's `plat`: "h5" the page around the
 * player, "client_h5" the desktop application. Apps are known by their platform, and all others use the service.
 */
export function createPreview(start: PreviewStart): IGamePrivewData {
  switch (String(getQueryString('plat') ?? '').toLowerCase()) {
    case 'h5':
      return new H5LocalPreview(start);
    case 'client_h5':
      return new H5LocalPreview(start, true);
  }
  if (windowInfo.plat === 'ios') return new IOSPreview(start);
  if (windowInfo.plat === 'android' && windowInfo.pel_box?.getPreviewData) return new AndroidPreview(start);
  return new H5Preview(start);
}
