/*
 * Binds AudioEvent's playing and stopping to the BGM channel and its log title.
 */
import { SystemAudioEnum } from '../../../audio/SystemAudioManager';
import { AudioEvent } from './AudioEvent';

export class AudioBgmEvent extends AudioEvent {
  protected readonly channel = SystemAudioEnum.BGM;
  protected readonly logType = '播放音乐';
}
