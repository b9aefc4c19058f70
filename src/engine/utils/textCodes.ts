import type { PreviewValues } from '../corePack/data/BaseDataStore';
import { DataStore } from '../corePack/data/DataStore';
import { textOf } from '../corePack/data/storyValues';
import { TextRoom } from './TextRoom';
import { tellAuthor } from './tellAuthor';

/*
 * Authors write codes into their texts. "#V[3]" and its like stand for story values and are replaced before a line is
 * shown; others ("#S[xl]", "#W[2]", "#=") tell the rich text how to show it, and are taken out where plain text is
 * wanted.
 */

/** Where texts find their values. Without a way to those that have a path, the story's own count. */
export interface TextValues {
  getValue(kind: keyof PreviewValues, key: number): unknown;
  getVal?(path: string): unknown;
}

/** Codes of numbers, each kind settled before the next. */
const NUMBER_CODES = [
  [/#v\[(\d+)\]/i, DataStore.VAR],
  [/#x\[(\d+)\]/i, DataStore.PLUS_VAR],
  [/#sys\[(\d+)\]/i, DataStore.SYS_VAR],
] as const;
const TERM_CODES = /#t\[(\d+)\]/g;
const LIBRARY_CODE = /#q\[(\d+)\]/i;
const PATH_CODES = /#v\{.*?\}/g;

/** Wait, size, colour, alignment, underline and bold. */
const SHOW_CODES =
  /#(?:w\[\d+(?:\.\d+)?\]|s\[(?:xxs|xs|s|m|l|xl|xxl)\]|c\[\d+,\d+,\d+\]|p\[[lcr]\]|[ub]\[(?:on|off)\])/gi;
const BARE_CODES = /#[=>]/g;

/** Texts that name each other would be replaced for ever. */
const MOST_PASSES = 500;

/** What authors hear of a text that holds more than it may; they find it by its beginning. */
const roomOf = (text: string, most?: number) =>
  new TextRoom(
    () => tellAuthor(`the values of a text are too long to be shown: "${text.slice(0, 50)}"`),
    most,
  );

/**
 * The text with story values in the place of their codes, those in inserted texts included. They bring along so many
 * characters at most; without a number, what can be shown.
 */
export function replaceVTX(text: string, values?: TextValues | null, needTrim = true, most?: number): string {
  if (!text?.includes('#')) return needTrim ? text?.trimEnd() : text;
  const store = values ?? DataStore.instance;
  const room = roomOf(text, most);
  let settled = text;
  let before: string;
  let passes = 0;
  do {
    before = needTrim ? settled.trimEnd() : settled;
    settled = replaceOnce(before, store, room);
    passes++;
  } while (settled !== before && passes < MOST_PASSES);
  // A value found by its path may hold such codes itself: each pass stands for one more level of them.
  do {
    before = settled;
    settled = fetchCurculate(before, store, room);
    passes--;
  } while (settled !== before && passes > 0);
  return settled;
}

/** Replaces one code of a number, or else all terms, and beside that one text of the library. */
function replaceOnce(text: string, store: TextValues, room: TextRoom): string {
  const number = NUMBER_CODES.find(([code]) => code.test(text));
  const replaced = number
    ? text.replace(number[0], (_code, index) => room.take(textOf(store.getValue(number[1], Number(index)))))
    : text.replace(TERM_CODES, (_code, index) => room.take(termCode(Number(index))));
  if (!LIBRARY_CODE.test(text)) return replaced;
  return replaced.replace(LIBRARY_CODE, (_code, index) =>
    room.take(textOf(store.getValue(DataStore.QUERYSTR, Number(index)))),
  );
}

/** A term as the rich text reads it. Terms have no earlier moment: save forms come without them. */
function termCode(index: number): string {
  const { term_name } = DataStore.instance.getValue(DataStore.TERM, index);
  return `#t${JSON.stringify([{ text: term_name, url: '', index }])}`;
}

/** Replaces each "#v{path}" by its value. */
export function fetchCurculate(text: string, values?: TextValues, room = roomOf(text)): string {
  const codes = text?.match(PATH_CODES);
  if (!codes) return text ?? '';
  const store = values?.getVal ? values : DataStore.instance;
  return replaceCurculate(
    text,
    codes.map(key => ({ key, value: room.take(textOf(store.getVal!(key.slice(3, -1).trim()))) })),
  );
}

/** Puts each value in the place of the first code that reads like its key. */
export function replaceCurculate(text: string, values: { key: string; value: unknown }[]): string {
  return values.reduce((replaced, { key, value }) => replaced.replace(key, () => textOf(value)), text);
}

/** The text without the codes that tell how to show it. */
export function filterVTX(text: string): string {
  return text?.replace(SHOW_CODES, '').replace('#&gt;', '').replace(BARE_CODES, '');
}

/** The plain text: no codes but those of kept values and system values, and terms as their names. */
export function filterAllVTX(text: string): string {
  if (!text) return text;
  const plain = text.replace(/#[vq]\[\d+\]/gi, '').replace(SHOW_CODES, '');
  return filterTerm(plain)
    .replace('#&gt;', '')
    .replace(/#[=h>]/gi, '');
}

/** The text with the names of its terms in the place of their records. */
export function filterTerm(text: string): string {
  let plain = text;
  for (;;) {
    const [code, record] = plain.match(/#t\[(.+?\})\]/i) ?? [];
    if (!code) return plain;
    const name = termName(record);
    if (name === undefined) {
      console.error('词条过滤报错 Utils.filterTerm');
      return plain;
    }
    plain = plain.replace(code, () => name);
    console.log(`替换后的文本 ${plain}`);
  }
}

/** The text in a term's record; absent when the record can't be read. */
function termName(record: string): string | undefined {
  try {
    return textOf((JSON.parse(record) as { text?: string }).text);
  } catch {
    return undefined;
  }
}

/** The text without any code in brackets, terms as their names; nothing of a text with a hidden part. */
export function replaceEffectText(text?: string | null): string {
  if (!text || text.includes('#h')) return '';
  return text
    .replace(BARE_CODES, '')
    .replace(/#t\[(\{.*?\})\]|#\S\[.*?\]/g, (_code, record?: string) => (record && termName(record)) ?? '');
}

/** How wide a text is drawn, in halves of a wide character; a caret stands for a wide one. */
export function getStrRealLength(text?: string | null): number {
  let length = 0;
  for (let at = 0; at < (text?.length ?? 0); at++) {
    length += text!.charCodeAt(at) > 127 || text![at] === '^' ? 2 : 1;
  }
  return length;
}
