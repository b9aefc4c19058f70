import { HTTPURL } from '../../config/HTTPURL';
import { GloablData } from '../../decodeChapterData/GloablData';
import { WindowStatic } from '../../root/WindowStatic';
import { NqCommon } from '../../sal/NqCommon';
import { quietLog } from '../../sal/quietLog';
import { wallTime } from '../../sal/wallTime';
import { upper } from '../../upper';
import { checkFile, type NeededFields, soundEntries } from '../../utils/checkFile';
import { findLast } from '../../utils/lists';
import { getQueryString } from '../../utils/misc';
import { NetworkMgr } from '../../utils/NetworkMgr';
import { asyncRequest } from '../../utils/request';
import { ScriptDataMgr } from '../createScript/ScriptDataMgr';
import { DataStore } from '../data/DataStore';
import { ProjectMgr } from '../data/ProjectMgr';
import { NqModel } from '../NqModel';
import { TurnedScreen } from '../TurnedScreen';
import { ChapterInfoList } from './ChapterInfoList';
import { ChapterStart } from './ChapterStart';
import { CultivateData } from './CultivateData';
import { cms47 } from './cms47';
import { FileMap } from './FileMap';
import { GeneralConfig } from './GeneralConfig';
import { LivePreview } from './livePreview';
import { askAfterFailure, brokenFile } from './loadFailure';
import { RoleList } from './RoleList';
import type { SystemPackageData } from './systemDocument';
import { UIData } from './UIData';
import { getEndingUIData, getRequestCommonUI, getRequestPlayUI, untilThere } from './uiDescriptions';
import { NEEDED_OF_BAR, type ValueBarRecord } from './valueBarRecord';
import {
  type DesktopSettings,
  NEEDED_OF_WORK,
  type ValueBarPresets,
  type WorkInfoFile,
  type WorkPlay,
} from './workInfo';

const WORK_INFO = 'workinfo.bin';
const SYSTEM_FILE = 'cultivate.bin';
/** What the system package runs in where an app or a page previews a work. */
const CLIENT_PREVIEW = 2;
/** Of a value bar: the record is the bar itself, no preset. */
const OWN_BAR = -1;
/** What the network indicator knows the system package's data by. */
const SYSTEM_DATA = 'loadCultivate';

/** Loads a work and tells it from where the reader left it, or from its start. */
export class LoadWorkFile extends ChapterStart {
  private static _instance?: LoadWorkFile;
  readonly livePreview = new LivePreview(this);
  private _knowsSwitches = false;
  private _isDisposed = false;

  static get instance(): LoadWorkFile {
    if (!LoadWorkFile._instance) {
      LoadWorkFile._instance = new LoadWorkFile();
      upper.loadWorkFile = LoadWorkFile._instance;
      quietLog();
    }
    return LoadWorkFile._instance;
  }

  /** Follows the story's chapter changes, and the editor. */
  override init(): void {
    super.init();
    this.livePreview.init();
  }

  /** The next use starts with a fresh loader. */
  dispose(): void {
    this._isDisposed = true;
    this.livePreview.dispose();
    UIData.looks.clear();
    if (LoadWorkFile._instance !== this) return;
    LoadWorkFile._instance = undefined;
    upper.loadWorkFile = undefined;
  }

  /** Reads from the start data what must be known before the stage is built. */
  readStartSwitches(): void {
    if (getQueryString('isRecord') === 'true') {
      NqCommon.model = NqModel.RECORD;
      upper.videoMgr?.init();
    }
    if (!getQueryString('isWideScreen')) return;
    NqCommon.isSpecialShowShowUI = true;
    // The sizes of chats follow from it.
    WindowStatic.initWH();
  }

  /**
   * Loads the work and starts it: where the reader left it, else in the given chapter, at the given node and option,
   * else in the work's first. A preview begins at the given place in any case. When something can't be loaded, the
   * reader is asked whether to try again.
   */
  async start(chapterId?: string, sid = '', selectIndex = -1): Promise<void> {
    if (chapterId) this.firstChapterId = chapterId;
    this.startSId = sid;
    this.startSelectIndex = selectIndex;
    try {
      await this._fillTables();
      for (const chapterId of await this._findFirstNeeded()) this.fetchAhead(chapterId);
      // The first chapter begins with it.
      void upper.rolesCardView?.initJSON();
      await Promise.all([fetchChildChapters(), this.loadSyncData()]);
    } catch (error) {
      if (this._isDisposed) return;
      const again = () => void this.start(chapterId, sid, selectIndex);
      askAfterFailure('作品加载失败,', error, again, undefined, getWorkFiles);
      return;
    }
    if (this._isDisposed) return;
    const stage = upper.coreMgrFun;
    stage.initAutoEndChapter();
    if (!this._isSentElsewhere && (await stage.checkAutoLoadData())) stage.preloadSystemScene();
    else await this.getChapterDataById(this._firstChapter);
  }

