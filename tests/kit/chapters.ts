/**
 * Chapters in a few lines. `openChapter` reads them without a stage:
 *
 *   const reader = await openChapter(chapter('1', [line('Hello'), choice({ Stay: [line('Good')], Go: [] })]));
 *   expect(reader.take()).toEqual(['Hello']);
 *   reader.core.view.choose(0);
 *   await reader.frames();
 *   expect(reader.take()).toEqual(['Good']);
 *   reader.close();
 */

import { ScriptCode } from '../../codec/ScriptCode';
import type {
  ChapterDetail,
  CommandRecord,
  NodeEntry,
} from '../../src/engine/corePack/createScript/chapterScript';

/** A node before its chapter gives it an id. */
export type Node = Omit<NodeEntry, 's_id'> & { s_id?: string };

export interface ChapterOptions {
  /** The presentation mode; half-body unless told otherwise. */
  mode?: number;
  /** 0 start, 1 normal, 2 ending, 3 child. */
  type?: number;
}

/** Nodes without an id get the chapter's id, a dash and their number in script order, from 1 on. */
export function chapter(
  id: string,
  nodes: Node[],
  { mode = 2, type = 0 }: ChapterOptions = {},
): ChapterDetail {
  let count = 0;
  const name = (list: Node[]) => {
    for (const node of list) {
      count++;
      node.s_id ??= `${id}-${count}`;
      const options = node.cmd_event?.argv.data;
      if (Array.isArray(options)) for (const option of options) name(option.sequence_list ?? []);
    }
  };
  name(nodes);
  return {
    chapter_id: id,
    data_ver: 1,
    chapter_type: type,
    chapter_expression: { s_id: mode },
    cmd_sequence_list: nodes as NodeEntry[],
  };
}

export function command(code: number, argv: CommandRecord['argv'] = {}): CommandRecord {
  return { code, argv };
}

export function node(main: CommandRecord | null, ...side: CommandRecord[]): Node {
  return { cmd_event: main, cmd_list: side };
}

/** The same node under an id of its own. */
export function named(s_id: string, entry: Node): Node {
  return { ...entry, s_id };
}

/** A line of dialogue. */
export function line(text: string, ...side: CommandRecord[]): Node {
  return node(command(ScriptCode.SHOW_TEXT, { text, role_id: '1', status: 1 }), ...side);
}

export function aside(text: string, ...side: CommandRecord[]): Node {
  return node(command(ScriptCode.SHOW_ASIDE, { text }), ...side);
}

/** A choice: what follows each option, by its title. */
export function choice(options: Record<string, Node[]>, ...side: CommandRecord[]): Node {
  const data = Object.entries(options).map(([title, sequence_list]) => ({
    title,
    conditions: [],
    sequence_list,
  }));
  return node(command(ScriptCode.SHOW_TEXT_DIFF, { data }), ...side);
}

export function when(conditions: object[], yes: Node[], no: Node[] = []): Node {
  return node(
    command(ScriptCode.COMPARE_IF, { data: [{ conditions, sequence_list: yes }, { sequence_list: no }] }),
  );
}

/** A loop that runs so many times, while conditions hold, or until a break. */
export function loop(rounds: number | object[] | 'endless', body: Node[]): Node {
  const option = { sequence_list: body };
  if (rounds === 'endless')
    return node(command(ScriptCode.WHILE_EVENT, { data: [{ conditionType: 0, ...option }] }));
  const kind =
    typeof rounds === 'number'
      ? { conditionType: 1, whileNum: { var_operate: { c_type: 5, c_value: rounds } } }
      : { conditionType: 2, conditions: rounds };
  return node(command(ScriptCode.WHILE_EVENT, { data: [{ ...kind, ...option }] }));
}

export function leaveLoop(): Node {
  return node(command(ScriptCode.BREAK_EVENT));
}

/** Adds to a number of the story. */
export function add(index: number, amount: number): CommandRecord {
  return command(ScriptCode.SET_VAR, {
    data: {
      type: 0,
      var_operate: { c_type: 1, c_value: index },
      var_operated: { c_type: 5, c_value: amount },
    },
  });
}

/** True when a number of the story equals a value. */
export function equals(index: number, value: number): object {
  return { type: 9, var_operate: { c_type: 1, c_value: index }, var_operated: { c_type: 5, c_value: value } };
}

/** A jump list; with `isFree` the reader chooses among its chapters. */
export function jumpTo(chapters: string[], more: Record<string, unknown> = {}): CommandRecord {
  const data = chapters.map(id => ({
    conditions: [],
    sequence_list: [command(ScriptCode.SWITCH_CHAPTER, { id })],
  }));
  return command(ScriptCode.SWITCH_CHAPTER_LIST, { data, ...more });
}
