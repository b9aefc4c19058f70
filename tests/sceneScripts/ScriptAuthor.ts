import { EventCode } from '../../codec/EventCode';
import type {
  EventGroup,
  FunctionEntry,
  LifeScripts,
  SceneEntry,
  ScriptRecord,
  ShowcaseEntry,
  SystemPackageData,
} from '../../src/engine/corePack/file/systemDocument';
import { layoutText, widget } from '../../works/writer/layout';
import {
  add,
  addLate,
  again,
  back,
  call,
  leave,
  list,
  record,
  wait,
  when,
  whenLate,
} from '../kit/scenes/scriptOwner';
import { Author } from '../stories/Author';

/** A list of events in the making. */
interface Draft {
  /** The text of the story in which it notes what it does; nobody else writes there at the same time. */
  notes: string;
  /** Scenes and showcases have different events. */
  owner: Owner;
  depth: number;
  isInLoop?: boolean;
  /** Taps come to nothing while something is bought: only what taps do buys, one after the other. */
  isBuying?: boolean;
}

/** Whoever has variables and event lists. */
interface Owner {
  eventLists: EventGroup[];
  /** Those of a scene that can be called; none in a showcase. */
  showcases?: Showcase[];
  /** A showcase's: the scene's lists that it may call, by the names under which it does. */
  interfaceEvents?: Record<string, string>;
  scene: Owner;
  /** Counts its own numbers. */
  numbers: { last: number };
}

interface Showcase extends Owner {
  alias: string;
  /** The notes of the one script that calls its lists: several would find them in any order. */
  caller?: string;
  scripts: LifeScripts;
  /** A number of the story that its update scripts set to 0. */
  clock: string;
}

/** Comes some frames after it's asked for. */
export const SLOW_PICTURE = 'slow.png';
/** Of the first scene: what its showcases show, and what fills its list. */
const INPUT = 'this.int-97';
const ROWS = 'this.list-97';
const DEEPEST = 2;
const GOODS = {
  ID: 0,
  data: {
    id: { data: 7 },
    int1: { data: 2 },
    int2: { data: 100 },
    int3: { data: 1 },
    list2: { data: JSON.stringify([{ str1: 'root.int-999', int1: 0, int2: 1 }]) },
  },
};
const PAUSES = [0, 50, 50, 100, 250];
const MOST_EVENTS = 3;

const text = (c_value: string) => ({ c_type: 19, c_value });
const variable = (key: string) => ({ c_type: 16, key });
const ASKED = { c_type: 7 };
const APPEND = 0;
const SET = 4;
const BELOW = 7;

/** Adds to a text of the story. */
const note = (key: string, var_operated: object) =>
  record(EventCode.SET_STRING, { var_operate: variable(key), key: APPEND, var_operated });

const setTo = (key: string, c_value: number) =>
  record(EventCode.SET_VAR, { var_operate: variable(key), key: SET, var_operated: { c_type: 5, c_value } });

/** Writes the scripts of scenes that lead to the same notes whenever they are saved; the same ones for the same seed. */
export class ScriptAuthor extends Author {
  readonly scenes: SceneEntry[] = [];
  readonly functions: FunctionEntry[] = [];
  readonly showcases: ShowcaseEntry[] = [];
  private _marks = 0;
  private _texts = 0;

