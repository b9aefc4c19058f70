import { ProjectMgr } from '../../../engine/corePack/data/ProjectMgr';
import { SystemInterface } from '../../../engine/corePack/SystemInterface';
import { PublicWatch } from '../../../engine/root/PublicWatch';
import { BaseEvent } from './BaseEvent';

/** Has an app that holds this one work log the reader in, and then shows the reader's menu button again. */
export class Report extends BaseEvent<{ type: unknown }> {
  override exe(): void {
    if (!ProjectMgr.isAlone) {
      this._showMenu();
      return;
    }
    this.lock();
    const onAnswer = this.later(() => this._showMenu());
    SystemInterface.instance.callLoginOnlyInterface(this.attribuate.type, onAnswer);
  }

  private _showMenu(): void {
    PublicWatch.instance.observe.notice('show_menu_btn', true);
    this.release();
  }
}
