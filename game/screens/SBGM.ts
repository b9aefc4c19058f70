import type { ONButton } from '../display/ONButton';
import type { OSlideContainer } from '../display/OSlideContainer';
import { OText } from '../display/OText';
import { rt } from '../runtime/globals';
import { Gallery } from './Gallery';

const LEVEL = 6700;
const VOLUME = 80;
const FADE_FRAMES = 5;
/** Pixels of the work, however large it is: authors lay out their galleries by it. */
const NAME_SIZE = 20;

/** The work's music: what the reader has met can be played. */
export class SBGM extends Gallery {
  readonly kind = 'SBGM';
  private readonly _names: OText[] = [];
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
    const { nx, ny } = this._look;
    button.addClick(this._onTap(() => this.cmdClick(entry)));
    const name = new OText(this._nameOf(entry), false, NAME_SIZE);
    name.setPosition(button.x + nx, button.y + ny);
    list.addChild(name);
    this._names[entry] = name;
  }

  /** With a note while it plays. */
  private _nameOf(entry: number): string {
    const { bgmList, noName } = this._look;
    if (!this._isUnlocked(entry)) return noName;
    const { name } = bgmList[entry];
    return rt.oaudio.playsBGM(this._pathOf(entry)) ? `♪ ${name}` : name;
  }

  private _pathOf(entry: number): string {
    return `Audio/BGM/${this._look.bgmList[entry].bgmPath}`.toLowerCase().replaceAll('\\', '/');
  }

  private _isUnlocked(entry: number): boolean {
    return rt.tv.system.other.bgm_index.includes(entry);
  }

  cmdClick(entry: number): void {
    if (!this._isUnlocked(entry)) return;
    rt.oaudio.playBGM(this._pathOf(entry), VOLUME);
    for (const [each, name] of this._names.entries()) name.setText(this._nameOf(each));
  }

  override fadeScene(frames = FADE_FRAMES, isExit = true): void {
    super.fadeScene(frames, isExit);
  }

  override release(): void {
    if (!this._isGone) rt.oaudio.playBGM(...this._before);
    super.release();
  }
}
