import { SystemRES } from '../../../assert/SystemRES';
import { type SystemAudioEnum, SystemAudioManager } from '../../../audio/SystemAudioManager';
import { HTTPURL } from '../../../config';
import { BaseEvent } from '../BaseEvent';

interface SoundArguments {
  /** 1 plays, anything else stops. */
  state?: number | string;
  /** A key of the work's file map, or a path on the content server. */
  src: string;
  /** A percentage. */
  volume: number;
  /** How long the sound takes to come or to go, in seconds. */
  time?: number | string;
}

/** Starts or stops a sound; the script goes on at once. */
export abstract class AudioEvent extends BaseEvent<SoundArguments> {
  protected abstract readonly channel: (typeof SystemAudioEnum)[keyof typeof SystemAudioEnum];
  protected abstract readonly logType: string;

  override exe(): void {
    const { state, src, volume, time } = this.attribuate;
    const address = SystemRES.instance.getResoucePath(src) || HTTPURL.CDN_URL + src;
    const isPlaying = Number(state) === 1;
    if (this.isOpenLog) {
      const details = [`资源 = ${address}`, `音量 = ${volume}`, `事件 = ${time}`];
      const lines = [`状态 = ${isPlaying ? '播放' : '暂停'}`, ...details.map(text => ' '.repeat(8) + text)];
      this.sendLog(this.logType, null, lines.join('\n'));
    }
    if (isPlaying) SystemAudioManager.instance.play(this.channel, address, volumeOf(volume), time);
    else SystemAudioManager.instance.stop(this.channel, time);
    this.exeFinish();
  }
}

function volumeOf(volume: unknown): number {
  const percentage = volume == null || volume === '' ? Number.NaN : Number(volume);
  return Number.isNaN(percentage) ? 100 : percentage;
}
