import { CImgView } from '../../../middleWidget/picture/CImgView';
import { type DrawArguments, DrawBase } from './DrawBase';

/** Draws a picture. */
export class DrawPic extends DrawBase<CImgView> {
  protected override createWidget(): CImgView {
    return new CImgView();
  }

  /** A widget that is given no picture at all would never say that it has loaded. */
  protected override rename(attributes: DrawArguments): void {
    if (attributes.pic == null && attributes.normal == null) attributes.pic = '';
  }

  protected override logTexts({ pic }: DrawArguments): { type: string; value: string } {
    return { type: '绘制图片', value: `pic=${pic}` };
  }
}
