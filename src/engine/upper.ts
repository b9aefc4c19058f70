import type { VideoMgr } from '../video/VideoMgr';
import type { CoreMgr } from './corePack/CoreMgr';
import type { CoreMgrFun } from './corePack/CoreMgrFun';
import type { CoreObserver } from './corePack/CoreObserver';
import type { DataOperator } from './corePack/core/cmdEvent/DataOperator';
import type { DataProgressMgr } from './corePack/core/DataProgressView/DataProgressMgr';
import type { EmotionFactory } from './corePack/core/emotion/EmotionFactory';
import type { HalfCoreStatic } from './corePack/core/HalfCoreView/HalfCoreStatic';
import type { ShakeTool } from './corePack/core/Shake/ShakeTool';
import type { EndingFun } from './corePack/core/TheEnd/EndingFun';
import type { EndView } from './corePack/core/TheEnd/EndView';
import type { ScriptDataMgr } from './corePack/createScript/ScriptDataMgr';
import type { CustomFunc } from './corePack/customMenuUI/func/CustomFunc';
import type { RolesCardView } from './corePack/customMenuUI/menuViews/RolesCardView';
import type { CommonAlert } from './corePack/customUI/CommonAlert';
import type { TopLeftLayerTip } from './corePack/customUI/TopLeftLayerTip';
import type { DataStore } from './corePack/data/DataStore';
import type { ProjectMgr } from './corePack/data/ProjectMgr';
import type { ReplayViewData } from './corePack/data/ReplayViewData';
import type { SkipReadData } from './corePack/data/SkipReadData';
import type { EndingRestoreData } from './corePack/ending/storeBack/EndingRestoreData';
import type { ChapterInfoList } from './corePack/file/ChapterInfoList';
import type { FileMap } from './corePack/file/FileMap';
import type { LoadWorkFile } from './corePack/file/LoadWorkFile';
import type { RoleList } from './corePack/file/RoleList';
import type { ImageLayer } from './corePack/layer/ImageLayer';
import type { Render } from './corePack/new/components/Render';
import type { RoleStoreRestoreData } from './corePack/roleStore/RoleStoreRestoreData';
import type { SaveLoad } from './corePack/SaveLoad/SaveLoad';
import type { SceneVisit } from './corePack/SceneVisit';
import type { SystemInterface } from './corePack/SystemInterface';
import type { GloablData } from './decodeChapterData/GloablData';
import type { PreloadAssets } from './LoadAssets/PreloadAssets';
import type { ResMgr } from './LoadAssets/ResMgr';
import type { RenderDataMgr } from './renderPreview/RenderDataMgr';
import type { AudioMgr } from './root/AudioMgr';
import type { PublicWatch } from './root/PublicWatch';
import type { TermModel } from './root/TermModel';
import type { SystemPack } from './sal/SYSInterface';
import type { NetworkMgr } from './utils/NetworkMgr';
import type { Utils } from './utils/Utils';

export type ValueBar = Pick<
  DataProgressMgr,
  | 'isOpenPlay'
  | 'progressData'
  | 'isHeld'
  | 'save'
  | 'restore'
  | 'fadeIn'
  | 'fadeOut'
  | 'analysisRange'
  | 'getSectionName'
  | 'reBackTitle'
  | 'dispose'
>;

/**
 * Objects of higher layers that lower ones need while they run, so that no base module imports what stands above it.
 * This file imports types only, and takes them from the classes: whoever renames a method hears of it here.
 */
export interface Upper {
  // Put here when the engine is brought up

  /** The work that is played. */
  projectMgr: typeof ProjectMgr;
  utils: typeof Utils;
  /** The bus that the whole engine shares. */
  publicWatch: PublicWatch;
  /** Where the work's files come from. */
  scriptDataMgr: typeof ScriptDataMgr;
  /** Keeps and releases pictures. */
  resMgr: ResMgr;
  /** Fetches pictures and sounds ahead of the reader. */
  preloadAssets: PreloadAssets;
  /** The reader's read marks. */
  skipReadData: SkipReadData;
  /** The reader's path, the variable snapshots and the scripts at hand. */
  gloablData: GloablData;
  /** The backlog. */
  replayViewData: ReplayViewData;
  saveLoad: SaveLoad;
  /** Side stories of roles, which return to where they were opened. */
  roleStoreRestoreData: RoleStoreRestoreData;
  /** What the stage does for the rest of the engine. */
  coreMgrFun: typeof CoreMgrFun;
  /** The layers that a core's image commands draw on. */
  imageLayer: typeof ImageLayer;
  /** Answers what the reader owns. */
  systemInterface: SystemInterface;
  /** Finds the values that conditions and commands name, also those outside the story. */
  dataOperator: typeof DataOperator;
  /** The terms that the reader has met. */
  termModel: Pick<TermModel, 'lockedTermArr' | 'restore'>;
  audioMgr: AudioMgr;
  shakeTool: ShakeTool;
  emotionFactory: typeof EmotionFactory;
  /** The half-body scene's layout, which follows the screen size. */
  halfCoreStatic: typeof HalfCoreStatic;
  /** The page that follows a chapter's end. */
  endView: typeof EndView;

  // There while they live: from their first use until the engine, or the reading, ends

  coreMgr?: CoreMgr;
  /** Toasts, confirms and chapter changes. */
  coreObserver?: CoreObserver;
  chapterInfoList?: ChapterInfoList;
  /** The addresses of the work's pictures and sounds. */
  fileMap?: FileMap;
  roleList?: RoleList;
  loadWorkFile?: LoadWorkFile;
  /** The story's variables. */
  dataStore?: DataStore;
  /** The bus of the ending pages. */
  endingFun?: EndingFun;
  /** Tells the network indicator of slow and ended loads. */
  networkMgr?: NetworkMgr;

  // Features that are off while nobody brings them

  systemPack?: SystemPack;
  /** What was set aside for open scenes. */
  sceneVisit?: Pick<typeof SceneVisit, 'endAll'>;
  /** The meter of the work's main value. */
  dataProgressMgr?: ValueBar;
  rolesCardView?: Pick<RolesCardView, 'initJSON' | 'showCard' | 'follow'>;
  renderDataMgr?: RenderDataMgr;
  /** Records every branch of a work. */
  videoMgr?: VideoMgr;
  topLeftLayerTip?: Pick<TopLeftLayerTip, 'setRebackView'>;
  customFunc?: CustomFunc;
  endingRestoreData?: EndingRestoreData;
  commonAlert?: typeof CommonAlert;
  sceneRender?: Pick<typeof Render, 'loadSource'>;
}

export const upper = {} as Upper;
