import { SALInterface } from '../../sal/SALInterface';
import type { BaseCore } from './BaseCore';
import { BaseView } from './BaseView';
import type { ExSpriteEvent } from './cmdEvent/ExSpriteEvent';
import type { ShowShake } from './cmdEvent/ShowShake';
import type { ShowText } from './cmdEvent/ShowText';
import { ExSpriteMgr } from './ExSprite/ExSpriteMgr';
import { previewScreen } from './rebuild/rebuildScreen';
import type { ScreenRecord } from './rebuild/rebuiltCommands';
import { ShakeTool } from './Shake/ShakeTool';
import type { Later, LivePreviewRecord } from './ViewManager';

// In pixels
const CAPTURE_WIDTH = 82;
const CAPTURE_HEIGHT = 148;

/** What the views of most modes have in common: performances, shakes, and a small picture of themselves. */
export abstract class ModeView extends BaseView {
  /** The stage of performances; each view adds it where it belongs among its layers. */
  readonly exSpriteMgr = new ExSpriteMgr();

  constructor(readonly _core: BaseCore) {
    super();
  }

  get viewCore(): BaseCore {
    return this._core;
  }

  shake_view(shake: ShowShake): void {
    const tool = ShakeTool.getInstance();
    tool.stop();
    const end = () => {
      shake.showComplete = true;
      shake.finish = true;
    };
    if (shake.isStop) {
      end();
      return;
    }
    this._joinShake(shake);
    // Beside a text the shake goes on while it's read; alone, it's what the reader waits for.
    const main = this._core.getCmd(shake.sid)?.core?.[0] as ShowText | undefined;
    const isAlone = main?.isNullShow ?? !main;
    if (!isAlone) end();
    tool.shakeObj(
      shake,
      () => {
        if (isAlone) end();
        tool.initWait();
      },
      shake.isLoop,
    );
  }

  ex_sprite(performance: ExSpriteEvent): Later {
    return performance.start();
  }

  getCapture(): string {
    return SALInterface.SAL_getCapture([this.container], CAPTURE_WIDTH, CAPTURE_HEIGHT);
  }

  update(): void {}

  abstract renderRestore(screen: ScreenRecord, done?: () => void): void;

  async restoreRealData({ screen }: LivePreviewRecord): Promise<void> {
    if (screen) await previewScreen(this, screen());
  }

  /** Asks all layers which of them the shake is about. */
  protected _joinShake(shake: ShowShake): void {
    const { sid, type, targetImgs } = shake;
    const request = { sid, type, targetArr: shake.getShakeTarget(this._core), targetImgs };
    ShakeTool.getInstance().dispatch(ShakeTool.SHAKE_EVENT, [request]);
  }
}
