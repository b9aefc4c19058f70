import type {
  FunctionEntry,
  LayoutLibrary,
  SceneEntry,
  ShowcaseEntry,
  SystemPackageData,
} from '../engine/corePack/file/systemDocument';
import type { SceneFlag } from '../engine/sal/SYSInterface';
import { AuthorLog } from './tool/error/AuthorLog';
import { type LayoutNode, Tools } from './tool/Tools';

/** A showcase's layout together with the showcase itself. */
export interface ShowcaseLayout extends LayoutNode {
  otherData: ShowcaseEntry;
}

/** The platform's pages on which works are shown. */
export const PageKind = { DETAIL: 1, PREVIEW: 2, EDITOR: 3 } as const;

/** 1, or true, stands for a shop of the system's. */
const isShop = (isSys?: SceneFlag) => Number(isSys) === 1;
const isSame = (one: unknown, other: unknown) => String(one) === String(other);

/** The scenes, functions, constants and showcases of the work. */
export class SceneData {
  /** One of `PageKind`. */
  static plat = 0;
  private static _sceneData?: SystemPackageData;
  private static _platform = 0;
  /** Layouts of the work's own showcases, by their names. */
  private static _layouts = new Map<string, LayoutNode>();

  static get sceneData(): SystemPackageData | undefined {
    return SceneData._sceneData;
  }

  /** What was read of an earlier work goes with it. */
  static set sceneData(data: SystemPackageData | undefined) {
    SceneData._sceneData = data;
    SceneData._layouts = new Map();
  }

  /** Whether this is the page on which authors see their messages and logs, and what is wrong. */
  static get isPreview(): boolean {
    return SceneData.plat === PageKind.PREVIEW;
  }

  /** 0 reading platform, 1 game platform; only a platform that is named changes it. */
  static get inter_plat(): number {
    return SceneData._platform;
  }

  static set inter_plat(platform: number | undefined) {
    if (platform) SceneData._platform = platform;
  }

  // Each look-up goes by the kind of the scene that asks: shops have libraries of their own.

  static getSceneDataByIndex(code: string | number, isSys?: SceneFlag): SceneEntry | undefined {
    const data = SceneData.sceneData;
    const scenes = isShop(isSys) ? data?.sys_scene_lib : data?.scene_lib;
    return scenes?.find(({ index }) => isSame(index, code));
  }

  static getFunctionById(id: string | number, isSys?: SceneFlag): FunctionEntry | undefined {
    return SceneData._pick('function_lib', isSys)?.find(({ func_index }) => isSame(func_index, id));
  }

  static getConstantData(isSys?: SceneFlag): SystemPackageData['constant_lib'] | undefined {
    return SceneData._pick('constant_lib', isSys);
  }

  static getXmlLib(isSys?: SceneFlag): LayoutLibrary | undefined {
    return SceneData._pick('xml_lib', isSys);
  }

  static getItemLayoutByAlias(alias: string, isSys?: SceneFlag): ShowcaseEntry | undefined {
    return SceneData.getXmlLib(isSys)?.include_layout?.find(entry => isSame(entry.alias, alias));
  }

  /** The layout that a placement names, with the placement's attributes over its own. */
  static getIncludeXml({ attribute }: LayoutNode, isSys?: SceneFlag): LayoutNode | undefined {
    const entry = SceneData.getItemLayoutByAlias(attribute.typeId, isSys);
    const layout = entry && SceneData.getIncludeJSON(entry.alias, entry.content, isSys);
    if (!layout) return undefined;
    const { w, h, ...placed } = attribute;
    // An empty size stands for the showcase's own.
    const size = { ...(w ? { w } : null), ...(h ? { h } : null) };
    return { ...layout, attribute: { ...layout.attribute, ...placed, ...size } };
  }

  /** Every placement shares the nodes below the root: nobody may change them. */
  static getIncludeJSON(alias: string, content: string, isSys?: SceneFlag): LayoutNode | undefined {
    const known = isShop(isSys) ? undefined : SceneData._layouts.get(alias);
    const layout = known ?? readLayout(alias, content);
    if (layout && !isShop(isSys)) SceneData._layouts.set(alias, layout);
    return layout;
  }

  /** A layout for the rows of a list, read anew, since the list changes its root. */
  static getLayoutNode(alias: string, isSys?: SceneFlag): ShowcaseLayout | undefined {
    const otherData = SceneData.getItemLayoutByAlias(alias, isSys);
    const layout = otherData && readLayout(alias, otherData.content);
    return layout && { ...layout, otherData };
  }

  private static _pick<K extends 'function_lib' | 'constant_lib' | 'xml_lib'>(
    library: K,
    isSys?: SceneFlag,
  ): SystemPackageData[K] | undefined {
    const data = SceneData.sceneData;
    return isShop(isSys) ? (data?.[`sys_${library}`] as SystemPackageData[K]) : data?.[library];
  }
}

/** One that can't be read counts as missing. */
function readLayout(alias: string, content: string): LayoutNode | undefined {
  try {
    return Tools.xmlBase64ToJSON(content);
  } catch (error) {
    AuthorLog.tell(`cultivate.bin: the layout of showcase "${alias}" can't be read:`, error);
    return undefined;
  }
}
