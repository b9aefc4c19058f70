import { StoryCode } from '../../codec/StoryCode';
import { OBitmap } from '../display/OBitmap';
import { isSameFile } from '../runtime/files';
import { FPS, rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { paths } from '../runtime/ResPaths';
import { type Scene, scenes } from '../runtime/scenes';
import { AUTO_SLOT, frameIn } from '../saves/OperationFrame';
import { startFirstStory } from './firstStory';
import { SystemScreen } from './SystemScreen';

const LEVEL = 6100;

/** Frames in which the platform's logo comes, and goes; between them it stays. */
const FADE = FPS;
const STAY = 2 * FPS;

/** The work's title with its buttons, behind the platform's logo when the work asks for it. */
export class STitle extends SystemScreen {
  readonly kind = 'STitle';
  /** Frames until the title follows the logo. */
  private _logoFrames = 0;
  private _logo: OBitmap | undefined;
  private _isStarting = false;

  /** `isRun` says that a run begins here; else a screen that was opened from the title has closed. */
  constructor(private readonly _isRun: boolean) {
    super(LEVEL);
    rt.gLoadAssets?.prepare(this, 'STitle');
  }

  init(): void {
    rt.tv.canvas.menuIsShow(false);
    this.setAlpha(1);
    if (this._isRun && rt.tv.data.System.Title.showLog) this._showLogo();
    else this._showTitle();
  }

  private _showLogo(): void {
    this._logo = new OBitmap(paths.LOGO_URL);
    this.addChild(this._logo);
    this._logo.setSize(rt.gGameWidth, rt.gGameHeight);
    this._logo.setAlpha(0);
    this._logo.fadeTo(1, (FADE * 1000) / FPS);
    this._logoFrames = FADE + STAY + FADE;
  }

  override update(): void {
    if (!this._logoFrames) return;
    this._logoFrames--;
    if (this._logoFrames === FADE) this._logo?.fadeTo(0, (FADE * 1000) / FPS);
    if (!this._logoFrames) this._showTitle();
  }

  private _showTitle(): void {
    const { titleImagle, buttons, bgm } = rt.tv.data.System.Title;
    this.addChild(new OBitmap(`Graphics/Background/${titleImagle}`));
    const actions = [
      () => this._startGame(),
      () => this._giveWay(() => new scenes.SSavefile(true, false)),
      () => this._giveWay(() => new scenes.SCG(true)),
      () => this._giveWay(() => new scenes.SBGM(true)),
      () => this._giveWay(() => new scenes.SSystem(true)),
      () => host.SAL_exit(),
    ];
    const menu = this._addMenu(buttons, actions);
    // The reader may still be tapping the end of the story.
    if (this._isRun) for (const button of menu) button.settle();
    if (bgm.FileName.IsNil) rt.oaudio.stopBGM();
    else if (this._isRun) rt.oaudio.fadeBGM(`Audio/BGM/${bgm.FileName}`, 0, bgm.Volume);
  }

  /** Whoever logs in here may have left a story that he can go on with. */
  readerChanged(): void {
    const { operationFrame } = rt;
    if (this._isStarting) return;
    operationFrame.beginGame();
    operationFrame.getLocalCloudData(AUTO_SLOT, text => {
      if (!frameIn(text) || this._isStarting) return;
      rt.needPopupResume = true;
      this._giveWay(() => new scenes.SStart());
    });
  }

  /** The title stays until the story is there. */
  private _startGame(): void {
    if (this._isStarting) return;
    rt.operationFrame.beginGame();
    this._isStarting = startFirstStory(() => {
      if (this._isGone) return;
      this._giveWay(() => new scenes.SGame());
      if (!storyKeepsMusic()) rt.oaudio.bgmFade(2);
    });
  }

  protected override _behind(): Scene {
    return new scenes.SGame();
  }
}

/** The story that begins now asks for the title's own piece before anything is said. */
function storyKeepsMusic(): boolean {
  const first = rt.tv.storyList.currentStory.story.find(
    ({ Code }) => Code === StoryCode.MUSIC || Code === StoryCode.LINE,
  );
  return first?.Code === StoryCode.MUSIC && isSameFile(`Audio/${first.Argv[0]}`, rt.oaudio.currentBgmPath);
}
