/*
 * Shows a message in the preview and holds the script with a lock until the callback for closing
 * releases it. Outside the preview the event finishes at once, with neither a message nor a log
 * line.
 */
import type { DebugAlert, ScriptOwner } from '../../../interface/CultivateInterface';
import { SceneData } from '../../../SceneData';
import { BaseEvent } from '../BaseEvent';
import { boundKey, withValue } from './boundKey';

/** Shows the author a message, and waits until it's closed. */
export class AlertEvent extends BaseEvent<{ key: string }> {
  override exe({ sceneManager }: ScriptOwner): void {
    if (!SceneData.isPreview) {
      this.exeFinish();
      return;
    }
    const text = String(this.attribuate.key);
    this.sendLog('消息弹窗', null, `消息 = ${text}`);
    // Locked before the message is shown, so that closing it can't release the script too early.
    this.lock();
    sceneManager.alert(
      this._messageOf(text),
      this.later(() => this.release()),
    );
  }

  private _messageOf(text: string): DebugAlert {
    const key = boundKey(text);
    // A text without a key, such as "hello", is shown as a constant, with itself as the value.
    if (key === undefined) return { nameType: '常量', name: '常量', key: text, value: text };
    const { type, name } = this.dataMgr.getTypeByKey(key);
    return { nameType: type, name, key: text, value: withValue(text, key, this.dataMgr.getValue(key)) };
  }
}
