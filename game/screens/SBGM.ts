import type { ONButton } from '../display/ONButton';
import type { OSlideContainer } from '../display/OSlideContainer';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { Gallery } from './Gallery';

const LEVEL = 6700;
const VOLUME = 80;
const FADE_FRAMES = 5;

/** The work's music: what the reader has met can be played. */
export class SBGM extends Gallery {
  readonly kind = 'SBGM';
  /** What played before; it comes back when the gallery closes. */
  private readonly _before: [path: string, volume: number] = [
    rt.oaudio.currentBgmPath,
    rt.oaudio.currentBGMVolume,
  ];

  constructor(fromTitle: boolean, fps = 0) {
    super(LEVEL, fromTitle, fps);
    rt.gLoadAssets?.prepare(this, 'SBGM');
  }

  protected get _look() {
    return rt.tv.data.System.BGM;
  }

  protected get _entryStyle(): number {
    return this._look.selectButton.index;
  }

  protected get _count(): number {
    return this._look.bgmList.length;
  }

  protected _addEntry(entry: number, button: ONButton, list: OSlideContainer): void {
    const { bgmList, noName, nx, ny } = this._look;
    button.addClick(this._onTap(() => this.cmdClick(entry)));
    const name = this._isUnlocked(entry) ? bgmList[entry].name : noName;
    if (!name) return;
    const text = new OText(name);
    text.setPosition(button.x + nx, button.y + ny);
    list.addChild(text);
  }

  private _isUnlocked(entry: number): boolean {
    return rt.tv.system.other.bgm_index.includes(entry);
  }

  cmdClick(entry: number): void {
    if (!this._isUnlocked(entry)) return;
    const path = `Audio/BGM/${this._look.bgmList[entry].bgmPath}`;
    rt.oaudio.playBGM(path.toLowerCase().replaceAll('\\', '/'), VOLUME);
  }

  override fadeScene(frames = FADE_FRAMES, isExit = true): void {
    super.fadeScene(frames, isExit);
  }

  override release(): void {
    if (!this._isGone) rt.oaudio.playBGM(...this._before);
    super.release();
  }
}
