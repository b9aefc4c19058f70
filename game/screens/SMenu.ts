import { rt } from '../runtime/globals';
import { type Scene, scenes } from '../runtime/scenes';
import { STANDARD_MENU, SystemScreen } from './SystemScreen';

const LEVEL = 6000;

/** The standard menu, for works that bring none of their own. */
export class SMenu extends SystemScreen {
  readonly kind = 'SMenu';

  constructor(fadeFps = 0) {
    super(LEVEL, fadeFps);
    rt.gLoadAssets?.prepare(this, 'SMenu');
  }

  init(): void {
    const { backImage, buttons } = rt.tv.data.System.GameMenu;
    this._addGround(backImage);
    const actions = [
      () => this._open(() => new scenes.SSavefile(false, true)),
      () => this._open(() => new scenes.SSavefile(false, false)),
      () => this._open(() => new scenes.SReplay()),
      () => this._switchAutoPlay(),
      () => this._open(() => new scenes.SSystem(false)),
      () => this.dispose(),
    ];
    this._addMenu(buttons, actions);
    this._fadeIn();
  }

  /** The screen leads back here when it closes. */
  private _open(screen: () => Scene): void {
    rt.tv.CUIFromIndex = STANDARD_MENU;
    this._giveWay(screen);
  }

  private _switchAutoPlay(): void {
    rt.tv.system.autoRun = !rt.tv.system.autoRun;
    this.dispose();
  }

  protected override _behind(): Scene {
    const { customScreen } = rt.tv;
    return customScreen === null ? new scenes.SGame() : new scenes.SCUI(customScreen);
  }
}
