/*
 * Opens a scene in one of two ways. A stacked scene locks the script until it closes; its values
 * then go into this script's variables. A replacing scene takes over the old one's close callback,
 * and the old one is destroyed once the new one is complete. After a load, `resume` waits for the
 * scene again instead of opening it.
 */
import type { SceneParameter } from '../../../engine/sal/SYSInterface';
import { type SceneArguments, sceneParameters } from '../../../engine/sal/sceneParameters';
import type { ScriptOwner } from '../../interface/CultivateInterface';
import { Opener } from '../../mainManager/SceneWaits';
import { PageKind, SceneData } from '../../SceneData';
import { BaseEvent, type EventSave } from './BaseEvent';

interface ShowSceneArguments extends SceneArguments {
  /** 1 when it takes the place of the scene that opens it. */
  jumpScene?: number;
}

const SHOP = 1;
const READING_PLATFORM = 0;

/** Opens another scene, in the place of this one or above it; above it, the script waits until it closes. */
export class ShowScene extends BaseEvent<ShowSceneArguments> {
  override exe(owner: ScriptOwner): void {
    const { isSys = 0, jumpScene } = this.attribuate;
    this.sendMessage();
    const { sceneInterfaceFunc } = owner;
    // Here no scene opens: a notice goes out and the script runs on.
    if (isSys && SceneData.inter_plat === READING_PLATFORM && SceneData.plat === PageKind.DETAIL) {
      sceneInterfaceFunc.notice('show_flower');
      this.exeFinish();
      return;
    }
    if (isSys === SHOP) {
      sceneInterfaceFunc.notice('show_scene');
      sceneInterfaceFunc.notice('show_flower');
    }
    if (jumpScene) this._replace(owner);
    else this._stack(owner);
  }

  getInData(owner: ScriptOwner): SceneParameter[] {
    // A plain value serves as both key and value. For a variable only the key that is handed over
    // may be renamed; its value is read under the original key.
    return sceneParameters(this.attribuate, (key, isPlainValue) =>
      isPlainValue
        ? { key, value: key }
        : { key: owner.cheackRootKey?.(key) ?? key, value: this.dataMgr.getValue(key) },
    );
  }

  /** The scene is saved, too. */
  override save(): EventSave {
    // Even an empty object counts as something to wait on; undefined would make the event begin
    // again and open the scene twice.
    return {};
  }

  override resume(_save: EventSave, owner: ScriptOwner): void {
    // `exe` doesn't run after a load, so the lock that `release` takes off has to be set here.
    this.lock();
    const onClosed = this.later((values?: unknown[] | null) => this.restoreCallback(owner, values));
    owner.sceneManager.restoreShowSceneCallback(onClosed, this.eventManagerT.$saveId);
  }

  /** The scene that came back above this one has closed. */
  restoreCallback(owner: ScriptOwner, values?: unknown[] | null): void {
    // With `jumpScene` the scene that owns this script was only staying until its successor was
    // complete, so it goes and no values are handed back.
    if (this.attribuate.jumpScene) owner.sceneManager.destroyScene();
    else this._onClosed(owner, values);
  }

  sendMessage(): void {
    if (!this.isOpenLog) return;
    const { sceneCode, paramsInKeys, paramsOutKeys, jumpScene } = this.attribuate;
    const keys = `传入参数=[${JSON.stringify(paramsInKeys)}]\n传出参数=[${JSON.stringify(paramsOutKeys)}]\n`;
    this.sendLog('呼叫Scene', `Scene编号：${sceneCode}`, `${keys}${jumpScene ? '关闭当前' : '不关闭当前'}`);
  }

  private _replace(owner: ScriptOwner): void {
    const { isSys = 0, sceneCode, paramsOutKeys = [] } = this.attribuate;
    const former = owner.sceneManager;
    const onClosed = former.closeCallBack;
    former.closeScene(null, false, false);
    const scene = former.showScene(isSys, sceneCode, this.getInData(owner), paramsOutKeys, onClosed);
    this.lock();
    if (scene) {
      // Whatever script waited for the old one has gone on.
      scene.opener = former.opener === Opener.STORY ? Opener.STORY : Opener.NOBODY;
      // The old scene stays to be seen until the new one is complete.
      scene.onUIComplete(() => former.destroyScene()).init();
      return;
    }
    former.destroyScene();
    this.exeFinish();
  }

  private _stack(owner: ScriptOwner): void {
    const { isSys, sceneCode, paramsOutKeys = [] } = this.attribuate;
    const { sceneManager } = owner;
    const inData = this.getInData(owner);
    this.lock();
    const onClosed = this.later((values?: unknown[] | null) => this._onClosed(owner, values));
    // An absent or zero `isSys` gives the new scene the kind of the one that opens it.
    const kind = isSys || sceneManager.sceneType;
    const scene = sceneManager.showScene(kind, sceneCode, inData, paramsOutKeys, onClosed);
    if (scene) {
      // `resume` looks for the closing scene by this same id, so it is set before the scene
      // starts.
      scene.opener = this.eventManagerT.$saveId;
      scene.init();
    }
  }

  private _onClosed(owner: ScriptOwner, values?: unknown[] | null): void {
    // Arguments and variables are fetched before `release`, since the event may be reset once the
    // script goes on, and `reset` clears both record and interpreter.
    const { isSys, paramsOutKeys } = this.attribuate;
    const data = this.dataMgr;
    this.release();
    // Values match keys by position: keys ["a", "b"] with values [5, 7] set a to 5 and b to 7. A
    // value without a key is dropped, and closing without values sets nothing.
    values?.forEach((value, at) => {
      const key = paramsOutKeys?.[at];
      if (key) data.setValue(key, value);
    });
    if (isSys === SHOP) owner.sceneInterfaceFunc.notice('close_scene');
  }
}
