import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { type SceneClosed, type SceneParameter, SYSInterface } from '../../../sal/SYSInterface';
import { upper } from '../../../upper';
import { CoreObserver } from '../../CoreObserver';
import { DataStore } from '../../data/DataStore';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { SceneVI } from '../cmdEvent/SceneVI';

const READING_PLATFORM = 0;
const WORK_PAGE = 1;

/** How long a recording looks at a scene, in milliseconds. */
const RECORDED_LOOK = 30_000;

const NOT_BOUND = { syncUpdate: 0 };

/** The arguments of a scene call. */
export interface SceneArguments {
  /** 0 or absent: a scene of the work; 1: a shop of the platform. */
  isSys?: number;
  sceneCode: string | number;
  /** For each parameter a path, the key of a constant, or a value. */
  paramsInKeys?: string[];
  /** For each parameter whether it's a plain value. */
  paramsInCustom?: unknown[];
  paramsInItem?: ({ syncUpdate: number } | null | undefined)[];
  /** Where the story keeps what the scene hands back. */
  paramsOutKeys?: string[];
}

/** Opens a scene of the system package; the story goes on when the scene has closed. */
export function showScene(_mgr: BaseCmdMgr, scene: SceneVI): void {
  const { isSys } = scene.argv as SceneArguments;
  if (NqCommon.isRealView || !upper.systemPack) {
    scene.finish = true;
    return;
  }
  const source = upper.scriptDataMgr;
  const isForeignShop = Boolean(isSys) && source.PLAT === READING_PLATFORM;
  if (isForeignShop && source.SYS_PLAT === WORK_PAGE) {
    CoreObserver.instance.toast('请在Pelora平台使用鲜花', 800, 'center');
    scene.finish = true;
    return;
  }
  upper.coreMgrFun.loadCultivateData(() => {
    if (scene.core?.isDispose) return;
    if (scene.core) upper.saveLoad.autoSave(scene.core);
    if (isForeignShop && source.CURRENT_PLAT === source.PLAT_SUPERVIEW) scene.finish = true;
    else openScene(scene);
  });
}

/** Opens the scenes again that were open when a save was made; without saved ones the story's call runs anew. */
export function restoreScene(core: BaseCore, scene: BaseEvent, saved?: unknown[] | null): void {
  const closed: SceneClosed = (values, keys, finished) => {
    takeValues(values, keys);
    if (!finished) return;
    scene.finish = true;
    refreshSceneButton();
  };
  upper.coreMgrFun.loadCultivateData(() => {
    if (core.isDispose) return;
    SYSInterface.sys_reset();
    if (!saved) {
      core.cmdMgr.show_scene(scene as SceneVI);
      return;
    }
    // Only the scene that the story opened hands values back; the package knows which one it is.
    for (const state of saved) SYSInterface.sys_restore(state, closed);
    refreshSceneButton();
  });
}

function openScene(scene: SceneVI): void {
  const args = scene.argv as SceneArguments;
  const isSys = args.isSys ?? 0;
  refreshSceneButton();
  if (isSys === 1) noticeShop(true);
  let isOpening = true;
  const closed: SceneClosed = (values, keys, finished) => {
    takeValues(values, keys);
    if (finished) scene.finish = true;
    refreshSceneButton();
    if (isSys || !SYSInterface.sys_isActive()) {
      PublicWatch.instance.observe.notice(PublicWatch.CLOSE_SUPER_MARKET);
      noticeShop(false);
    }
    // A call that is answered at once is still part of its node's step, which goes on by itself.
    if (!isOpening) stepOn(scene);
  };
  SYSInterface.sys_show_scene(isSys, args.sceneCode, sceneParameters(args), args.paramsOutKeys ?? [], closed);
  isOpening = false;
  if (NqCommon.recordMode) leaveInRecording(scene, () => closed(null, null, true));
}

/** Nobody plays in a recording: the scene is looked at for a while, unless it ends by itself. */
function leaveInRecording(scene: SceneVI, leave: () => void): void {
  SALInterface.SAL_setTimeout(() => {
    if (scene.finish || scene.core?.isDispose) return;
    if (!NqCommon.recordMode) {
      leaveInRecording(scene, leave);
      return;
    }
    SYSInterface.sys_reset();
    leave();
  }, RECORDED_LOOK);
}

/** Puts what a scene hands back where the story keeps it. */
export function takeValues(values?: unknown[] | null, keys?: string[] | null): void {
  values?.forEach((value, at) => {
    if (keys?.[at]) DataStore.instance.setVal(keys[at], value);
  });
}

/** Goes on in this frame, so that no frame shows the story without the scene and without what follows it. */
function stepOn({ finish, core }: SceneVI): void {
  if (!finish || !core || core.isDispose) return;
  core.updateCmd();
  core.update();
}

export function sceneParameters({
  paramsInKeys,
  paramsInCustom,
  paramsInItem,
}: SceneArguments): SceneParameter[] {
  return (paramsInKeys ?? []).map((key, at) => {
    if (key && paramsInCustom?.[at]) return { key, value: key, paramsInItem: NOT_BOUND };
    return { key, value: parameterValue(key), paramsInItem: paramsInItem?.[at] ?? NOT_BOUND };
  });
}

function parameterValue(key: string): unknown {
  if (!key) return null;
  // The package reads its constants itself.
  return key.includes('constant_lib') ? { sourceKey: key } : DataStore.instance.getVal(key);
}

function refreshSceneButton(): void {
  upper.coreMgrFun.setSceneButtonVisible(NqCommon.isShowSceneButton);
}

/** The reader's own buttons make room for a shop. */
function noticeShop(isOpen: boolean): void {
  PublicWatch.instance.observe.notice('show_scene_btn', isOpen);
}
