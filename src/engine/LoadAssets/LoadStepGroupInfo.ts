import type { SceneAsset } from '../corePack/core/cmdEvent/BaseEvent';
import { ObjPools } from '../root/ObjPools';
import { ResInfo } from './ResInfo';
import { ResMgr } from './ResMgr';
import { ResourceType } from './Resource';

/** What the nodes of a step need. */
export interface StepAssets {
  img: string[];
  sound: string[];
  scene: SceneAsset[];
  /** Ids of the chapters to which the step leads. */
  chapterData: string[];
}

export const LoadState = { Loading: 1, LoadingError: 2, LoadingComplete: 3 } as const;
export type LoadState = (typeof LoadState)[keyof typeof LoadState];

type Callback = () => void;

const POOL = 'LoadStepGroupInfo';

/** The order in which the kinds are loaded. */
const KINDS: readonly ResourceType[] = [
  ResourceType.TEXTURE,
  ResourceType.CHAPTERDATA,
  ResourceType.SOUND,
  ResourceType.SCENE,
];

/** All that the reader needs for one step of the story, loaded together and given back together. */
export class LoadStepGroupInfo {
  resInfos: ResInfo[] = [];
  private _state: LoadState = LoadState.LoadingComplete;
  /** The kinds that are still being loaded; each load has a set of its own, so that late reports meet nobody. */
  private _open = new Set<ResourceType>();
  private _onComplete?: Callback;
  private _onError?: Callback;

  /** A free step, used again where there is one. */
  static take(): LoadStepGroupInfo {
    ObjPools.instance.setPool(POOL, LoadStepGroupInfo);
    return ObjPools.instance.getObj<LoadStepGroupInfo>(POOL)!;
  }

  /** How the last report left the step. One with nothing to load stays loading. */
  get state(): LoadState {
    return this._state;
  }

  /** Takes hold of the resources. */
  setResInfo({ img, sound, scene, chapterData }: StepAssets): void {
    this._hold(ResourceType.TEXTURE, img);
    this._hold(ResourceType.SOUND, sound);
    this._hold(ResourceType.SCENE, scene);
    this._hold(ResourceType.CHAPTERDATA, chapterData);
  }

  load(onComplete?: Callback, onError?: Callback): void {
    this._onComplete = onComplete;
    this._onError = onError;
    const values = KINDS.map(kind =>
      this.resInfos.filter(({ type }) => type === kind).map(({ value }) => value),
    );
    const open = new Set(KINDS.filter((_, at) => values[at].length > 0));
    this._open = open;
    this._state = LoadState.Loading;
    KINDS.forEach((kind, at) => {
      if (values[at].length === 0) return;
      const done = () => this._finish(kind, open);
      const failed = () => this._fail(open);
      ResMgr.instance.loadResArr(values[at], kind, done, failed);
    });
  }

  /** Replaces what happens once everything is loaded. */
  setloadingCompleteCallBack(callback?: Callback): void {
    this._onComplete = callback;
  }

  /** Lets go of the resources; the step is free again. */
  clear(): void {
    for (const info of this.resInfos) info.clear();
    this.resInfos = [];
    this._open = new Set();
    this._onComplete = undefined;
    this._onError = undefined;
    this._state = LoadState.LoadingComplete;
    ObjPools.instance.putObj(POOL, this);
  }

  private _hold(type: ResourceType, values: readonly (string | SceneAsset)[]): void {
    for (const value of values) {
      const info = ResInfo.take();
      info.setResInfo(type, value);
      this.resInfos.push(info);
    }
  }

  private _finish(kind: ResourceType, open: Set<ResourceType>): void {
    if (open !== this._open) return;
    open.delete(kind);
    if (open.size > 0) return;
    this._state = LoadState.LoadingComplete;
    this._onComplete?.();
  }

  private _fail(open: Set<ResourceType>): void {
    if (open !== this._open) return;
    this._state = LoadState.LoadingError;
    this._onError?.();
  }
}
