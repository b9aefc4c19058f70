import { baseDecode } from '../../../../codec/base64';
import { Dictionary } from '../../../lib/Dictionary';
import { checkFile, soundEntries } from '../../utils/checkFile';
import { AnalysisCultivateRes } from './AnalysisCultivateRes';
import { checkPackage } from './checkPackage';
import type { ConstantLibrary, SystemPackageData } from './systemDocument';

const FILE = 'cultivate.bin';
const MATERIAL = 'material://';

/** The data of the system package, and the pictures that its scenes need. */
export class CultivateData {
  private static _instance?: CultivateData;
  /** Whether data, even empty, has been received. */
  isInit = false;
  private _data?: SystemPackageData;
  private readonly _storyPictures = new Dictionary<string[]>();
  private readonly _systemPictures = new Dictionary<string[]>();
  private _storyAnalysis?: AnalysisCultivateRes;
  /** The data whose pictures are known. */
  private _analysed?: SystemPackageData;

  static get instance(): CultivateData {
    CultivateData._instance ??= new CultivateData();
    return CultivateData._instance;
  }

  /** Takes a work's data as its own and writes plain resource keys into the constants. */
  initData(data?: Partial<SystemPackageData> | null): void {
    this.isInit = true;
    const isThere = data && checkFile(FILE, '', data, 'record') && Object.keys(data).length > 0;
    if (!isThere) {
      this._data = emptyData();
      return;
    }
    checkPackage(data);
    this.reAnalyConstRes(data.constant_lib, 'constant_lib');
    this.reAnalyConstRes(data.sys_constant_lib, 'sys_constant_lib');
    this._data = data as SystemPackageData;
  }

  /** Replaces each reference to material by the key under which the file map knows it. */
  reAnalyConstRes(libraries: unknown, place: string): void {
    if (!Array.isArray(libraries)) return;
    for (const { data } of soundEntries<ConstantLibrary>(FILE, place, libraries, { data: 'list' })) {
      for (const row of data) {
        for (const field of Object.values(row?.data ?? {})) {
          if (typeof field?.data !== 'string' || !field.data.includes(MATERIAL)) continue;
          field.data = resourceKey(field.data);
        }
      }
    }
  }

  getAllData(): SystemPackageData | undefined {
    return this._data;
  }

  getConstant_lib(): SystemPackageData['constant_lib'] | undefined {
    return this._data?.constant_lib;
  }

  getSysConstant_lib(): ConstantLibrary[] | undefined {
    return this._data?.sys_constant_lib;
  }

  /** The pictures that a scene, and the scenes that it can open, will show; absent when they aren't known. */
  getResBySceneId(sceneId: string | number, isSystem = false): string[] | undefined {
    this.analysisDataRes();
    return (isSystem ? this._systemPictures : this._storyPictures).getValue(sceneId);
  }

  /** Finds out which pictures each scene needs, the first time that somebody asks: most works have no scenes. */
  analysisDataRes(): void {
    const data = this._data;
    if (data === this._analysed) return;
    this._analysed = data;
    this._storyPictures.clear();
    this._systemPictures.clear();
    this._storyAnalysis = undefined;
    if (data?.scene_lib?.length) {
      this._storyAnalysis = new AnalysisCultivateRes();
      this._storyAnalysis.initData({
        sceneLib: data.scene_lib,
        xmlLib: data.xml_lib,
        funcLib: data.function_lib,
        constLib: data.constant_lib,
        resDir: this._storyPictures,
      });
      this._storyAnalysis.analysisDataRes();
    }
    if (data?.sys_scene_lib?.length) {
      const analysis = new AnalysisCultivateRes();
      analysis.initData({
        sceneLib: data.sys_scene_lib,
        xmlLib: data.sys_xml_lib,
        funcLib: data.sys_function_lib,
        constLib: data.sys_constant_lib,
        resDir: this._systemPictures,
      });
      analysis.analysisDataRes();
    }
  }

  /** The pictures in the constants at these paths. */
  getResFromConst(paths: string[]): string[] {
    this.analysisDataRes();
    const analysis = this._storyAnalysis;
    return analysis ? analysis.easyArr(analysis.getResFromConstArr(paths)) : [];
  }

  /** The next use starts without data. */
  dispose(): void {
    this._data = undefined;
    this._storyPictures.clear();
    this._systemPictures.clear();
    if (CultivateData._instance === this) CultivateData._instance = undefined;
  }
}

function emptyData(): SystemPackageData {
  return {
    constant_lib: {},
    scene_lib: [],
    xml_lib: {},
    function_lib: [],
    sys_constant_lib: [],
    sys_scene_lib: [],
    sys_xml_lib: {},
    sys_function_lib: [],
  };
}

/** The key of a material; for a role's picture "key||size||mood", as the system package takes it apart. */
function resourceKey(reference: string): string {
  const material = baseDecode(reference.replace(MATERIAL, ''));
  if (!material.includes('roleImg')) return material.split('!{')[0];
  const [key, settings = ''] = material.split('!');
  const fields = settings.match(/\{([^}]*)\}/)?.[1].split('|');
  if (!fields) return key;
  return [key, fields[2], fields.length === 4 ? fields[3] : 0].join('||');
}
