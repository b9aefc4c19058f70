import { EventCode } from '../../codec/EventCode';
import { ScriptCode, TELLING_CODES } from '../../codec/ScriptCode';
import { type Change, ChangeCode, ComparisonCode } from '../../codec/ValueCode';
import type { Operand, Operation } from '../../src/engine/corePack/core/cmdEvent/operations';
import type { CommandArguments, CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import type { ScriptRecord } from '../../src/engine/corePack/file/systemDocument';
import { noteLine } from './authorsLine';
import { type Branch, type Part, plainSigns, singleParts } from './script';

/*
 * Scenes run the words that chapters are told with: `coins.take(1)`, `when(...)`, `pause(1)`, `goTo(spring)`. Their files
 * have another language for them, which is written here. `widgets.ts` and `Scene.ts` have the words that only scenes know.
 */

type SceneCode = (typeof EventCode)[keyof typeof EventCode];

/** A number or a text of the scene, or of the story. */
const PATH = 16;
const FIXED = 5;
const FIXED_TEXT = 19;
const LIBRARY_TEXT = 14;

/** How numbers of the story are reached from scenes, by the kind of operand that names them in chapters. */
export const STORY_PATHS: Record<number, string | undefined> = {
  0: 'sys_root.int',
  1: 'root.int',
  17: 'root.plus_int',
};

/** From here on both languages have the same numbers. */
const FIRST_SCENE_EVENT = 6001;

const MILLISECONDS = 1000;
const LOUD = '100';

export const sceneEvent = (code: SceneCode, cmd_key: string, argv: CommandArguments = {}): CommandRecord => ({
  code,
  cmd_key,
  argv: noteLine(argv),
});

/** The codes by which texts name values of the story, and how scenes follow those. */
const CODES: Record<string, string> = {
  V: 'root.int',
  SYS: 'sys_root.int',
  X: 'root.plus_int',
  q: 'root.str',
};

/** A text in a scene: values in it are followed for as long as it's shown. */
export const followed = (text: string): string =>
  plainSigns(text)
    .replace(/#(V|SYS|X|q)\[(\d+)\]/g, (_code, kind, index) => `{{${CODES[kind]}-${index}}}`)
    .replace(/#v\{([^}]+)\}/g, '{{$1}}');

/** Gives out a number that the script needs for itself, such as the rounds of a loop. */
export type NewCounter = () => string;

/** Writes parts out as a script of a scene. */
export function toSceneScript(parts: Part, newCounter: NewCounter): ScriptRecord[] {
  return singleParts(parts).flatMap(part => {
    if (typeof part === 'string') throw toldInScene(part);
    const { code, cmd_key, argv } = 'cmd_event' in part ? part.cmd_event : part;
    if (TELLING_CODES.has(code)) throw toldInScene(argv.text);
    const write = WORDS[code] ?? (code >= FIRST_SCENE_EVENT ? written(code, cmd_key) : undefined);
    if (!write) throw new Error(`scenes don't know the command "${cmd_key}"`);
    return write(argv, newCounter);
  });
}

const toldInScene = (text: string) => new Error(`a scene tells nothing: "${text}" belongs into a widget`);

const record = (code: number, cmd_key: string | undefined, argv: CommandArguments): ScriptRecord => ({
  cmd_event: { code, cmd_key, argv },
});

type Write = (argv: CommandArguments, newCounter: NewCounter) => ScriptRecord[];

/** For what is the same in both languages. */
const written =
  (code: number, name?: string): Write =>
  argv => [record(code, name, argv)];

function operandIn(operand: Operand): Operand & { key?: string } {
  const { c_type, c_value } = operand;
  if (c_type === LIBRARY_TEXT) {
    return typeof c_value === 'string'
      ? { c_type: FIXED_TEXT, c_value }
      : { c_type: PATH, c_value: '', key: `root.str-${c_value}` };
  }
  const path = STORY_PATHS[c_type];
  return path ? { c_type: PATH, c_value: '', key: `${path}-${c_value}` } : operand;
}

const operationIn = ({ type, var_operate, var_operated }: Operation) => ({
  key: type,
  var_operate: operandIn(var_operate),
  var_operated: operandIn(var_operated),
});

/** A condition of a scene is a single one: several stand within each other. */
function branch([first, ...others]: Operation[], yes: ScriptRecord[], no: ScriptRecord[]): ScriptRecord[] {
  if (!first) return yes;
  const inner = branch(others, yes, no);
  const data = [{ conditions: [operationIn(first)], sequence_list: inner }, { sequence_list: no }];
  return [record(EventCode.COMPARE_IF, 'compare_if', { data })];
}

const loop = (exe_condition: unknown, scripts: ScriptRecord[]) =>
  record(EventCode.WHILE, 'while', { exe_condition, scripts });

const compare = (operation: Operation) =>
  record(EventCode.COMPARE_VAR, 'compare_var', operationIn(operation));

const sounding =
  (code: number, name: string): Write =>
  ({ res_id, status, volume, time }) => [
    record(code, name, { state: status, src: res_id, volume: volume || LOUD, time }),
  ];

/** The chapters' commands that scenes know too, by their codes. */
const WORDS: Record<number, Write | undefined> = {
  [ScriptCode.SET_VAR]: ({ data }) => [record(EventCode.SET_VAR, 'set_var', operationIn(data))],
  [ScriptCode.SET_STRING]: ({ data }) => [record(EventCode.SET_STRING, 'set_string', operationIn(data))],
  [ScriptCode.COMPARE_IF]: ({ data: [yes, no] }, newCounter) => {
    const { conditions, sequence_list } = yes as Branch & { conditions: Operation[] };
    const otherwise = toSceneScript(no.sequence_list, newCounter);
    return branch(conditions, toSceneScript(sequence_list, newCounter), otherwise);
  },
  [ScriptCode.WHILE_EVENT]: ({ data: [body] }, newCounter) => {
    const { conditionType, conditions, whileNum, sequence_list } = body;
    const scripts = toSceneScript(sequence_list, newCounter);
    if (conditionType === 0) return [loop(true, scripts)];
    if (conditionType === 2) {
      const leave = [record(EventCode.BREAK, 'break', {})];
      return [loop(true, [...branch(conditions, [], leave), ...scripts])];
    }
    const rounds = { c_type: PATH, c_value: '', key: newCounter() };
    const change = (type: Change, c_value: number) =>
      record(EventCode.SET_VAR, 'set_var', {
        key: type,
        var_operate: rounds,
        var_operated: { c_type: FIXED, c_value },
      });
    const below = compare({
      type: ComparisonCode.BELOW,
      var_operate: rounds,
      var_operated: whileNum.var_operate,
    });
    return [change(ChangeCode.SET, 0), loop(below, [change(ChangeCode.ADD, 1), ...scripts])];
  },
  [ScriptCode.BREAK_EVENT]: () => [record(EventCode.BREAK, 'break', {})],
  [ScriptCode.PLAY_BGM_VL]: sounding(EventCode.PLAY_BGM, 'play_bgm'),
  [ScriptCode.PLAY_SE_VL]: sounding(EventCode.PLAY_EFFECTSOUND, 'play_effect'),
  [ScriptCode.COMMENT]: ({ text }) => [record(EventCode.COMMENTS, 'comments', { comment_text: text })],
  [ScriptCode.WAIT_EVENT]: ({ time }) => {
    const { c_type, c_value } = time.var_operated;
    if (c_type !== FIXED)
      throw new Error('a pause in a scene lasts a number of seconds that is written down');
    return [record(EventCode.WAIT, 'wait', { m: c_value * MILLISECONDS })];
  },
  [ScriptCode.SWITCH_CHAPTER_LIST]: ({ data, fade_in_time, fade_out_time, is_show_end_chapter_tips }) => {
    const [{ conditions, sequence_list }, ...others] = data;
    if (others.length > 0 || conditions.length > 0)
      throw new Error('a scene goes to one chapter; `when` decides');
    return [
      record(EventCode.JUMP_STORY, 'jump_story', {
        story_id: { c_type: FIXED, c_value: Number(sequence_list[0].argv.id) },
        fade_in_time,
        fade_out_time,
        is_show_tip: is_show_end_chapter_tips,
      }),
    ];
  },
  [EventCode.AUDIO_EFFECT]: written(EventCode.AUDIO_EFFECT, 'audio_effect'),
  [ScriptCode.LIST_POP]: ({ target, indexOperate }) => [
    record(EventCode.LIST_POP, 'list_pop', { target, indexOperate: indexOperate && operandIn(indexOperate) }),
  ],
  [ScriptCode.LIST_INSERT]: ({ target, obj, index, replace }) => {
    const indexOperate = { c_type: FIXED, c_value: index - 1 };
    return [record(EventCode.LIST_INSERT, 'list_insert', { target, obj, replace, indexOperate })];
  },
  [ScriptCode.STR_SPLIT]: ({ target, ...argv }) => [
    record(EventCode.STR_SPLIT, 'str_split', { target_obj: target, ...argv }),
  ],
};
