import { TextRoom } from '../../engine/utils/TextRoom';
import { AttributeKind } from '../interface/CultivateInterface';
import type { UIBaseView } from '../middleWidget/UIBaseView';
import { AuthorLog } from '../tool/error/AuthorLog';
import { Tools } from '../tool/Tools';
import type { Viewer } from './Audience';
import { type DataManager, valueText } from './DataManager';
import type { DataModule } from './DataModule';
import { readKey } from './sceneKeys';

/** A value may hold keys in turn; one that holds its own would go on without end. */
const DEEPEST = 10;
/** Characters of all other attributes than texts: some are whole lists, as JSON. */
const MOST_IN_ATTRIBUTE = 1_000_000;
const LIVE = /\{\{(.*?)\}\}/g;

/** What an attribute follows, as saves keep it. */
export interface FollowedText {
  text: string;
  /** With the values of its "#v{key}" parts, if it has any. */
  frozen?: string;
}

/** An attribute of a widget, and the text with keys that it follows. */
export class BindViewExample implements Viewer {
  /** The text with the values that stay until the widget is drawn anew. */
  private _frozen = '';
  /** The keys whose values the attribute shows. */
  private _keys: readonly string[] = [];

  constructor(
    public target: UIBaseView | undefined,
    readonly text: string,
    readonly key: string,
    readonly store: DataModule,
  ) {}

  /** Reads the "#v{key}" parts, and then the others. */
  redraw(): void {
    this.show(fillFrozen(this.text, this.store, this._room));
  }

  /** For a text whose "#v{key}" parts have been read before. */
  show(frozen: string): void {
    this._frozen = frozen;
    this.reread();
  }

  reread(): void {
    const { target, key, store } = this;
    if (!target) return;
    const keys: string[] = [];
    let text = this._frozen;
    const room = this._room;
    for (let depth = 0; depth < DEEPEST && isBound(text); depth++) {
      text = fillFrozen(fillLive(text, store, keys, room), store, room);
    }
    this._keys = this.store.follow(this, this._keys, keys);
    // The widget would bind such a text once more.
    if (isBound(text)) target.setProperty(key, text);
    else target.setAttr(key, text, AttributeKind.SHOWN);
  }

  get followed(): FollowedText {
    const { text, _frozen: frozen } = this;
    return frozen === text ? { text } : { text, frozen };
  }

  /** For the save of its widget: the variables of a function come back only with the function. */
  get saved(): FollowedText {
    return this.store.isFunctions ? { text: this.lasting } : this.followed;
  }

  /** What is left to follow once the store's own variables are gone: they stay as they are now. */
  get lasting(): string {
    return this._frozen.replace(LIVE, (part, key: string) =>
      readKey(key).home === 'own' ? valueText(this.store.getValue(key)) : part,
    );
  }

  dispose(): void {
    this._keys = this.store.follow(this, this._keys, []);
    this.store.forget(this);
    this.target?.$followed?.delete(this.key);
    this.target = undefined;
  }

  private get _room(): TextRoom {
    const { key, text, store } = this;
    const tell = () => AuthorLog.tell(`${store.title}: the values in the ${key} "${text}" are too long`);
    return new TextRoom(tell, key === 'text' ? undefined : MOST_IN_ATTRIBUTE);
  }
}

/** An attribute follows nothing any more, whatever store its text was read from; without a name, none does. */
export function unfollow(widget: UIBaseView, attribute?: string): void {
  const { $followed: followed } = widget;
  if (!followed) return;
  if (attribute === undefined) {
    for (const example of [...followed.values()]) example?.dispose();
    widget.$followed = undefined;
  } else if (followed.has(attribute)) {
    followed.get(attribute)?.dispose();
    followed.set(attribute, null);
  }
}

/** Whether a widget takes a text for one with keys. */
function isBound(text: string): boolean {
  return text.includes('#v') || (text.includes('{{') && text.includes('}}'));
}

function fillLive(text: string, store: DataManager, keys: string[], room: TextRoom): string {
  return text.replace(LIVE, (_part, name: string) => {
    const key = name.replaceAll('{{', '');
    keys.push(key);
    return room.take(valueText(store.getValue(key)));
  });
}

/** Unlike in a key, such a part stands for the value as it is. */
function fillFrozen(text: string, store: DataManager, room: TextRoom): string {
  return Tools.fillKeys(text, '#v{', key => room.take(valueText(store.getValue(key))));
}
