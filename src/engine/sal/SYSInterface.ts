import type { MaybeElement } from '../../../host/HostApi';
import type { SystemPackageData } from '../corePack/file/systemDocument';
import type { SceneSound } from '../root/AudioMgr';
import { upper } from '../upper';
import type { SALInterface } from './SALInterface';

/** 0 opened by the story, 1 (or true) a shop, 2 opened by the floating button. */
export type SceneFlag = number | boolean;

/** A story value that a scene is opened with. */
export interface SceneParameter {
  /** Path of the story variable, or key of a constant. */
  key: string;
  value: unknown;
  /** With `syncUpdate` 1 scene and story keep the value in step while the scene is open. */
  paramsInItem: { syncUpdate: number };
}

/** A jump to another chapter; times of the curtain in milliseconds. */
export interface StoryJump {
  fadeInTime: number;
  fadeOutTime: number;
  /** The reader is told that an ending is near. */
  isShowEndingTip?: boolean | number;
}

/** Gets the out-values in the order of the out-keys. */
export type SceneClosed = (values?: unknown[] | null, keys?: string[] | null, finished?: boolean) => void;

/** Answers the package: a message without `answer` by the result, any other through it. */
// biome-ignore lint/suspicious/noExplicitAny: each message has an answer of its own
export type RequestCallback = (message: unknown, answer?: (reply: any) => void) => unknown;

/** The system package, as the story engine uses it. */
export interface SystemPack {
  isActive(): boolean;
  sal(functions: typeof SALInterface): void;
  init_system(
    sceneData: SystemPackageData | undefined,
    canvasNode: MaybeElement,
    audioCallback: (sound: SceneSound) => void,
    parentNode: MaybeElement,
    requestCallback: RequestCallback,
    pageKind: number,
    workPlatform: number,
  ): void;
  show_scene(
    flag: SceneFlag,
    sceneIndex: string | number,
    parameters: SceneParameter[],
    outKeys: string[],
    onClosed?: SceneClosed | null,
    sceneInterface?: RequestCallback,
  ): void;
  close_scene(sceneKey: string): void;
  update(): void;
  initCDNurl(address: string): void;
  stop_quick(endQuickSkip: () => void): void;
  dispose(): void;
  save(): unknown[] | undefined;
  restore(sceneSave: unknown, onClosed?: SceneClosed | null): void;
  reset(): void;
  /** The stage is about to end. */
  leaveStage(): void;
  hasHoverButton(): boolean;
  /** The story answers whether it has jumped; authors know chapters by their numbers. */
  setjumpStoryFun(jump: (storyId: number | string, how: StoryJump) => boolean): void;
  /** Pictures with an address that `isSized` are drawn by the scale of `setUsePixScale`; without it all are. */
  setGetResourcePathHandler(
    resolve: (key: string, size: unknown, modeId: unknown) => string,
    isSized?: (address: string) => boolean,
  ): void;
  saveStaticData(data: unknown): void;
  getStaticData(): unknown;
  /** For a new save: what the reader has ordered and the story's values don't have yet. */
  saveOrders(isAutoSave: boolean): unknown[] | undefined;
  /** The same for the values of the last automatic save. */
  ordersSinceAutoSave(): unknown[] | undefined;
  /** The story goes back to the values of the save that had these. */
  restoreOrders(orders: unknown[]): void;
  /** Gives the story what was paid for and came to no scene; false when there is nothing. */
  handOutGoods(): boolean;
  dipatchChangeRootData(key: string, value: unknown): void;
  setCheckUrlLegalHandler(check: (address: string) => boolean): void;
  onResize(): void;
  setUsePixScale(scale: number): void;
}

type Arguments<K extends keyof SystemPack> = Parameters<SystemPack[K]>;

/** The package while one of its scenes is open. */
function open(): SystemPack | undefined {
  return upper.systemPack?.isActive() ? upper.systemPack : undefined;
}

/**
 * The story engine's only way into the system package. What concerns open scenes does nothing while there is
 * none. Before the first scene the package wants, in this order: the host's functions, the address check, its
 * data, and the end of quick skip.
 */
export const SYSInterface = {
  sys_set_sal: (...args: Arguments<'sal'>) => upper.systemPack?.sal(...args),
  sys_init_system: (...args: Arguments<'init_system'>) => upper.systemPack?.init_system(...args),
  sys_show_scene: (...args: Arguments<'show_scene'>) => upper.systemPack?.show_scene(...args),
  sys_close_scene: (...args: Arguments<'close_scene'>) => open()?.close_scene(...args),
  sys_update: () => open()?.update(),
  sys_initCDNurl: (...args: Arguments<'initCDNurl'>) => upper.systemPack?.initCDNurl(...args),
  sys_stop_quick: (...args: Arguments<'stop_quick'>) => upper.systemPack?.stop_quick(...args),
  sys_dispose: () => open()?.dispose(),
  /** The save records of the open scenes; absent when none is to be saved. */
  sys_save: () => open()?.save(),
  sys_restore: (...args: Arguments<'restore'>) => upper.systemPack?.restore(...args),
  /** Takes all scenes off the story, which gets back what was set aside for them. Nobody else hears of it. */
  sys_reset: () => {
    try {
      return open()?.reset();
    } finally {
      upper.sceneVisit?.endAll();
    }
  },
  sys_leaveStage: () => upper.systemPack?.leaveStage(),
  sys_isActive: (): boolean => upper.systemPack?.isActive() ?? false,
  sys_hasHoverButton: (): boolean => upper.systemPack?.hasHoverButton() ?? false,
  sys_jumpStoryFun: (...args: Arguments<'setjumpStoryFun'>) => upper.systemPack?.setjumpStoryFun(...args),
  sys_setGetResourcePathHandler: (...args: Arguments<'setGetResourcePathHandler'>) =>
    upper.systemPack?.setGetResourcePathHandler(...args),
  sys_saveStaticData: (...args: Arguments<'saveStaticData'>) => upper.systemPack?.saveStaticData(...args),
  sys_getStaticData: () => upper.systemPack?.getStaticData(),
  sys_saveOrders: (...args: Arguments<'saveOrders'>) => upper.systemPack?.saveOrders(...args),
  sys_ordersSinceAutoSave: () => upper.systemPack?.ordersSinceAutoSave(),
  sys_restoreOrders: (...args: Arguments<'restoreOrders'>) => upper.systemPack?.restoreOrders(...args),
  sys_handOutGoods: (): boolean => upper.systemPack?.handOutGoods() ?? false,
  sys_dipatchChangeRootData: (...args: Arguments<'dipatchChangeRootData'>) =>
    open()?.dipatchChangeRootData(...args),
  sys_setCheckUrlLegalHandler: (...args: Arguments<'setCheckUrlLegalHandler'>) =>
    upper.systemPack?.setCheckUrlLegalHandler(...args),
  sys_onResize: () => upper.systemPack?.onResize(),
  sys_setUsePixScale: (...args: Arguments<'setUsePixScale'>) => upper.systemPack?.setUsePixScale(...args),
};
