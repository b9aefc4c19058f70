/*
 * Lays a half-opaque image view over the scene. DrawBase creates it, has its attributes renamed
 * and then applied, and the applying step here fits size, opacity and scale around them.
 */
import { ImgView } from '../../../middleWidget/picture/ImgView';
import { SystemViewStatic } from '../../../tool/SystemViewStatic';
import { type DrawArguments, DrawBase } from './DrawBase';

const OPACITY = 0.5;
const BORDER = [10, 10, 10, 10] as const;

/** Darkens the whole screen, with a colour or a picture. */
export class DrawShadow extends DrawBase<ImgView> {
  protected override createWidget(): ImgView {
    return new ImgView();
  }

  protected override rename(attributes: DrawArguments): void {
    this.changeAttribute(attributes, 'pic', 'src');
    this.changeAttribute(attributes, 'color', 'backgroundColor');
  }

  /** It's as large as the screen in pixels, and takes the scene's scale back. */
  protected override apply(shade: ImgView, attributes: DrawArguments): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = SystemViewStatic;
    shade.w = SCREEN_WIDTH;
    shade.h = SCREEN_HEIGHT;
    super.apply(shade, attributes);
    // Set after the attributes, so an opacity among them has no effect.
    shade.alpha = OPACITY;
    // Divides the scale that the attributes left: 1 becomes 0.5 at a ratio of 2.
    shade.scaleX /= BASE_RATIO_SCALE;
    shade.scaleY /= BASE_RATIO_SCALE;
    // A picture rules out the colour, which would otherwise show behind it.
    if (attributes.src) {
      shade.backgroundColor = '';
      shade.sizeGrid(BORDER, SCREEN_WIDTH, SCREEN_HEIGHT);
    } else shade.src = '';
  }

  protected override logTexts({ pic }: DrawArguments): { type: string; value: string } {
    return { type: '绘制半透明遮罩背景', value: `pic=${pic}` };
  }
}
