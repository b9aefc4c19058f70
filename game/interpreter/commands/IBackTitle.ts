import { OContainer } from '../../display/OContainer';
import { rt } from '../../runtime/globals';
import { higher } from '../../runtime/higher';
import { leaveScene, sceneOf } from '../../runtime/scenes';
import { EventCommand } from './EventCommand';

/** Above everything else. */
const TOP = 100_000;

/** Leads back to the title, when everything has faded. */
export class IBackTitle extends EventCommand {
  private _frames = 0;
  /** Takes all touches while it fades. */
  private _cover: OContainer | undefined;

  init(): void {
    this._frames = this.data.Argv[0] === '1' ? Math.max(0, this._int(1) || 0) : 0;
    if (!this._frames) return;
    rt.isLeaving = true;
    rt.tv.storyList.follow(this.main, () => !this._isAwaited);
    this._cover = new OContainer(rt.gGameWidth, rt.gGameHeight);
    this._cover.setSize(rt.gGameWidth, rt.gGameHeight);
    this._cover.parent = rt.g;
    this._cover.setIndex(TOP);
    this._cover.setBlockTouch(true);
    rt.oaudio.fadeAll(this._frames);
    rt.tv.canvas.fadeOut(this._frames);
    sceneOf(rt.tv.scene, 'SCUI')?.fadeScene(this._frames, false, false);
  }

  update(): void {
    this._frames--;
  }

  override finish(): boolean {
    if (this._frames > 0) return false;
    rt.isLeaving = false;
    this._cover?.dispose();
    leaveScene(rt.tv.scene);
    higher.backToMainMenu();
    this.main.isEnd = true;
    this.main.event = null;
    return true;
  }
}
