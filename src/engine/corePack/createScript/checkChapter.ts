import { BRANCH_CODES, JUMP_CODES, ScriptCode } from '../../../../codec/ScriptCode';
import { checkFile, type NeededFields, soundEntries } from '../../utils/checkFile';
import type { ChapterDetail, CommandArguments, CommandRecord, NodeEntry } from './chapterScript';

/** A change of a value names what is changed and by what. All other commands, those for lists too, do without any argument. */
const CHANGE: NeededFields = { data: { var_operate: 'record', var_operated: 'record' } };
const CHANGE_CODES: ReadonlySet<number> = new Set([
  ScriptCode.SET_VAR,
  ScriptCode.SET_STRING,
  ScriptCode.SET_MONEY,
]);

/** What they decide by stands with their first option. */
const DECIDING_CODES: ReadonlySet<number> = new Set([ScriptCode.COMPARE_IF, ScriptCode.WHILE_EVENT]);

/**
 * Leaves out of a chapter's script what can't be played, and names it in the log: a slip costs the reader a line, not
 * the chapter. Ids are texts from here on, whatever the file has.
 */
export function checkChapter(id: string, detail: ChapterDetail): ChapterDetail {
  const file = `chapter_${id}.bin`;
  detail.chapter_id = String(detail.chapter_id || id);
  for (const list of ['cmd_sequence_list', 'cmd_sequence_list_history'] as const) {
    detail[list] = soundEntries(file, list, detail[list], checkNode);
  }
  return detail;
}

function checkNode(file: string, place: string, node: NodeEntry): boolean {
  if (!checkFile(file, place, node, { s_id: 'id' })) return false;
  node.s_id = String(node.s_id);
  const { cmd_event, cmd_list } = node;
  if (cmd_event && !checkMain(file, `${place}.cmd_event`, cmd_event)) node.cmd_event = null;
  if (cmd_list) node.cmd_list = soundEntries(file, `${place}.cmd_list`, cmd_list, checkCommand);
  return true;
}

function checkMain(file: string, place: string, command: CommandRecord): boolean {
  if (!checkCommand(file, place, command)) return false;
  const { text } = command.argv;
  if (text !== undefined && !checkFile(file, `${place}.argv.text`, text, 'text')) return false;
  if (!BRANCH_CODES.has(command.code)) return true;
  const options = command.argv.data;
  const list = `${place}.argv.data`;
  if (!checkFile(file, list, options, 'list')) return false;
  if (DECIDING_CODES.has(command.code) && !checkFile(file, `${list}.0`, options[0], 'record')) return false;
  for (const [at, option] of options.entries()) {
    if (!checkFile(file, `${list}.${at}`, option, 'record')) return false;
    spellText(option, 'title');
    option.sequence_list = soundEntries(file, `${list}.${at}.sequence_list`, option.sequence_list, checkNode);
  }
  return true;
}

function checkCommand(file: string, place: string, command: CommandRecord): boolean {
  if (!checkFile(file, place, command, { code: 'number' })) return false;
  command.argv ??= {};
  leaveOutNulls(command.argv);
  spellText(command.argv, 'text');
  spellIds(command);
  return !CHANGE_CODES.has(command.code) || checkFile(file, `${place}.argv`, command.argv, CHANGE);
}

/** The authoring tool writes null for an argument that the author has left out. */
function leaveOutNulls(argv: CommandArguments): void {
  for (const name in argv) if (argv[name] === null) delete argv[name];
}

/** A text of digits comes as a number from some tools. */
function spellText(record: Record<string, unknown>, name: string): void {
  if (typeof record[name] === 'number') record[name] = String(record[name]);
}

function spellIds({ code, argv }: CommandRecord): void {
  const { id, role_id, image_bean_id, data } = argv;
  if (role_id !== undefined) argv.role_id = String(role_id);
  // 0 stands for none.
  if (image_bean_id) argv.image_bean_id = String(image_bean_id);
  // That of a chapter.
  if (JUMP_CODES.has(code) && id !== undefined) argv.id = String(id);
  if (code !== ScriptCode.SWITCH_CHAPTER_LIST || !Array.isArray(data)) return;
  for (const target of data) for (const jump of target?.sequence_list ?? []) if (jump?.argv) spellIds(jump);
}
