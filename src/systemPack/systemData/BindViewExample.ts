import type { UIBaseView } from '../middleWidget/UIBaseView';
import { Tools } from '../tool/Tools';
import { type DataManager, valueText } from './DataManager';

/** A value may hold keys in turn; one that holds its own would go on without end. */
const DEEPEST = 10;

/** An attribute of a widget, and the text with keys that it follows. */
export class BindViewExample {
  /** The text with the values that stay until the widget is drawn anew. */
  private _frozen = '';
  /** The keys whose values the attribute shows. */
  private _keys: string[] = [];

  constructor(
    public target: UIBaseView | undefined,
    private readonly _text: string,
    readonly key: string,
  ) {}

  follows(changedKey: string): boolean {
    return this._keys.some(key => key.includes(changedKey));
  }

  /** Reads the "#v{key}" parts, and then the others. */
  redraw(store: DataManager): void {
    this._frozen = fillFrozen(this._text, store);
    this.refreshTargetValue(store);
  }

  refreshTargetValue(store: DataManager): void {
    const { target, key } = this;
    if (!target) return;
    this._keys = [];
    let text = this._frozen;
    for (let depth = 0; depth < DEEPEST && isBound(text); depth++) {
      text = fillFrozen(this._fillLive(text, store), store);
    }
    // The widget would bind such a text once more.
    if (isBound(text)) target.setProperty(key, text);
    else target.setAttr(key, text);
  }

  dispose(): void {
    this.target = undefined;
  }

  private _fillLive(text: string, store: DataManager): string {
    return text.replace(/\{\{.*?\}\}/g, part => {
      const key = part.replace(/\{\{|\}\}/g, '');
      this._keys.push(key);
      return valueText(store.getValue(key));
    });
  }
}

/** Whether a widget takes a text for one with keys. */
function isBound(text: string): boolean {
  return text.includes('#v') || (text.includes('{{') && text.includes('}}'));
}

/** Unlike in a key, such a part stands for the value as it is. */
function fillFrozen(text: string, store: DataManager): string {
  let filled = text;
  for (const key of Tools.SplitBineStr(text, '#v{', '}')) {
    filled = filled.replace(`#v{${key}}`, () => valueText(store.getValue(key)));
  }
  return filled;
}
