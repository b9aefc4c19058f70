/*
 * Binds AudioEvent's playing and stopping to the EFFECT channel and its log title.
 */
import { SystemAudioEnum } from '../../../audio/SystemAudioManager';
import { AudioEvent } from './AudioEvent';

export class AudioEffectEvent extends AudioEvent {
  protected readonly channel = SystemAudioEnum.EFFECT;
  protected readonly logType = '播放音效';
}