  /** Loads the work's files and its child chapters. */
  async loadAsyncData(): Promise<void> {
    await this._fillTables();
    await fetchChildChapters();
  }

  /** Loads the work's files side by side and fills the tables from them. */
  private async _fillTables(): Promise<void> {
    const [work, values, roles, files, chapters, systemData] = await getWorkFiles();
    this._stayHere();
    if (!this._knowsSwitches) void ScriptDataMgr.getFunSwichFile();
    this._knowsSwitches = true;
    await this.setWrokInfoData(work);
    this._stayHere();

    // Each of these reads what those before it have filled.
    CultivateData.instance.initData(systemData);
    upper.coreMgrFun.initSceneView();
    DataStore.instance.init(values);
    RoleList.instance.init(roles);
    FileMap.instance.init(files);
    ChapterInfoList.instance.init(chapters);
    GeneralConfig.instance.initData(cms47);
    if (work.pc_desktop_data) applyDesktopSettings(work.pc_desktop_data);
  }

  /** Takes over what a work says of itself. */
  async setWrokInfoData(work: WorkInfoFile): Promise<void> {
    const { works_uistyle, works_play } = work.works_template_info ?? {};
    takePlace(work);
    ProjectMgr.projectName = work.work_name;
    ProjectMgr.dataVer = work.data_ver;
    UIData.style_id = Number(works_uistyle?.s_id) || 1;
    if (!works_play) return;
    ProjectMgr.workPlaySid = works_play.s_id;
    UIData.play_id = works_play.s_id;
    await this._chooseValueBar(works_play);
  }

  /** Takes a preset of the platform as the work's value bar. */
  async getProgressData(index: number): Promise<void> {
    const url = `${HTTPURL.PROGRESS_DEFAULT_DATA}?version=${wallTime()}`;
    const [, presets] = await asyncRequest(url, 'get', 'json');
    if (this._isDisposed) return;
    const bars = ((presets as ValueBarPresets)?.section_data ?? []).flatMap(group => group.section ?? []);
    const bar = findLast(bars, each => each.often_index === index);
    if (!bar) {
      console.error(`${WORK_INFO}: the platform has no value bar ${index}`);
      return;
    }
    useValueBar(bar);
    upper.coreMgrFun.initProgress();
  }

  /** Loads the looks that every chapter shares. Nobody waits for those of endings, or of a value bar that isn't there. */
  async loadSyncData(): Promise<void> {
    const hasBar = upper.dataProgressMgr?.isOpenPlay;
    const looks = Promise.all([hasBar && getRequestPlayUI(), getRequestCommonUI()]);
    // Browsers ask for few files at a time: what can wait comes last.
    void untilThere(getEndingUIData);
    await looks;
  }

  /** Calls back once the system package has its data. */
  loadCultivateData(callback: () => void): void {
    if (CultivateData.instance.isInit) {
      callback();
      return;
    }
    const { instance } = NetworkMgr;
    instance.sendSlowNetWork(SYSTEM_DATA, 1);
    getSystemData().then(
      data => {
        instance.sendSlowNetWork(SYSTEM_DATA, 0);
        if (this._isDisposed) return;
        CultivateData.instance.initData(data);
        upper.coreMgrFun.initSceneView();
        callback();
      },
      error => {
        instance.sendSlowNetWork(SYSTEM_DATA, 0);
        if (this._isDisposed) return;
        const again = () => this.loadCultivateData(callback);
        askAfterFailure('场景加载失败,', error, again, undefined, getSystemData);
      },
    );
  }

  /** A preview shows the place that it's opened for, each time. Who is there already stays when his screen is turned. */
  private get _isSentElsewhere(): boolean {
    const isNamed = Boolean(this.firstChapterId || this.startSId);
    return isNamed && ScriptDataMgr.SYS_PLAT === CLIENT_PREVIEW && !TurnedScreen.place;
  }

  /** The chapters that it takes until the reader goes on or begins. */
  private async _findFirstNeeded(): Promise<(string | undefined)[]> {
    const saved = this._isSentElsewhere ? [] : await upper.saveLoad.findChaptersToGoOn(TurnedScreen.place);
    this._stayHere();
    return saved.length > 0 ? saved : [this._firstChapter];
  }

