/*
 * Turns the author's log on or off in the preview; elsewhere the setting stays untouched, and the
 * script goes on.
 */
import { SceneData } from '../../../SceneData';
import { SystemLog } from '../../../tool/SystemLog';
import { BaseEvent } from '../BaseEvent';

/** Switches the author's log of events. */
export class EventLog extends BaseEvent<{ status: boolean }> {
  override exe(): void {
    if (SceneData.isPreview) SystemLog.instance.changeLogStatus(this.attribuate.status);
    this.exeFinish();
  }
}
