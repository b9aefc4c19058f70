import type { DrawArguments } from './DrawBase';
import { DrawPic } from './DrawPic';

/** Draws a picture that runs an event list when it's tapped. */
export class DrawButton extends DrawPic {
  protected override rename(attributes: DrawArguments): void {
    super.rename(attributes);
    this.changeAttribute(attributes, 'onClickEventScripts', 'clickEvents');
  }

  protected override logTexts({ clickEvents }: DrawArguments): { type: string; value: string } {
    return { type: '绘制按钮', value: `事件名=${clickEvents}` };
  }
}