  private get _firstChapter(): string | undefined {
    return this.firstChapterId || ChapterInfoList.instance.startChapterId;
  }

  /** Fails once the page has gone on to another work: what comes now isn't for its tables. */
  private _stayHere(): void {
    if (this._isDisposed) throw new Error('the work was left while it was loading');
  }

  private async _chooseValueBar({ s_id, values }: WorkPlay): Promise<void> {
    if (s_id !== ScriptDataMgr.WORK_PROGRESS_PLAY || !values) {
      if (upper.dataProgressMgr) upper.dataProgressMgr.isOpenPlay = false;
      return;
    }
    const place = 'works_template_info.works_play.values';
    const [bar] = soundEntries(WORK_INFO, place, readValueBars(values), { often_index: 'number' });
    if (bar?.often_index === OWN_BAR) useValueBar(bar);
    else if (bar) await this.getProgressData(bar.often_index);
  }
}

/** Stories enter them in the middle of a line. */
function fetchChildChapters(): Promise<void> {
  const children = ChapterInfoList.instance.getAllChildChapter();
  return new Promise(resolve => GloablData.instance.addChapterDetial(children, () => resolve()));
}

/** All that must be there before the story can be. */
function getWorkFiles() {
  return Promise.all([
    ScriptDataMgr.getWorkInfo().then(needed(WORK_INFO, NEEDED_OF_WORK)),
    ScriptDataMgr.getValuse().then(needed('values.bin')),
    ScriptDataMgr.getRoleList().then(needed('rolelist.bin')),
    ScriptDataMgr.getFileMap().then(needed('filemap.bin')),
    ScriptDataMgr.getChaptersInfo().then(needed('chapterinfo.bin')),
    // The live preview has no system package.
    NqCommon.isRealView ? undefined : getSystemData(),
  ]);
}

/** Works without scenes may have no such file, but one that is lost is asked for again. */
async function getSystemData(): Promise<Partial<SystemPackageData>> {
  const data = await ScriptDataMgr.getCultivate();
  if (!data) throw brokenFile(SYSTEM_FILE);
  return data;
}

/** Lets a file pass that has what its readers need; the log names the fields of one that doesn't. */
function needed<T>(name: string, fields: NeededFields | 'record' = 'record') {
  return (file?: T | null): T => {
    if (!checkFile(name, '', file, fields)) throw brokenFile(name);
    return file!;
  };
}

/**
 * Finds whose saves are the work's, and where its author's own material lies. Only in an editor's preview the file says
 * so: that of a published work could name the saves of another one, or a folder of its reader's machine.
 */
function takePlace({ project_id, pc_desktop_data }: WorkInfoFile): void {
  const publishedAs = ScriptDataMgr.plat?.publishedAs;
  const folder = pc_desktop_data?.project_material_path;
  if (publishedAs === undefined) {
    ProjectMgr.projectId = project_id;
    if (folder) ProjectMgr.localWorkPath = `file://${folder}`;
    return;
  }
  ProjectMgr.projectId = String(publishedAs);
  // All material of a published work lies on the resource server.
  ProjectMgr.localWorkPath = HTTPURL.CDN_URL.replace(/\/$/, '');
  if (String(project_id) !== ProjectMgr.projectId) ignore('project_id', project_id);
  if (folder) ignore('pc_desktop_data.project_material_path', folder);
}

const ignore = (field: string, value: string) =>
  console.error(`${WORK_INFO}: ${field} is "${value}", which counts only in an editor's preview`);

function readValueBars(values: ValueBarRecord[] | string): ValueBarRecord[] {
  if (typeof values !== 'string') return values;
  try {
    return JSON.parse(values);
  } catch (error) {
    console.error(`${WORK_INFO}: works_template_info.works_play.values can't be read (${error})`);
    return [];
  }
}

function useValueBar(bar: ValueBarRecord): void {
  const { dataProgressMgr } = upper;
  if (!dataProgressMgr || !checkFile(WORK_INFO, 'the value bar', bar, NEEDED_OF_BAR)) return;
  dataProgressMgr.isOpenPlay = true;
  dataProgressMgr.progressData = bar;
}

function applyDesktopSettings({ click_effect, float_comp }: DesktopSettings): void {
  upper.coreMgr?.topLayer?.registClickEffect(click_effect);
  upper.coreMgrFun.initSceneButton(float_comp);
}
