import { AudioMgr } from '../../../root/AudioMgr';
import { NqCommon } from '../../../sal/NqCommon';
import { upper } from '../../../upper';
import { NqModel } from '../../NqModel';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { PlayBgmVl } from '../cmdEvent/PlayBgmVl';
import type { PlaySeVl } from '../cmdEvent/PlaySeVl';
import type { PlayVoiceVl } from '../cmdEvent/PlayVoiceVl';

export function playMusic(_mgr: BaseCmdMgr, music: PlayBgmVl): void {
  changeSound(music, AudioMgr.BGM1, music.bgm_url, true);
}

export function playEffect(_mgr: BaseCmdMgr, effect: PlaySeVl): void {
  changeSound(effect, AudioMgr.SE1, effect.sound_url, false);
}

/**
 * Only `play` starts the voice: its line does that, not the node. The line waits for `play_finish`, in auto-play
 * and recordings until the voice has ended, otherwise until it begins.
 */
export function playVoice(_mgr: BaseCmdMgr, voice: PlayVoiceVl, play = false): void {
  if (!NqCommon.isRealPreview) {
    if (NqCommon.isQuickSkip || !voice.voice_url) voice.play_finish.finish = true;
    else if (play) startVoice(voice);
  }
  voice.finish = true;
}

function startVoice(voice: PlayVoiceVl): void {
  const release = () => {
    voice.play_finish.finish = true;
  };
  if (NqCommon.isBackStoreView) {
    release();
    return;
  }
  const isAwaited = NqCommon.model === NqModel.RECORD || NqCommon.bAutoPlayStory;
  if (!isAwaited) release();
  const ended = isAwaited ? release : null;
  upper.audioMgr.play(AudioMgr.VOICE1, voice.voice_url, voice.vol / 100, false, true, 0, null, ended);
}

/** Music goes on when the same piece is asked for again; an effect starts anew. */
function changeSound(sound: PlayBgmVl | PlaySeVl, channel: number, src: string, isMusic: boolean): void {
  if (!NqCommon.isRealPreview && !NqCommon.isBackStoreView) {
    const isStop = Number.parseInt(String(sound.status), 10) === 0;
    if (isStop) upper.audioMgr.fadeStop(channel, sound.time);
    else upper.audioMgr.play(channel, src, sound.vol / 100, isMusic, !isMusic, sound.time);
  }
  sound.finish = true;
}
