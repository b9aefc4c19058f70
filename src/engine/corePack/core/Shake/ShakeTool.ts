import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import { NqCommon } from '../../../sal/NqCommon';
import { NqObserver } from '../../../utils/NqObserver';
import type { BaseCore } from '../BaseCore';
import { ShakeItem, type ShakeSettings } from './ShakeItem';

/** A shake, as its command gives it. */
export interface ShakeCommand extends ShakeSettings {
  /** The command's node, which names the shake. */
  sid: string;
  /** Whether the story waits for the end; 0, as a number or a text, is no. */
  isWait?: number | string | boolean;
  core?: BaseCore | null;
}

/** Tells the owners of the scene's parts that a shake is about to begin; they answer with `addTarget`. */
export interface ShakeRequest {
  sid: string;
  /** 0 the usual parts, 1 the full screen, -1 those that are listed. */
  type: number;
  /** Numbers of `ShowShakeTargetEnum`. */
  targetArr: readonly number[];
  /** Numbers of image layers. */
  targetImgs?: readonly number[];
}

/** All shakes of the scene. The owners of its parts listen for `SHAKE_EVENT`, which brings a list of one request. */
export class ShakeTool extends NqObserver {
  static readonly SHAKE_EVENT = 'shake_event';
  private static _instance?: ShakeTool;

  itemArr: ShakeItem[] = [];
  /** The story waits for a shake, and takes no taps. */
  isWait = false;
  /** Nodes whose endless shakes a save brings back. */
  saveSid: string[] | null = null;

  static getInstance(): ShakeTool {
    ShakeTool._instance ??= new ShakeTool();
    return ShakeTool._instance;
  }

  constructor() {
    super();
    NqCommon.observer.watch('changePlayAnim', this._changePlayAnim, this);
  }

  /**
   * Starts a shake. `completed` is called at its end, and at once too when nobody waits for it. One without a length
   * or a speed is over before it begins.
   */
  shakeObj(command: ShakeCommand, completed: () => void, isLoop = false): void {
    const { sid, rate, time, isWait, core } = command;
    const canRun = rate > 0 && !Number.isNaN(Number(time));
    // An endless shake that the story waits for would hold it for good.
    this.isWait = canRun && !isLoop && !core?.isRestoring && Number(isWait) !== 0;
    if (!this.isWait) completed();
    if (!canRun) {
      this.removeShakeByName(sid);
      return;
    }
    const shake = this._shakeOf(sid);
    shake.setConfig(command, completed, isLoop);
    if (isLoop) this.saveSid = [...(this.saveSid ?? []), sid];
    shake.exe();
  }

  addTarget(target: LDisplayObject | readonly LDisplayObject[], name: string): void {
    this._shakeOf(name).addItem(isList(target) ? target : [target]);
  }

  removeShakeByName(name: string): void {
    const shake = this.itemArr.find(each => each.name === name);
    if (!shake) return;
    this._forget(shake);
    shake.end();
  }

  removeShakeByTarget(target: LDisplayObject): void {
    for (const shake of this.itemArr) shake.removeTarget(target);
  }

  removeShakeByNameAndTarget(target: LDisplayObject, name: string): void {
    this.itemArr.find(each => each.name === name)?.removeTarget(target);
  }

  /** Ends one shake, or all of them. */
  stop(name?: string): void {
    if (name) {
      this.removeShakeByName(name);
      return;
    }
    this.saveSid = null;
    const shakes = this.itemArr;
    this.itemArr = [];
    for (const shake of shakes) shake.end();
  }

  /** Lets taps through again. */
  initWait(): void {
    this.isWait = false;
  }

  get saveData(): string[] | null {
    return this.saveSid;
  }

  /** Runs the shake command of a node again. */
  restore(sid: string, core: BaseCore): void {
    const command = core
      .getCmd(sid)
      ?.createListRun()
      .find(({ code }) => code === ScriptCode.SHAKE_VIEW);
    if (command) core.runEvent(command, true);
  }

  /** A new scene begins: nothing shakes, and nobody listens. */
  init(): void {
    this.stop();
    this.removeAllListener();
  }

  /** A part of the scene goes: it listens and shakes no longer. */
  removeTarget(listener: (requests: ShakeRequest[]) => void, owner: LDisplayObject): void {
    this.removeEventListener(ShakeTool.SHAKE_EVENT, listener, owner);
    this.removeShakeByTarget(owner);
  }

  private _shakeOf(name: string): ShakeItem {
    let shake = this.itemArr.find(each => each.name === name);
    if (!shake) {
      shake = new ShakeItem(name, ended => this._forget(ended));
      this.itemArr.push(shake);
    }
    return shake;
  }

  private _forget(shake: ShakeItem): void {
    if (!this.itemArr.includes(shake)) return;
    if (this.itemArr.length === 1) this.saveSid = null;
    this.itemArr = this.itemArr.filter(each => each !== shake);
  }

  /** Without animations only endless shakes stay, and hold still. */
  private _changePlayAnim([plays]: [boolean]): void {
    if (plays) return;
    for (const shake of this.itemArr) if (!shake.isLoop) shake.end();
  }
}

function isList(target: LDisplayObject | readonly LDisplayObject[]): target is readonly LDisplayObject[] {
  return Array.isArray(target);
}
