import { rt } from '../../runtime/globals';
import { leaveScene, scenes } from '../../runtime/scenes';
import { EventCommand } from './EventCommand';

/** Leaves a screen for the story. */
export class IBackGame extends EventCommand {
  init(): void {
    const { scene } = rt.tv;
    if (this.data.Argv[1] === '1' && scene.fadeScene) {
      scene.fadeScene(this._int(2) || 0);
      return;
    }
    leaveScene(scene);
    rt.tv.scene = new scenes.SGame();
  }
}
