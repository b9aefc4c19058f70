import { OBitmap } from '../../display/OBitmap';
import { rt } from '../../runtime/globals';
import { CAnimation } from '../../stage/CAnimation';
import { LayerCommand } from './LayerCommand';

/** Shows an animation on a layer, or the picture that stands for it when it can't be had. */
export class IShowDynamicPic extends LayerCommand {
  protected _begin(depth: number): void {
    const { canvas } = rt.tv;
    const { _path: path } = this;
    const { 13: picture, 14: actions = '', 15: speaker = '' } = this.data.Argv;
    const instead = `graphics/${picture}`.toLowerCase();
    const plays = actions.split('|').filter(Boolean);
    const shown = canvas.GamePictrue[depth];
    if (shown?.kind === 'CAnimation' && shown.path === path) {
      shown.stopAction();
      shown.buildAnimation(plays, speaker);
      this._apply(shown);
      return;
    }
    const animation = CAnimation.of(path);
    this._apply(canvas.putLayer(depth, animation ?? new OBitmap(instead)));
    animation?.loadData(path, plays, speaker, false, instead);
  }
}
