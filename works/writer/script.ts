import { AFTER_THE_LINE, ScriptCode, TELLING_CODES } from '../../codec/ScriptCode';
import type {
  CommandArguments,
  CommandRecord,
  NodeEntry,
} from '../../src/engine/corePack/createScript/chapterScript';
import { command } from './commands';
import { needText } from './needText';

/** A moment of the story: a line, a choice, a loop. It gets its id when the chapter is written out. */
export type Moment = Omit<NodeEntry, 's_id'> & { cmd_event: CommandRecord };

/**
 * What a chapter is told with. A text is narration. Changes of values, pictures and sounds belong to the moment that
 * follows them; a wait, a jump or a role's exit to the line before it. Parts that belong together can stand in a list.
 */
export type Part = SinglePart | readonly Part[];
/** Events of works in one file have an indent: this player knows none of them. */
export type SinglePart = string | ((Moment | CommandRecord) & { indent?: never });

const isList = (part: Part): part is readonly Part[] => Array.isArray(part);

/** Parts one after the other, without the lists in which they stand. */
export const singleParts = (part: Part): SinglePart[] => (isList(part) ? part.flatMap(singleParts) : [part]);

/** An option with what follows it, while the story is written. */
export interface Branch {
  sequence_list: Part;
  [field: string]: unknown;
}

const LINE = ScriptCode.SHOW_TEXT;
const JUMP = ScriptCode.SWITCH_CHAPTER_LIST;

/** How a chapter's parts become nodes. */
export interface Spelling {
  /** Names them in story order. */
  nextId(): string;
  /** Where a mode has the speakers that stand left, in the centre, right, and in the main character's box. */
  sides?: readonly number[];
}

/** Writes a chapter's parts out as the nodes of its script. */
export function toNodes(parts: Part, spelling: Spelling): NodeEntry[] {
  const nodes: NodeEntry[] = [];
  let waiting: CommandRecord[] = [];
  const add = (main: CommandRecord) => {
    const s_id = spelling.nextId();
    nodes.push({ s_id, i_id: s_id, cmd_event: spell(main, spelling), cmd_list: waiting });
    waiting = [];
  };
  for (const part of singleParts(parts)) {
    if (typeof part === 'string') add(narration(part));
    else if ('cmd_event' in part) add(part.cmd_event);
    else if (!AFTER_THE_LINE.includes(part.code)) waiting.push(part);
    else {
      const last = nodes.at(-1);
      if (waiting.length > 0 || !last || !mayCarryMore(last)) add(nothing());
      nodes.at(-1)!.cmd_list!.push(part);
    }
  }
  if (waiting.length > 0) add(nothing());
  return nodes;
}

/** Choices and loops lead on by themselves, and a line that makes a jump does nothing after it. */
function mayCarryMore({ cmd_event, cmd_list }: NodeEntry): boolean {
  return TELLING_CODES.has(cmd_event!.code) && !cmd_list!.some(({ code }) => code === JUMP);
}

/**
 * Players take a backslash for the beginning of a code, and `#h` for one that hides the whole text. A sign that carries an
 * invisible mark is nothing but a sign.
 */
export const plainSigns = (text: string) => needText(text).replace(/\\(?!\u034f)|#(?=h)/g, '$&\u034f');

/** The same for what may be a text. */
export const plainValue = <Value>(value: Value) => (typeof value === 'string' ? plainSigns(value) : value);

function spell(main: CommandRecord, spelling: Spelling): CommandRecord {
  const argv: CommandArguments = { ...main.argv, text: plainValue(main.argv.text) };
  const side = main.code === LINE ? spelling.sides?.[argv.status] : undefined;
  if (side !== undefined) argv.status = side;
  const branches: Branch[] | undefined = argv.data;
  if (!Array.isArray(branches)) return { ...main, argv };
  const data = branches.map(branch => ({
    ...branch,
    title: plainValue(branch.title),
    i_id: spelling.nextId(),
    sequence_list: toNodes(branch.sequence_list, spelling),
  }));
  return { ...main, argv: { ...argv, data } };
}

export const narration = (text: string): CommandRecord =>
  command(ScriptCode.SHOW_ASIDE, 'show_aside', { text: needText(text), text_pos: 2 });

/** An empty line, which only carries what happens beside it. */
const nothing = (): CommandRecord => ({
  ...command(ScriptCode.SHOW_TEXT, 'show_text'),
  cmd_type_ver: 'addtionEvent',
});
