import { baseDecode } from '../../../codec/base64';
import { XmlDocument, type XmlElement } from '../../engine/utils/xml';

/** A node of a layout. */
export interface LayoutNode {
  name: string;
  attribute: Record<string, string>;
  /** Absent when there are none; the root always has it. */
  children?: LayoutNode[];
}

type Fields = Record<string, unknown>;

const ID_CHARACTERS = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-$%&@+!';
const ID_LENGTH = 16;

const ENTITIES: Record<string, string> = {
  '&lt;': '<',
  '&gt;': '>',
  '&amp;': '&',
  '&#34;': '"',
  '&quot;': '"',
  '&#39;': "'",
};

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;
const isRecord = (value: unknown): value is Fields => isObject(value) && !Array.isArray(value);
const isPlain = (value: unknown) => typeof value === 'string' || typeof value === 'number';

/** The system package's toolbox: layouts, the keys in bound texts, and script values. */
export class Tools {
  // Layouts

  /** The nodes of a layout as system data store it; throws when the text is none. */
  static xmlBase64ToJSON(layout: string): LayoutNode {
    const document = Tools.stringToXml(decodeURIComponent(baseDecode(layout)));
    const [root] = document.getElementsByTagName(document.firstName);
    if (!root) throw new Error('the layout has no element');
    return { ...Tools.parseAttribuate(root), children: Tools.xmlToJSON(root) };
  }

  /** Reads the markup of layouts and of the menu and ending scenes. */
  static stringToXml(text: string): XmlDocument {
    return new XmlDocument(text.replace(/&gt;|&lt;/g, entity => (entity === '&gt;' ? '>' : '<')));
  }

  static xmlToJSON(element: XmlElement): LayoutNode[] {
    return element.childNodes.map(child => {
      const node = Tools.parseAttribuate(child);
      if (child.childNodes.length > 0) node.children = Tools.xmlToJSON(child);
      return node;
    });
  }

  /** An element's name and attributes. The ampersand comes last: behind it the letters of an entity are a text. */
  static parseAttribuate(element: XmlElement): LayoutNode {
    const attribute: Record<string, string> = {};
    for (const { name, value } of element.attributes) {
      attribute[name] = value.replaceAll('&quot;', '"').replaceAll('&#10;', '\n').replaceAll('&amp;', '&');
    }
    return { name: element.nodeName, attribute };
  }

  /** A text in which quotes, brackets and ampersands may stand as entities. */
  static htmlFilter(text: string): string {
    return text.replace(/&(?:lt|gt|amp|#34|quot|#39);/g, entity => ENTITIES[entity]);
  }

  /** The value that a text holds as JSON; the other one when it holds none. */
  static readJson<T>(text: unknown, fallback: T): T {
    if (typeof text !== 'string') return fallback;
    try {
      return (JSON.parse(text) as T) ?? fallback;
    } catch {
      return fallback;
    }
  }

  // Keys in bound texts, such as "#v{...}"

  /** The text with a value in the place of each key behind the mark, such as "#v{". */
  static fillKeys(text: string, mark: string, valueAt: (key: string) => string): string {
    let filled = '';
    let rest = 0;
    for (;;) {
      const start = text.indexOf(mark, rest);
      const end = start < 0 ? start : text.indexOf('}', start);
      if (end < 0) return filled + text.slice(rest);
      filled += text.slice(rest, start) + valueAt(text.slice(start + mark.length, end));
      rest = end + 1;
    }
  }

  /** What stands between the marks, each time up to the first end mark that is left. */
  static SplitBineStr(text: string, startMark: string, endMark: string): string[] {
    const pieces: string[] = [];
    let rest = text;
    while (true) {
      const start = rest.indexOf(startMark);
      const end = rest.indexOf(endMark);
      if (start < 0 || end < 0) return pieces;
      pieces.push(rest.slice(start + startMark.length, end));
      rest = rest.slice(end + 1);
    }
  }

  /** Like `SplitBineStr`, but a key that holds other keys comes out whole. */
  static SpecialSplitBineStr(text: string, startMark: string, endMark: string): string[] {
    const starts = Tools.getAllIndexOf(text, startMark);
    const ends = Tools.getAllIndexOf(text, endMark);
    if (starts.length === 0 || ends.length === 0) return [];
    const isSideBySide = starts.length > 1 && starts[1] > ends[0];
    const end = isSideBySide ? ends[0] : ends[ends.length - 1];
    const first = text.slice(starts[0] + startMark.length, end);
    return [first, ...Tools.SplitBineStr(text.slice(end + 1), startMark, endMark)];
  }

  static getAllIndexOf(text: string, mark: string): number[] {
    const places: number[] = [];
    for (let at = text.indexOf(mark); at >= 0; at = text.indexOf(mark, at + 1)) places.push(at);
    return places;
  }

  /** The numbers at the end of keys such as "root.list-12"; what isn't such a key is passed over. */
  static getIndexByKey(keys: unknown[]): number[] {
    const indexes: number[] = [];
    for (const key of keys) {
      const part = typeof key === 'string' ? key.split('.')[1] : undefined;
      if (part !== undefined) indexes.push(Number(part.split('-').at(-1)));
    }
    return indexes;
  }

  // Script values

  /** A random id for an open scene. */
  static passwords(length = ID_LENGTH): string {
    let id = '';
    while (id.length < length) id += ID_CHARACTERS[Math.floor(Math.random() * ID_CHARACTERS.length)];
    return id;
  }

  /** A value as the editor's log shows it. */
  static formatMessage(value: unknown, indent = 2, isTop = true): string {
    if (isTop && isPlain(value)) return String(value);
    if (Array.isArray(value)) {
      const lines = value.map(entry => {
        const text = isPlain(entry) ? String(entry) : Tools.formatMessage(entry, indent + 2, false);
        return `  ${text},\n`;
      });
      return `[\n${lines.join('')}]`;
    }
    if (!isRecord(value)) return '{\n}';
    const lines = Object.entries(value).map(([key, member]) => {
      const text = memberText(key, member, indent);
      return text === null ? '' : `${' '.repeat(indent)}${key} : ${text}\n`;
    });
    return `{\n${lines.join('')}${' '.repeat(indent - 2)}}`;
  }

  /** A copy in which no list or record is shared. */
  static depCopy<T>(value: T): T {
    return isObject(value) ? Tools.depFun(value) : value;
  }

  static depFun<T>(value: T): T {
    if (Array.isArray(value)) return value.map(Tools.depCopy) as T;
    if (!isRecord(value)) return value;
    return Object.fromEntries(
      Object.entries(value).map(([key, member]) => [key, Tools.depCopy(member)]),
    ) as T;
  }

  /** Stores a member of a save record, unless it says nothing. */
  static saveDataToObj(record: object, key: string, value: unknown): void {
    if (value === null || value === undefined) return;
    if (isObject(value) && Object.keys(value).length === 0) return;
    (record as Fields)[key] = value;
  }
}

/** What the log says of a record's member; null when it has no line. */
function memberText(key: string, member: unknown, indent: number): string | null {
  const wrapped = isRecord(member) ? member : {};
  if (wrapped.data !== null && wrapped.data !== undefined)
    return `${wrapped.data} // ${wrapped.annotation ?? ''}`;
  if (isPlain(member) || typeof member === 'boolean') return String(member);
  return isObject(member) && key === 'data' ? Tools.formatMessage(member, indent + 2, false) : null;
}
