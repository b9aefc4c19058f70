import { LClipBand } from '../../../root/LClipBand';
import { LList } from '../../../root/LList';
import { WindowStatic } from '../../../root/WindowStatic';
import type { ChoiceLook } from './choiceLook';
import type { ExButton } from './ExButton';

/** Room below few options, in design pixels. */
const BOTTOM_ROOM = 35;

/** Where options stand on the screen: few at the bottom of their area; more are scrolled, and cut off at its edges. */
export class OptionArea extends LClipBand {
  private _viewport!: ChoiceLook['viewport'];

  /** Answers a list for new options, which is as large as it may be. */
  open({ viewport, space }: ChoiceLook): LList {
    const { x, min_y, w, max_h } = viewport;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    this._viewport = viewport;
    const list = new LList(w * scale, max_h * scale);
    list.isNeedOptimize = false;
    list.itemSpacing = space * scale;
    list.innerX = x;
    list.mouseThrough = true;
    this.innerY = min_y;
    this.setHeight(max_h * scale);
    return list;
  }

  /** Makes the list as high as its options need it. Answers its height in screen pixels. */
  fit(list: LList): number {
    const { min_y, w, max_h } = this._viewport;
    const scale = WindowStatic.BASE_RATIO_SCALE;
    const needed = list.realyHeight;
    let height = max_h * scale;
    if (needed < height) {
      this.innerY = min_y + (height - needed) / scale;
      height = needed + BOTTOM_ROOM * scale;
      for (const option of list.items as ExButton[]) option.isScrolled = false;
    }
    this.setHeight(height);
    list.resize(w * scale, height);
    return height;
  }
}
