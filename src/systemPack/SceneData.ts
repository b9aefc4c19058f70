import type {
  FunctionEntry,
  LayoutLibrary,
  SceneEntry,
  ShowcaseEntry,
  SystemPackageData,
} from '../engine/corePack/file/systemDocument';
import { AuthorLog } from './tool/error/AuthorLog';
import { type LayoutNode, Tools } from './tool/Tools';

/** A showcase's layout together with the showcase itself. */
export interface ShowcaseLayout extends LayoutNode {
  otherData: ShowcaseEntry;
}

const isSame = (one: unknown, other: unknown) => String(one) === String(other);

/** The scenes, functions, constants and showcases of the work. */
export class SceneData {
  /** 1 detail page, 2 preview page, where authors see what is wrong, 3 editor. */
  static plat = 0;
  private static _sceneData?: SystemPackageData;
  private static _platform = 0;
  private static _isSys = 0;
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

  /** 0 reading platform, 1 game platform; only a platform that is named changes it. */
  static get inter_plat(): number {
    return SceneData._platform;
  }

  static set inter_plat(platform: number | undefined) {
    if (platform) SceneData._platform = platform;
  }

  /** With 1 all that is looked up comes from the system's own libraries, else from the work's. */
  static get isSys(): number {
    return SceneData._isSys;
  }

  static set isSys(isSys: number | undefined) {
    SceneData._isSys = isSys ?? 0;
  }

  /** `isSys` picks the library; without it the switch does. */
  static getSceneDataByIndex(code: string | number, isSys = SceneData.isSys): SceneEntry | undefined {
    const data = SceneData.sceneData;
    const scenes = isSys === 1 ? data?.sys_scene_lib : data?.scene_lib;
    return scenes?.find(({ index }) => isSame(index, code));
  }

  static getFunctionById(id: string | number): FunctionEntry | undefined {
    return SceneData._pick('function_lib')?.find(({ func_index }) => isSame(func_index, id));
  }

  static getConstantData(): SystemPackageData['constant_lib'] | undefined {
    return SceneData._pick('constant_lib');
  }

  static getXmlLib(): LayoutLibrary | undefined {
    return SceneData._pick('xml_lib');
  }

  static getItemLayoutByAlias(alias: string): ShowcaseEntry | undefined {
    return SceneData.getXmlLib()?.include_layout?.find(entry => isSame(entry.alias, alias));
  }

  static replaceInclude(include: LayoutNode): LayoutNode | undefined {
    return SceneData.getIncludeXml(include);
  }

  /** The layout that a placement names, with the placement's attributes over its own. */
  static getIncludeXml({ attribute }: LayoutNode): LayoutNode | undefined {
    const entry = SceneData.getItemLayoutByAlias(attribute.typeId);
    const layout = entry && SceneData.getIncludeJSON(entry.alias, entry.content);
    if (!layout) return undefined;
    const { w, h, ...placed } = attribute;
    // An empty size stands for the showcase's own.
    const size = { ...(w ? { w } : null), ...(h ? { h } : null) };
    return { ...layout, attribute: { ...layout.attribute, ...placed, ...size } };
  }

  /** Every placement shares the nodes below the root: nobody may change them. */
  static getIncludeJSON(alias: string, content: string): LayoutNode | undefined {
    const known = SceneData.isSys === 1 ? undefined : SceneData._layouts.get(alias);
    const layout = known ?? readLayout(alias, content);
    if (layout && SceneData.isSys !== 1) SceneData._layouts.set(alias, layout);
    return layout;
  }

  /** A layout for the rows of a list, read anew, since the list changes its root. */
  static getLayoutNode(alias: string): ShowcaseLayout | undefined {
    const otherData = SceneData.getItemLayoutByAlias(alias);
    const layout = otherData && readLayout(alias, otherData.content);
    return layout && { ...layout, otherData };
  }

  private static _pick<K extends 'function_lib' | 'constant_lib' | 'xml_lib'>(
    library: K,
  ): SystemPackageData[K] | undefined {
    const data = SceneData.sceneData;
    return SceneData.isSys === 1 ? (data?.[`sys_${library}`] as SystemPackageData[K]) : data?.[library];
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
