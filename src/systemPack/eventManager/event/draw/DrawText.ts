/*
 * Supplies what is particular to drawing a text: the widget to create, the script fields that go
 * by another name, and the line for the author's log.
 */
import { TextView } from '../../../middleWidget/text/TextView';
import { type DrawArguments, DrawBase } from './DrawBase';

/** Draws a text. */
export class DrawText extends DrawBase<TextView> {
  protected override createWidget(): TextView {
    return new TextView();
  }

  protected override rename(attributes: DrawArguments): void {
    this.changeAttribute(attributes, 'alias', 'id');
    this.changeAttribute(attributes, 'size', 'fontSize');
  }

  protected override logTexts({ text }: DrawArguments): { type: string; value: string } {
    return { type: '绘制文本', value: `text=${text}` };
  }
}
