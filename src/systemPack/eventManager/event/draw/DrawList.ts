import { UIDataScript } from '../../../component/UIDataScript';
import { ListView } from '../../../middleWidget/list/ListView';
import { type DrawArguments, DrawBase } from './DrawBase';

/** Draws a list that shows a variable. */
export class DrawList extends DrawBase<ListView> {
  protected override createWidget(): ListView {
    const list = new ListView();
    // Saves read what has changed of a list, wherever it comes from.
    list.setDataComponent(new UIDataScript());
    return list;
  }

  protected override rename(attributes: DrawArguments): void {
    if (typeof attributes.data !== 'string') attributes.data = JSON.stringify(attributes.data);
    attributes.gridNum ??= 1;
  }

  protected override apply(list: ListView, attributes: DrawArguments): void {
    list.$initAttribute(attributes as Record<string, string>);
  }

  protected override logTexts({ data }: DrawArguments): { type: string; value: string } {
    return { type: '绘制列表展示', value: `data=${JSON.stringify(data)}` };
  }
}
