import type { Host } from '../Host';
import type { HostApi } from '../HostApi';

export type SoundApi = Pick<
  HostApi,
  | 'SALAudio'
  | 'SAL_playAudio'
  | 'SAL_pauseAudio'
  | 'SAL_resumeAudio'
  | 'SAL_stopAudio'
  | 'SAL_setAudioVolume'
  | 'SALVideo'
  | 'SAL_playVideo'
  | 'SAL_VideoFinish'
>;

/** Sound channels and videos. */
export function soundApi(_host: Host): SoundApi {
  throw new Error('not built yet');
}
