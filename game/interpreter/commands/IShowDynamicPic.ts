import { OBitmap } from '../../display/OBitmap';
import { rt } from '../../runtime/globals';
import { animationAt, CAnimation } from '../../stage/CAnimation';
import { LayerCommand } from './LayerCommand';

/** Shows an animation on a layer, or the picture that stands for it when it can't be had. */
export class IShowDynamicPic extends LayerCommand {
  protected _begin(depth: number): void {
    const { canvas } = rt.tv;
    const { _path: path } = this;
    const { 13: instead, 14: actions = '', 15: speaker = '' } = this.data.Argv;
    const plays = actions.split('|').filter(Boolean);
    const data = animationAt(path);
    const shown = canvas.GamePictrue[depth];
    if (!data) {
      this._apply(canvas.putLayer(depth, new OBitmap(`graphics/${instead}`.toLowerCase())));
    } else if (shown?.kind === 'CAnimation' && shown.path === path) {
      shown.stopAction();
      shown.buildAnimation(data, plays, speaker);
      this._apply(shown);
    } else {
      const animation = canvas.putLayer(depth, new CAnimation(data.MaxWidth, data.MaxHeight));
      animation.loadData(path, plays, speaker);
      this._apply(animation);
    }
  }
}
