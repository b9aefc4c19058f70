import { ScrollView } from '../../../../systemPack/middleWidget/ScrollView';
import { WindowStatic } from '../../../root/WindowStatic';

/** Drags in the story's design pixels. */
export class NqScroller extends ScrollView {
  protected override get _pixelScale(): number {
    return WindowStatic.BASE_RATIO_SCALE;
  }
}
