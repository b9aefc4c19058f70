import { Dictionary } from '../../../lib/Dictionary';
import { type LayoutNode, Tools } from '../../../systemPack/tool/Tools';
import type { LifeScripts, SceneEntry, ShowcaseEntry } from './systemDocument';

/** What a layout shows. */
export interface LayoutPictures {
  /** The scripts of the showcases in it. */
  scripts: LifeScripts[];
  srcArr: string[];
  /** Whether it has a place for pictures, also for one whose address is found only at run time. */
  hasImg: boolean;
}

/** The attributes that hold a widget's pictures; only what stands directly in a layout's root counts. */
function pictureSources({ name, attribute }: LayoutNode): string[] | null {
  if (name === 'ImgView' || name === 'Button') return [attribute.src];
  if (name !== 'ProgressBar' || attribute.sourceType !== '0') return null;
  return [attribute.background, attribute.progress];
}

/** Finds the pictures in the layouts of system scenes, and in the showcases that these include. */
export class SceneUIParser {
  private readonly _scenes = new Dictionary<LayoutPictures>();
  private readonly _showcases = new Dictionary<LayoutPictures>();

  constructor(
    private readonly _sceneLib: SceneEntry[],
    private readonly _includeLib: ShowcaseEntry[],
  ) {}

  /** Reads the layout of one scene, or of all. */
  anlysis(sceneId?: string | number): void {
    for (const scene of this._sceneLib) {
      if (sceneId === undefined || String(scene.index) === String(sceneId)) this._readScene(scene);
    }
  }

  getSceneData(sceneId: string | number): LayoutPictures | undefined {
    return this._scenes.getValue(sceneId);
  }

  private _readScene({ index, scene_code }: SceneEntry): void {
    const nodes = readLayout(scene_code.ui?.content ?? '', `scene ${index}`);
    const found = picturesOf(nodes);
    const fromShowcases = new Set<string>();
    const included = new Set<string>();
    for (const { name, attribute } of nodes) {
      const id =
        name === 'Include' ? attribute.typeId : name === 'ListView' ? attribute.childItem : undefined;
      if (id === undefined || included.has(id)) continue;
      included.add(id);
      const showcase = this._readShowcase(id);
      for (const src of showcase.srcArr) fromShowcases.add(src);
      found.scripts.push(...showcase.scripts);
      found.hasImg ||= showcase.hasImg;
    }
    found.srcArr.push(...fromShowcases);
    this._scenes.insert(index, found);
  }

  private _readShowcase(id: string): LayoutPictures {
    const known = this._showcases.getValue(id);
    if (known) return known;
    const entry = this._includeLib.find(({ alias }) => String(alias) === id);
    if (!entry) console.warn(`有不存在的橱窗 ${id}`);
    const found = picturesOf(entry ? readLayout(entry.content, `showcase ${id}`) : []);
    if (entry?.scripts) found.scripts.push(entry.scripts);
    this._showcases.insert(id, found);
    return found;
  }
}

/** The nodes of a layout's root. One broken layout must not keep a work from starting: it shows nothing. */
function readLayout(content: string, owner: string): LayoutNode[] {
  try {
    return Tools.xmlBase64ToJSON(content).children!;
  } catch (error) {
    console.error(`cultivate.bin: the layout of ${owner} can't be read (${error})`);
    return [];
  }
}

function picturesOf(nodes: LayoutNode[]): LayoutPictures {
  const sources = nodes.map(pictureSources).filter(each => each !== null);
  // An address with a bound value is known only when the scene runs.
  const addresses = sources.flat().filter(src => src && !src.includes('{'));
  return { scripts: [], srcArr: [...new Set(addresses)], hasImg: sources.length > 0 };
}
