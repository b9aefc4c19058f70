/*
 * Lays the flat sound calls over the methods of SoundChannel. SALAudio makes a channel, and the
 * caller hands it back with each later call; playback state is kept there and not here.
 */
import type { Host } from '../Host';
import type { HostApi } from '../HostApi';
import { SoundChannel } from '../sound/SoundChannel';

export type SoundApi = Pick<
  HostApi,
  'SALAudio' | 'SAL_playAudio' | 'SAL_pauseAudio' | 'SAL_resumeAudio' | 'SAL_stopAudio' | 'SAL_setAudioVolume'
>;

/** Sound channels. */
export function soundApi({ machine }: Host): SoundApi {
  return {
    SALAudio: () => new SoundChannel(machine),
    // Left-out values mean full volume and no loop. The cast isn't checked at run time: `?.`
    // passes by null and undefined, and anything else must be a channel.
    SAL_playAudio: (channel, url, volume = 1, loop = false, onStart, onEnd, patience) =>
      (channel as SoundChannel | null)?.play(url, volume, loop, onStart, onEnd, patience),
    SAL_pauseAudio: channel => (channel as SoundChannel | null)?.pause(),
    SAL_resumeAudio: channel => (channel as SoundChannel | null)?.resume(),
    SAL_stopAudio: channel => (channel as SoundChannel | null)?.stop(),
    SAL_setAudioVolume: (channel, volume) => (channel as SoundChannel | null)?.setVolume(volume),
  };
}
