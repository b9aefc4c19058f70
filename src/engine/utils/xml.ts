/** Comments, end tags and start tags; all else is character data. An attribute's value may hold "<" and ">". */
const MARKUP =
  /<!--.*?-->|<\/([A-Za-z_-][\w-]*)\s*>|<([A-Za-z_-][\w-]*)((?:\s+[\w-]+=(?:"[^"]*"|'[^']*'))*)\s*(\/?)>/g;
const ATTRIBUTE = /([\w-]+)=(?:"([^"]*)"|'([^']*)')/g;

/** Elements whose names begin so never hold anything: what is written inside them follows them. */
const EMPTY = /^(?:area|base|br|col|command|embed|hr|img|input|link|meta|param|source)/i;

/** The name of the nodes that stand for character data. */
const TEXT_NODE = '#text';

export interface XmlAttribute {
  name: string;
  value: string;
}

/** An element, or a stretch of character data, whose text isn't kept. */
export class XmlElement {
  readonly childNodes: XmlElement[] = [];

  constructor(
    readonly nodeName: string,
    readonly attributes: readonly XmlAttribute[] = [],
  ) {}

  getAttribute(name: string): string | null {
    return this.attributes.find(attribute => attribute.name === name)?.value ?? null;
  }

  /** The child elements, without character data. */
  get elements(): XmlElement[] {
    return this.childNodes.filter(node => node.nodeName !== TEXT_NODE);
  }

  /** The elements below this one with exactly this name, parents before their children. */
  getElementsByTagName(name: string): XmlElement[] {
    return this.descendants(node => node.nodeName === name);
  }

  protected descendants(fits: (node: XmlElement) => boolean, found: XmlElement[] = []): XmlElement[] {
    for (const node of this.elements) {
      if (fits(node)) found.push(node);
      node.descendants(fits, found);
    }
    return found;
  }
}

/**
 * Reads the markup of layouts and scenes. It refuses nothing: what is no tag is character data, an end tag that
 * doesn't name the open element is passed over, and an element left open takes the rest of the text.
 */
export class XmlDocument extends XmlElement {
  /** The name behind the text's first "<"; empty when that is no element's. */
  readonly firstName: string;

  constructor(text: string) {
    super('#document');
    this.firstName = /<([\w-]*)/.exec(text)?.[1] ?? '';
    // Existing layouts rely on both: a value's line breaks are written as entities, and only one " = " is a slip.
    this._read(text.replace(/[\r\n]/g, '').replace(' = ', '='));
  }

  /** The elements whose names begin with this one, in any letter case. */
  override getElementsByTagName(name: string): XmlElement[] {
    const start = name.toLowerCase();
    return this.descendants(node => node.nodeName.toLowerCase().startsWith(start));
  }

  private _read(text: string): void {
    const open: XmlElement[] = [this];
    let textStart = 0;
    for (const tag of text.matchAll(MARKUP)) {
      const [whole, endName, name, attributes, isClosed] = tag;
      if (!endName && !name) continue;
      const parent = open[open.length - 1];
      if (tag.index > textStart) parent.childNodes.push(new XmlElement(TEXT_NODE));
      textStart = tag.index + whole.length;
      if (endName) {
        if (open.length > 1 && parent.nodeName === endName) open.pop();
        continue;
      }
      const element = new XmlElement(name, readAttributes(attributes));
      parent.childNodes.push(element);
      if (!isClosed && !EMPTY.test(name)) open.push(element);
    }
    if (textStart < text.length) open[open.length - 1].childNodes.push(new XmlElement(TEXT_NODE));
  }
}

function readAttributes(text: string): XmlAttribute[] {
  return Array.from(text.matchAll(ATTRIBUTE), ([, name, double, single]) => ({
    name,
    value: double ?? single,
  }));
}
