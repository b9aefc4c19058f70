import type { XmlDocument, XmlElement } from '../../../../utils/xml';

/** An element of a template or of a screen's root. */
export interface SceneNodeData {
  /** The widget's tag, or the name of the template. */
  nodeName: string;
  /** The tag as well; "templete" for a template itself, "scene" for a screen's root. */
  type: string;
  attributes: Record<string, string>;
  /** Names of scripts, between commas. */
  componentScript?: string;
  children?: SceneNodeData[];
  /** Templates only: the class that is built for it. */
  skinName?: string;
  /** Templates only: names of the values that a use passes in, between commas. */
  componentDataSource?: string;
}

/** A sprite sheet: the addresses of its picture and of its frame table. */
export interface SpriteSheetEntry {
  name: string | null;
  imgUrl: string | null;
  jsonUrl: string | null;
}

/** Data for scripts: a node for each child element, and the element's attributes. */
export type StaticDataNode = { attributes?: Record<string, string> } & { [child: string]: StaticDataNode };

/** A scene of the markup UI: its sprite sheets, its templates, its root and its data. */
export class NqSceneParser {
  readonly name: string;
  readonly spriteSheet: SpriteSheetEntry[];
  /** Templates by name: pages and the items of lists. */
  readonly components: Record<string, SceneNodeData>;
  readonly skin: Partial<SceneNodeData>;
  readonly STATIC_DATA: StaticDataNode;

  /** A section that the document lacks is reported and stays empty: the pages that need it don't open. */
  constructor(readonly dataSource: XmlDocument) {
    this.name = this._section('Nq')?.getAttribute('name') ?? '';
    const sheets = this._section('SpriteSheet')?.getElementsByTagName('dataSource') ?? [];
    this.spriteSheet = sheets.map(sheet => ({
      name: sheet.getAttribute('name'),
      imgUrl: sheet.getAttribute('imgUrl'),
      jsonUrl: sheet.getAttribute('jsonUrl'),
    }));
    const templates = this._section('Components')?.getElementsByTagName('templete') ?? [];
    this.components = Object.fromEntries(templates.map(readTemplate).map(each => [each.nodeName, each]));
    const root = this._section('Skin')?.elements[0];
    this.skin = root ? { ...readNode(root), type: 'scene' } : {};
    const data = this._section('staticData');
    this.STATIC_DATA = data ? readData(data) : ({} as StaticDataNode);
  }

  private _section(name: string): XmlElement | undefined {
    const [section] = this.dataSource.getElementsByTagName(name);
    if (!section) console.error(`the scene "${this.name ?? ''}" has no element ${name}`);
    return section;
  }
}

/** An attribute without a value counts as absent: the widget keeps its default. */
function attributesOf(element: XmlElement): Record<string, string> {
  const filled = element.attributes.filter(({ value }) => value);
  return Object.fromEntries(filled.map(({ name, value }) => [name, value]));
}

function readNode(element: XmlElement): SceneNodeData {
  const { componentScript, ...attributes } = attributesOf(element);
  const node: SceneNodeData = { nodeName: element.nodeName, type: element.nodeName, attributes };
  if (componentScript) node.componentScript = componentScript;
  const { elements } = element;
  if (elements.length > 0) node.children = elements.map(readNode);
  return node;
}

function readTemplate(element: XmlElement): SceneNodeData {
  const node = readNode(element);
  const { componentName, skinName, componentDataSource, ...attributes } = node.attributes;
  node.nodeName = componentName;
  node.attributes = attributes;
  if (skinName) node.skinName = skinName;
  if (componentDataSource) node.componentDataSource = componentDataSource;
  return node;
}

function readData(element: XmlElement): StaticDataNode {
  const children = element.elements.map(child => [child.nodeName, readData(child)]);
  const node = Object.fromEntries(children) as StaticDataNode;
  if (element.attributes.length > 0) Object.assign(node, { attributes: attributesOf(element) });
  return node;
}
