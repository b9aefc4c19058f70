import type { SceneSound } from '../../engine/root/AudioMgr';

/** The story's channels that scenes may use. */
export const SystemAudioEnum = { BGM: 0, EFFECT: 4 } as const;

/** Hands the sounds of scenes to the story engine, which plays them. */
export class SystemAudioManager {
  private static _instance?: SystemAudioManager;
  private _play?: (sound: SceneSound) => void;

  static get instance(): SystemAudioManager {
    SystemAudioManager._instance ??= new SystemAudioManager();
    return SystemAudioManager._instance;
  }

  init(play: (sound: SceneSound) => void): void {
    this._play = play;
  }

  notice(sound: SceneSound): void {
    this._play?.(sound);
  }

  /** The volume is a percentage; the sound comes in within so many seconds. */
  play(type: number, url: string, volume: number, time?: SceneSound['time']): void {
    const isMusic = type === SystemAudioEnum.BGM;
    this.notice({ key: 'play', type, url, volume: volume / 100, loop: isMusic, resetPlay: !isMusic, time });
  }

  stop(type: number, time?: SceneSound['time']): void {
    this.notice({ key: 'fadeStop', type, time });
  }
}