  /** The first scene opens the others; its taps have the names "tap0" and "tap1". */
  writeScenes(): SystemPackageData {
    const owner = newOwner();
    const placed = Array.from({ length: this.below(3) }, () => this._showcase(owner));
    const rows = this.once(3) ? [this._showcase(owner)] : [];
    owner.showcases = placed;
    const taps = ['tap0', 'tap1'].map((eventsName, at) => ({
      id: 100 + at,
      eventsName,
      [eventsName]: this._root(owner, true),
    }));
    owner.eventLists.push(...taps);
    const fill = rows.map(() => record(EventCode.LIST_PUSH, { target: ROWS, obj: { c_value: 1 } }));
    const scripts = {
      scripts_before_ui: [...fill, ...(this.once(3) ? this._root({ ...owner, showcases: [] }) : [])],
      scripts_init: this._root(owner),
      scripts_update: this.once(3)
        ? [when('this.int-99', 2, [add('this.int-99'), ...this._root(owner)])]
        : [],
    };
    const markup = [...placed.map(placement), ...rows.map(listOf)];
    this._scene(0, owner, scripts, markup);
    return {
      constant_lib: [{ data: [GOODS] }],
      scene_lib: this.scenes,
      function_lib: this.functions,
      xml_lib: { include_layout: this.showcases },
      sys_constant_lib: [],
      sys_scene_lib: [],
      sys_function_lib: [],
      sys_xml_lib: {},
    };
  }

  private _root(owner: Owner, isBuying = false): ScriptRecord[] {
    const notes = this._newText();
    return [...this._events({ notes, owner, depth: 0, isBuying }), note(notes, text('.'))];
  }

  private _newText = () => `root.str-${this._texts++}`;

  /** A picture may come late. */
  private _wall(): string {
    return this.once(3)
      ? widget('ImgView', { src: SLOW_PICTURE, id: 50 })
      : widget('TextView', { text: 'x', id: 50 });
  }

  private _scene(
    index: number,
    { eventLists }: Owner,
    scripts: LifeScripts,
    markup: string[],
    isModal = false,
  ) {
    this.scenes.push({
      index,
      scene_code: {
        ui: { content: layoutText([this._wall(), ...markup]) },
        scripts,
        event_lib: eventLists,
        params: { in_key: ['this.int-0'], in: [{}], out_key: ['this.int-0'] },
        property: { model: isModal ? 1 : 0 },
      },
    });
  }

  private _showcase(scene: Owner, isInner = false): Showcase {
    const alias = `card${this.showcases.length}`;
    const showcase: Showcase = { ...newOwner(scene), alias, scripts: {}, clock: '', interfaceEvents: {} };
    const entry: ShowcaseEntry = { alias, content: '' };
    this.showcases.push(entry);
    const inner = !isInner && this.once(4) ? [this._showcase(scene, true)] : [];
    showcase.showcases = inner;
    showcase.scripts.scripts_before_ui = this.once(4) ? this._root({ ...showcase, showcases: [] }) : [];
    showcase.scripts.scripts_init = this.once(2) ? this._root(showcase) : [];
    const shown = this._newText();
    showcase.scripts.scripts_follow_parameters = [note(shown, text('f')), wait(50), note(shown, text('.'))];
    const clock = `root.int-${this._texts++}`;
    showcase.clock = clock;
    showcase.scripts.scripts_update = [when(clock, 1, [], [setTo(clock, 0)])];
    for (const id of [1, 2]) {
      const eventsName = `public${id}`;
      showcase.eventLists.push({ id, eventsName, [eventsName]: this._root(showcase) });
    }
    const markup = [widget('TextView', { text: 'y', id: 50 }), ...inner.map(placement)];
    Object.assign(entry, {
      content: layoutText(markup, { w: 100, h: 50 }),
      scripts: showcase.scripts,
      event_lib: showcase.eventLists,
      params_1: { in_key: ['this.int-0'] },
    });
    return showcase;
  }

  private _events(draft: Draft): ScriptRecord[] {
    return Array.from({ length: 1 + this.below(MOST_EVENTS) }, () => this._event(draft)).flat();
  }

  private _event(draft: Draft): ScriptRecord[] {
    const mark = note(draft.notes, text(`${(++this._marks).toString(36)} `));
    if (draft.depth >= DEEPEST || this.once(3)) return [mark, this._simple(draft)].flat();
    return [mark, ...this.oneOf(this._phrases)(draft)];
  }

