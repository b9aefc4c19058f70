import type { DataListener, ScriptOwner } from '../interface/CultivateInterface';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { CultivatePool } from '../tool/CultivatePool';
import { BindViewExample } from './BindViewExample';
import { DataManager } from './DataManager';

interface Watched {
  key: string;
  /** Absent once it's removed: a change may be going round meanwhile. */
  listener?: DataListener;
}

/** Variables that widgets follow. */
export class DataModule extends DataManager {
  // Additions go to the end and removals make a new list, so that a change can go round meanwhile.
  private _examples: BindViewExample[] = [];
  private _watched: Watched[] = [];

  constructor(owner?: ScriptOwner) {
    super(owner);
    this.watch(DataManager.CHANGE_VALUE, this.onChangeData, this);
  }

  override reset(owner?: ScriptOwner): void {
    super.reset(owner);
    for (const example of this._examples) example.dispose();
    for (const watched of this._watched) watched.listener = undefined;
    this._examples = [];
    this._watched = [];
  }

  /** The next scene, showcase or function may take it. */
  override dispose(): void {
    super.dispose();
    CultivatePool.instance.add(this);
  }

  /** Keeps an attribute at what the text says, in place of what it followed before. */
  registBindView(text: string, widget: UIBaseView, attribute: string): void {
    this.contactBinding(widget, attribute);
    const example = new BindViewExample(widget, text, attribute);
    this._examples.push(example);
    example.redraw(this);
  }

  /** Without an attribute, all of the widget's. */
  contactBinding(widget: UIBaseView, attribute?: string): void {
    const isGone = ({ target, key }: BindViewExample) =>
      target === widget && (attribute === undefined || key === attribute);
    if (!this._examples.some(isGone)) return;
    this._examples = this._examples.filter(example => {
      if (!isGone(example)) return true;
      example.dispose();
      return false;
    });
  }

  removeBindTarget(widget: UIBaseView, attribute?: string): void {
    this.contactBinding(widget, attribute);
  }

  /** Reads also the "#v{key}" parts of a widget's attributes again, which don't follow their values. */
  refreshNoBindDataByTargetId(id: number): void {
    for (const example of [...this._examples]) if (example.target?.$id === id) example.redraw(this);
  }

  hasListener(listener: DataListener): boolean {
    return this._watched.some(watched => watched.listener === listener);
  }

  registListenerObj(key: string, listener: DataListener): void {
    this._watched.push({ key, listener });
  }

  removeListenerObj(key: string, listener: DataListener): void {
    const gone = this._watched.find(watched => watched.key === key && watched.listener === listener);
    if (!gone) return;
    gone.listener = undefined;
    this._watched = this._watched.filter(watched => watched !== gone);
  }

  /** A list hears of its elements too, an attribute only of its own value and of what that lies in. */
  onChangeData(changedKey: string): void {
    const watched = this._watched;
    for (let at = 0, count = watched.length; at < count; at++) {
      const { key } = watched[at];
      if (key.includes(changedKey) || changedKey.startsWith(key)) watched[at].listener?.();
    }
    const examples = this._examples;
    for (let at = 0, count = examples.length; at < count; at++) {
      if (examples[at].follows(changedKey)) examples[at].refreshTargetValue(this);
    }
  }
}
