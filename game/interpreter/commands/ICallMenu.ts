import { rt } from '../../runtime/globals';
import { higher } from '../../runtime/higher';
import { host } from '../../runtime/host';
import { type Scene, sceneOf, scenes } from '../../runtime/scenes';
import { EventCommand } from './EventCommand';

const LEAVE_GAME = 10008;
const AUTO_PLAY = 10009;

/** The player's own screens, by the number that stories name them by. */
const SCREENS: Record<number, ((fade: number) => Scene) | undefined> = {
  10001: fade => new scenes.SMenu(fade),
  10002: fade => new scenes.SReplay(fade),
  10003: fade => new scenes.SCG(false, fade),
  10004: fade => new scenes.SBGM(false, fade),
  10005: fade => new scenes.SSavefile(false, true, fade),
  10006: fade => new scenes.SSavefile(false, false, fade),
  10007: fade => new scenes.SSystem(false, fade),
};

const SHOP = 10010;

/** Nothing when the work sells nothing, or its shop file is broken. */
function shop(): ((fade: number) => Scene) | undefined {
  if (rt.tv.gameNewMall) return fade => new scenes.SGameNewMall(fade);
  return rt.tv.gameMallBin ? fade => new scenes.SGameMall(fade) : undefined;
}

/** Opens a screen, and waits until the reader is back in the story. */
export class ICallMenu extends EventCommand {
  private _isOpen = false;

  init(): void {
    higher.stopSpeedRead();
    const screen = this._int(0);
    const fade = this._int(1) || 0;
    const left = this.main.takeScreen();
    if (left !== null) this._openCustom(left, fade);
    else if (screen === LEAVE_GAME) this._leaveGame();
    else if (screen === AUTO_PLAY) this._switchAutoPlay();
    else if (screen === SHOP) this._open(shop(), fade);
    else if (SCREENS[screen]) this._open(SCREENS[screen], fade);
    else this._openCustom(screen, fade);
  }

  /** Never, once it has led out of the player. */
  override finish(): boolean {
    return !this._isOpen || rt.tv?.scene.kind === 'SGame';
  }

  private _leaveGame(): void {
    this._isOpen = true;
    try {
      rt.exitGameCallback?.();
    } catch (error) {
      host.SAL_log(String(error));
    }
    host.SAL_exit();
  }

  private _switchAutoPlay(): void {
    const { system } = rt.tv;
    system.autoRun = !system.autoRun;
    this._open(() => new scenes.SGame());
  }

  private _open(screen: ((fade: number) => Scene) | undefined, fade = 0): void {
    if (!screen) return;
    this._isOpen = true;
    const present = sceneOf(rt.tv.scene, 'SCUI');
    // Whoever comes back to a screen that opens the menu by itself would never get out.
    if (present && present.buttonInter !== this.main) rt.tv.customScreen = null;
    present?.dispose(true);
    rt.tv.scene = screen(fade);
  }

  private _openCustom(index: number, fade: number): void {
    if (rt.tv.data.System.Cuis?.[index]?.isEmpty !== false) return;
    this._isOpen = true;
    const present = sceneOf(rt.tv.scene, 'SCUI');
    if (present) {
      present.dispose(true);
      present.Build(index, fade);
    } else {
      rt.tv.scene = new scenes.SCUI(index, fade);
    }
  }
}
