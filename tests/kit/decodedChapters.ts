import { ScriptCode } from '../../codec/ScriptCode';
import type {
  ChapterDetail,
  CommandArguments,
  CommandRecord,
  NodeEntry,
} from '../../src/engine/corePack/createScript/chapterScript';
import { GloablData } from '../../src/engine/decodeChapterData/GloablData';
import { registerDecoders } from '../../src/engine/decodeChapterData/registerDecoders';
import { fakeUpper } from './fakeUpper';

/** Chapters for tests, a word or two for each node. */

export const command = (code: number, argv: CommandArguments = {}): CommandRecord => ({ code, argv });

export function node(sid: string, main: CommandRecord | null, ...side: CommandRecord[]): NodeEntry {
  return { s_id: sid, cmd_event: main, cmd_list: side };
}

/** A line that says the node's id. */
export function line(sid: string, ...side: CommandRecord[]): NodeEntry {
  return node(sid, command(ScriptCode.SHOW_TEXT, { text: sid, role_id: 'anna', status: 0 }), ...side);
}

export const lines = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, at) => line(`${prefix}${at + 1}`));

export function branch(code: number, sid: string, ...options: NodeEntry[][]): NodeEntry {
  return node(sid, command(code, { data: options.map(sequence_list => ({ sequence_list })) }));
}

export const choice = (sid: string, ...options: NodeEntry[][]) =>
  branch(ScriptCode.SHOW_TEXT_DIFF, sid, ...options);

export const loop = (sid: string, ...body: NodeEntry[]) => branch(ScriptCode.WHILE_EVENT, sid, body);

export const breakOut = (sid: string) => node(sid, command(ScriptCode.BREAK_EVENT));

export const background = (id: string) => command(ScriptCode.CHANGE_BG, { res_id: id });

export const music = (id: string, track_id?: number) =>
  command(ScriptCode.PLAY_BGM_VL, { res_id: id, track_id });

export const image = (id: string, type = 0) => command(ScriptCode.ADD_IMAGE, { id, type });

export const jumpList = (chapters: string[], options: CommandArguments = {}) =>
  command(ScriptCode.SWITCH_CHAPTER_LIST, {
    ...options,
    data: chapters.map(id => ({ sequence_list: [command(ScriptCode.SWITCH_CHAPTER, { id })] })),
  });

export function chapter(
  chapter_id: string,
  mode: number,
  nodes: NodeEntry[],
  chapter_type = 1,
): ChapterDetail {
  return { chapter_id, chapter_type, chapter_expression: { s_id: mode }, cmd_sequence_list: nodes };
}

/** A story of these chapters with an empty path, all of them at hand. */
export function openStory(...chapters: ChapterDetail[]): GloablData {
  registerDecoders();
  const infoOf = (chapterId?: string | null) => {
    const detail = chapters.find(each => each.chapter_id === chapterId);
    return detail && { chapterType: detail.chapter_type, expressionId: detail.chapter_expression.s_id };
  };
  fakeUpper({ chapterInfoList: { getChapterInfo: infoOf, getChapterEventData: () => [] } });
  const store = GloablData.instance;
  store.rebackTitle();
  store.chapterDetailDic.clear();
  for (const detail of chapters) store.addDetailForDic(detail);
  return store;
}
