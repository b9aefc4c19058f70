import { PublicWatch } from '../root/PublicWatch';
import { NqCommon } from '../sal/NqCommon';
import { type SceneClosed, SYSInterface } from '../sal/SYSInterface';
import { type SceneArguments, sceneParameters } from '../sal/sceneParameters';
import { upper } from '../upper';
import { DataStore } from './data/DataStore';
import { StoryChange } from './StoryChange';

/** Where a scene lies: the story's own below its buttons, a shop of the platform and what readers open above all. */
export const SceneKind = { STORY: 0, SHOP: 1, READER: 2 } as const;

/**
 * A scene over the story, from the wish to see it until it has gone. Whoever opens one, a command of the story or the
 * reader, does it here: what is set aside for it comes back however it ends.
 */
export class SceneVisit {
  private static readonly _all = new Set<SceneVisit>();

  private _isOver = false;
  private _kind: number = SceneKind.STORY;

  constructor() {
    SceneVisit._all.add(this);
  }

  /** Whether a scene that the story or the reader has opened lies above all buttons. */
  static get isAboveAll(): boolean {
    for (const { _kind } of SceneVisit._all) if (_kind !== SceneKind.STORY) return true;
    return false;
  }

  /** All scenes have been taken off the story, and nobody else has heard of it. */
  static endAll(): void {
    for (const visit of [...SceneVisit._all]) visit.end();
    // Scenes open shops themselves, too.
    makeRoom(false);
    refreshOwnButton();
  }

  get isOver(): boolean {
    return this._isOver;
  }

  /** Calls back once the package has its data, unless the reader has gone elsewhere meanwhile. */
  whenLoaded(call: () => void): void {
    upper.coreMgrFun.loadCultivateData(() => {
      if (!this._isOver) call();
    });
  }

  /** The reader opens it in the middle of a line: nothing hurries on behind it. */
  holdReading(): void {
    NqCommon.holdQuick(this);
    NqCommon.holdAutoPlay(this);
  }

  /** Opens the scene. `told` hears each time that it has handed values back, and whether that was its end. */
  open(kind: number, args: SceneArguments, told?: (isFinished: boolean) => void): void {
    this._kind = kind;
    if (kind !== SceneKind.STORY) makeRoom(true);
    const { sceneCode, paramsOutKeys = [] } = args;
    const parameters = sceneParameters(args, parameterAt);
    SYSInterface.sys_show_scene(kind, sceneCode, parameters, paramsOutKeys, this._hear(told));
  }

  /** Brings the scenes of a save back. Only the one that the story has opened hands values back. */
  restore(saves: unknown[], told: (isFinished: boolean) => void): void {
    const closed = this._hear(told);
    for (const save of saves) SYSInterface.sys_restore(save, closed);
  }

  end(): void {
    if (this._isOver) return;
    this._isOver = true;
    SceneVisit._all.delete(this);
    NqCommon.releaseQuick(this);
    NqCommon.releaseAutoPlay(this);
    if (this._kind !== SceneKind.STORY || !SYSInterface.sys_isActive()) {
      PublicWatch.instance.observe.notice(PublicWatch.CLOSE_SUPER_MARKET);
      makeRoom(false);
    }
    refreshOwnButton();
  }

  private _hear(told?: (isFinished: boolean) => void): SceneClosed {
    return (values, keys, isFinished = false) => {
      values?.forEach((value, at) => {
        if (keys?.[at]) DataStore.instance.setVal(keys[at], value);
      });
      // One that another scene replaces goes on with that; a jump to another chapter ends them all.
      if (isFinished || StoryChange.current) this.end();
      told?.(isFinished);
    };
  }
}

/** The work's own button follows the story and the open scenes. */
export function refreshOwnButton(): void {
  upper.coreMgrFun.setSceneButtonVisible(NqCommon.isShowSceneButton);
}

/** The reader's own buttons make room for what lies above all. */
export function makeRoom(isNeeded: boolean): void {
  PublicWatch.instance.observe.notice('show_scene_btn', isNeeded);
}

/** Where nothing is named, the scene takes a value of its own. */
function parameterAt(key: string, isPlainValue: boolean): { key: string; value: unknown } {
  if (!key) return { key, value: null };
  if (isPlainValue) return { key, value: key };
  // The package reads its constants itself.
  return { key, value: key.includes('constant_lib') ? { sourceKey: key } : DataStore.instance.getVal(key) };
}