  private _simple({ owner, notes, isInLoop, isBuying }: Draft): ScriptRecord[] {
    const key = newNumber(owner);
    if (isBuying && this.once(4)) {
      const argv = { good_info: 'this.constant_lib-0-0', good_num: { c_type: 5, c_value: 1 }, ret: key };
      return [record(EventCode.BUY_GOODS, argv), note(notes, variable(key))];
    }
    switch (this.below(isInLoop ? 8 : 6)) {
      case 0:
      case 1:
      case 2:
        return [wait(this.oneOf(PAUSES))];
      case 3:
        return [setTo(key, 1), addLate(key), note(notes, variable(key))];
      case 4:
        return this._listEvents(notes);
      case 5:
        return this.once(4) ? [back()] : [];
      case 6:
        return [again()];
      default:
        return [leave()];
    }
  }

  /** Lists of the scene's own would mix with those of its taps. */
  private _listEvents(notes: string): ScriptRecord[] {
    const target = `root.list-${this._texts++}`;
    const insert = { target, obj: { c_value: 'i' }, indexOperate: ASKED };
    return [
      record(EventCode.SET_LIST, { source_obj: [], target_obj: target }),
      record(EventCode.LIST_PUSH, { target, obj: { c_value: 'p' } }),
      record(EventCode.LIST_INSERT, insert),
      record(EventCode.LIST_PUSH, { target, obj: { c_value: 'q' } }),
      record(EventCode.LIST_POP, { target, indexOperate: ASKED }),
      note(notes, variable(target)),
    ];
  }

  private readonly _phrases: ((draft: Draft) => ScriptRecord[])[] = [
    // A loop, which may ask the platform before each round
    draft => {
      const key = newNumber(draft.owner);
      const rounds = this.once(3) ? ASKED : { c_type: 5, c_value: 1 + this.below(3) };
      const argv = { var_operate: variable(key), key: BELOW, var_operated: rounds };
      const scripts = [add(key), ...this._inner(draft, { isInLoop: true })];
      const exe_condition = record(EventCode.COMPARE_VAR, argv);
      return [setTo(key, 0), record(EventCode.WHILE, { exe_condition, scripts })];
    },
    draft => [whenLate(1 + this.below(2), this._inner(draft), this._inner(draft))],
    draft => [when('this.int-98', this.below(2), this._inner(draft), this._inner(draft))],
    draft => {
      const func_index = this.functions.length;
      const entry: FunctionEntry = { func_index, alias: `f${func_index}` };
      this.functions.push(entry);
      const inner = newOwner(draft.owner.scene);
      inner.eventLists = draft.owner.eventLists;
      inner.showcases = draft.owner.showcases;
      inner.interfaceEvents = draft.owner.interfaceEvents;
      const [taken, given] = [newNumber(inner), newNumber(inner)];
      entry.params = { in_key: [taken], out_key: [given] };
      entry.scripts = [
        addLate(given),
        ...this._inner(draft, { owner: inner, isInLoop: false }),
        add(given, 5),
        add(taken),
      ];
      const [first, result] = [newNumber(draft.owner), newNumber(draft.owner)];
      return [add(first, 3), call(func_index, [first], [result]), note(draft.notes, variable(result))];
    },
    draft => {
      const { eventLists } = draft.owner;
      const id = 10 + eventLists.length;
      const group: EventGroup = { id, eventsName: `list${id}` };
      eventLists.push(group);
      group[group.eventsName!] = this._inner(draft, { isInLoop: false });
      return [list(id)];
    },
    draft => {
      const branches = [this._inner(draft), this._inner(draft)].map(sequence_list => ({ sequence_list }));
      return [record(EventCode.WATCH_AD, { data: branches })];
    },
    // Another scene, which closes by itself
    draft => {
      const [given, taken] = [newNumber(draft.owner), newNumber(draft.owner)];
      const sceneCode = this._child(draft);
      const argv = { sceneCode, isSys: 0, jumpScene: 0, paramsInKeys: [given], paramsOutKeys: [taken] };
      return [add(given, 2), record(EventCode.SHOW_SCENE, argv), note(draft.notes, variable(taken))];
    },
    // A list of the other side
    draft => {
      const { showcases, interfaceEvents, scene } = draft.owner;
      const showcase = showcases?.find(({ caller = draft.notes }) => caller === draft.notes);
      if (showcase) {
        showcase.caller = draft.notes;
        const { alias, clock, scripts } = showcase;
        const isAtRest = scripts.scripts_init?.length === 0;
        const call = record(EventCode.CALL_SHOPWIN_EVENT_LIST, {
          shopwinAlias: alias,
          id: 1 + this.below(2),
        });
        switch (this.below(3)) {
          case 0:
            return [add(INPUT), record(EventCode.RE_DRAW, { alias }), wait(this.oneOf([0, 100])), call];
          case 1:
            if (!isAtRest) return [call];
            // Its clock may begin a frame late, and whether it has stopped shows only some frames later.
            return [
              wait(50),
              record(EventCode.SHOP_WIN_UPDATE, { alias }),
              wait(50),
              setTo(clock, 1),
              wait(100),
              call,
            ];
          default:
            return [call];
        }
      }
      if (!interfaceEvents) return [];
      const id = Object.keys(interfaceEvents).length;
      const eventsName = `answer${scene.eventLists.length}`;
      interfaceEvents[id] = eventsName;
      const group: EventGroup = { id: 10 + scene.eventLists.length, eventsName };
      scene.eventLists.push(group);
      group[eventsName] = this._inner(draft, { owner: scene, isInLoop: false });
      return [record(EventCode.CALL_BACK_INTERFACE, { id })];
    },
  ];

