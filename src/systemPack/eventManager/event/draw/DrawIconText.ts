/*
 * Translates the author's names into those of CIconText; DrawBase does the adding and the waiting.
 */
import { CIconText } from '../../../middleWidget/text/CIconText';
import { type DrawArguments, DrawBase } from './DrawBase';

/** Draws a picture with a text beside it. */
export class DrawIconText extends DrawBase<CIconText> {
  protected override createWidget(): CIconText {
    return new CIconText();
  }

  protected override rename(attributes: DrawArguments): void {
    this.changeAttribute(attributes, 'size', 'fontSize');
    this.changeAttribute(attributes, 'pic', 'src');
    // Follows the renaming, so a given picture is kept and only a missing or null one becomes an
    // empty source.
    attributes.src ??= '';
  }

  protected override logTexts({ pic, text }: DrawArguments): { type: string; value: string } {
    return { type: '绘制图标Icon', value: `pic=${pic}\ntext=${text}` };
  }
}
