import type { ScriptOwner } from '../../interface/CultivateInterface';
import { BaseEvent } from './BaseEvent';

interface CloseSceneArguments {
  /** The scene's variables that it hands back; by default those that its entry declares. */
  paramsOutKeys?: string[];
  sceneIndex?: string | number;
}

/** Closes the scene that the script belongs to. Nothing of it runs afterwards. */
export class CloseScene extends BaseEvent<CloseSceneArguments> {
  override exe({ sceneManager }: ScriptOwner): void {
    const { paramsOutKeys } = this.attribuate;
    this.sendMessage();
    sceneManager.closeLoading();
    sceneManager.closeScene(paramsOutKeys, true);
  }

  sendMessage(): void {
    if (this.isOpenLog) this.sendLog('关闭Scene', `Scene编号：${this.attribuate.sceneIndex}`, '');
  }
}