  private _inner(draft: Draft, changes: Partial<Draft> = {}): ScriptRecord[] {
    return this._events({ ...draft, ...changes, depth: draft.depth + 1 });
  }

  private _child({ notes, depth }: Draft): number {
    const owner = newOwner();
    const close = record(EventCode.CLOSE_SCENE);
    const events = this._events({ notes, owner, depth: depth + 1 });
    const index = 1000 + this.scenes.length + this._marks;
    const hasEarly = this.once(3);
    const end = this.once(4) ? this._successor() : close;
    const scripts = {
      scripts_before_ui: hasEarly ? this._events({ notes, owner, depth: DEEPEST }) : [],
      scripts_init: [...events, add('this.int-0', 10), end],
      // A return may have left the script early.
      scripts_update: [close],
    };
    this._scene(index, owner, scripts, [], this.once(2));
    return index;
  }

  /** Takes the place of the scene, whose opener goes on: several may be there at once, so they only count. */
  private _successor(): ScriptRecord {
    const index = 2000 + this.scenes.length;
    const count = add(`root.int-${this._texts++}`);
    const scripts_init = [count, wait(50), count, record(EventCode.CLOSE_SCENE)];
    this._scene(index, newOwner(), { scripts_init }, [], this.once(2));
    return record(EventCode.SHOW_SCENE, { sceneCode: index, jumpScene: 1, paramsInKeys: ['this.int-0'] });
  }
}

const placement = ({ alias, interfaceEvents }: Showcase, at: number) =>
  widget('Include', {
    id: at + 1,
    alias,
    type: 'ShopWin',
    typeId: alias,
    data: JSON.stringify([INPUT]),
    interfaceEvents: JSON.stringify(interfaceEvents),
  });

/** A list with a single row. */
const listOf = ({ alias, interfaceEvents }: Showcase) =>
  widget('ListView', {
    id: 60,
    data: JSON.stringify([ROWS]),
    childItem: alias,
    orientation: 'vertical',
    gridNum: 1,
    w: 300,
    h: 300,
    interfaceEvents: JSON.stringify(interfaceEvents),
  });

function newOwner(scene?: Owner): Owner {
  const owner: Owner = { eventLists: [], numbers: { last: 0 }, scene: undefined as never };
  owner.scene = scene ?? owner;
  return owner;
}

const newNumber = ({ numbers }: Owner) => `this.int-${++numbers.last}`;
