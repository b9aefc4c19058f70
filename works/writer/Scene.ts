import { EventCode } from '../../codec/EventCode';
import type { CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import type {
  EventGroup,
  FunctionEntry,
  LifeScripts,
  SceneEntry,
  ScriptRecord,
  ShowcaseEntry,
} from '../../src/engine/corePack/file/systemDocument';
import { noteLine } from './authorsLine';
import { layoutText, widget } from './layout';
import { needColour } from './needColour';
import { sceneEvent, toSceneScript } from './sceneScript';
import type { Part } from './script';
import { ListValue, NumberValue, type Place, RecordValue, TextValue } from './values';
import { Widget } from './widgets';

const pathsOf = (places: readonly Place[]) => places.map(({ path }) => path);

/** Whatever has scripts and values of its own: a scene, a showcase, a routine. The values begin empty each time. */
abstract class Scripted {
  constructor() {
    noteLine(this);
  }

  /** All that its scripts do. */
  abstract get parts(): Part[];

  private readonly _counts = { int: 0, str: 0, list: 0, obj: 0 };
  readonly inputs: Place[] = [];
  readonly results: Place[] = [];

  number = () => new NumberValue(this._counts.int++, '', 'own');
  text = () => new TextValue(this._counts.str++, true);

  get numbers(): NumberValue[] {
    return Array.from({ length: this._counts.int }, (_, at) => new NumberValue(at, '', 'own'));
  }

  list = () => new ListValue(`this.list-${this._counts.list++}`);
  record = () => new RecordValue(`this.obj-${this._counts.obj++}`);

  /** Whoever opens, places or calls it fills these values, in this order. */
  takes<P extends Place>(value: P): P {
    this.inputs.push(value);
    return value;
  }

  /** What it hands back at its end, in this order. */
  gives<P extends Place>(value: P): P {
    this.results.push(value);
    return value;
  }

  /** The counters of loops stand behind its own numbers, in the same places whenever it's written out. */
  protected writeOut<Entry>(write: () => Entry): Entry {
    const { int } = this._counts;
    const entry = write();
    this._counts.int = int;
    return entry;
  }

  protected write(parts: readonly Part[]): ScriptRecord[] {
    return toSceneScript(parts, () => this.number().path);
  }
}

/** Something to look at, with scripts that run by themselves. */
abstract class Shown extends Scripted {
  readonly widgets: Widget[] = [];
  private readonly _before: Part[] = [];
  private readonly _start: Part[] = [];
  private readonly _always: Part[] = [];

  /** Later widgets lie above earlier ones. */
  shows(...widgets: Widget[]): this {
    if (!widgets.every(each => each instanceof Widget)) throw new TypeError('it shows widgets alone');
    this.widgets.push(...widgets);
    return this;
  }

  /** Before anything is to be seen. */
  prepares(...parts: Part[]): this {
    this._before.push(...parts);
    return this;
  }

  /** As soon as everything is there. */
  begins(...parts: Part[]): this {
    this._start.push(...parts);
    return this;
  }

  /** Again and again, at most once a frame. */
  goesOn(...parts: Part[]): this {
    this._always.push(...parts);
    return this;
  }

  get parts(): Part[] {
    return [this._before, this._start, this._always, this.taps];
  }

  /** What taps on its widgets do. */
  get taps(): Part[] {
    return this.widgets.flatMap(({ allTaps }) => allTaps);
  }

  /** How its widgets are described. */
  get attributes(): object[] {
    return this.widgets.flatMap(({ allAttributes }) => allAttributes);
  }

  protected get life(): LifeScripts {
    return {
      scripts_before_ui: this.write(this._before),
      scripts_init: this.write(this._start),
      scripts_update: this.write(this._always),
    };
  }

  /** The widgets as markup, and the event lists that taps on them run. Each gets a number and a name by it. */
  protected lay(): { markup: string[]; taps: EventGroup[] } {
    const taps: EventGroup[] = [];
    let last = 0;
    const spell = (each: Widget, isInTapped = false): string => {
      const id = ++last;
      each.alias = `widget${id}`;
      const { tag, attributes, children } = each;
      const eventsName = each.taps.length > 0 ? `tap${id}` : undefined;
      const isTouched = Boolean(eventsName ?? each.settings.gesture);
      // Written only when all widgets have their names.
      if (eventsName) taps.push({ id, eventsName, [eventsName]: each.taps });
      const named = { id, alias: each.alias, ...attributes, ...each.tapAttributes(eventsName) };
      // A tap on a part of something is one on the whole.
      if (isInTapped && !isTouched) Object.assign(named, { interceptEvent: 0 });
      return widget(tag, named, ...children.map(child => spell(child, isInTapped || isTouched)));
    };
    const markup = this.widgets.map(each => spell(each));
    for (const group of taps) group[group.eventsName!] = this.write(group[group.eventsName!] as Part[]);
    return { markup, taps };
  }
}

export interface SceneSettings {
  /** "#rrggbb" beside the scene, on screens of another shape. What lies behind it is a widget's business. */
  color?: string;
  /** The scene that opened it stands still meanwhile. */
  isModal?: boolean;
}

/**
 * A screen of the work's own: a counter, a map, a game. `openScene` shows it, and waits until it closes.
 *
 * It's 1100 wide and 2200 high; longer phones show more below, and the menu's buttons stay in the lower right corner. It
 * has no ground of its own: the story is seen behind it, unless a widget covers that, and the scene's colour the rest.
 *
 *   const map = work.scene('Map', { color: '#203040' });
 *   map.shows(group({ w: 1100, h: 2450, color: '#203040' }), ...);
 */
export class Scene extends Shown {
  constructor(
    readonly code: number,
    readonly name: string,
    private readonly _settings: SceneSettings = {},
  ) {
    super();
    if (_settings.color) needColour(_settings.color);
  }

  get entry(): SceneEntry {
    return this.writeOut(() => this._write());
  }

  private _write(): SceneEntry {
    const { color, isModal } = this._settings;
    const { markup, taps } = this.lay();
    return {
      index: this.code,
      scene_code: {
        ui: { content: layoutText(markup), theme: { backgroundColor: color } },
        scripts: this.life,
        event_lib: taps,
        params: {
          in_key: pathsOf(this.inputs),
          in: this.inputs.map(() => ({})),
          out_key: pathsOf(this.results),
        },
        property: { model: isModal ? 1 : 0 },
      },
    };
  }
}

/** A piece of scenes, with values of its own wherever it's placed: a card, the row of a list. */
export class Showcase extends Shown {
  constructor(
    readonly name: string,
    private readonly _size: { w: number; h: number },
  ) {
    super();
  }

  /** Numbers of its outer widgets: a tap on any of them is one on the showcase. */
  get faces(): number[] {
    return this.widgets.map((_widget, at) => at + 1);
  }

  get entry(): ShowcaseEntry {
    return this.writeOut(() => this._write());
  }

  private _write(): ShowcaseEntry {
    const { markup } = this.lay();
    return {
      alias: this.name,
      content: layoutText(markup, this._size),
      scripts: this.life,
      params_1: { in_key: pathsOf(this.inputs) },
    };
  }
}

/** A script that scenes call with values, and that hands values back. */
export class Routine extends Scripted {
  readonly parts: Part[] = [];

  constructor(
    readonly index: number,
    readonly name: string,
  ) {
    super();
  }

  does(...parts: Part[]): this {
    this.parts.push(...parts);
    return this;
  }

  call = (values: Place[] = [], results: Place[] = []): CommandRecord =>
    sceneEvent(EventCode.CALL_FUNCTION, 'call_function', {
      functionIndex: this.index,
      params: pathsOf(values),
      varResult: pathsOf(results),
    });

  get entry(): FunctionEntry {
    return this.writeOut(() => this._write());
  }

  private _write(): FunctionEntry {
    return {
      func_index: this.index,
      alias: this.name,
      params: { in_key: pathsOf(this.inputs), out_key: pathsOf(this.results) },
      scripts: this.write(this.parts),
    };
  }
}

/** Ends the scene, and what opened it goes on. */
export const closeScene = (): CommandRecord => sceneEvent(EventCode.CLOSE_SCENE, 'close_scene');
