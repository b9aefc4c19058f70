import type { Host } from '../Host';
import type { HostApi } from '../HostApi';
import { VideoElement } from '../scene/VideoElement';

export type VideoApi = Pick<HostApi, 'SALVideo' | 'SAL_playVideo' | 'SAL_VideoFinish'>;

/** Videos. */
export function videoApi(host: Host): VideoApi {
  return {
    SALVideo: () => new VideoElement(host),
    SAL_playVideo: (video, url) => {
      if (video instanceof VideoElement && !video.destroyed) video.play(url);
    },
    SAL_VideoFinish: video => !(video instanceof VideoElement) || video.finished,
  };
}
