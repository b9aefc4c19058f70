import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { ProjectMgr } from '../../data/ProjectMgr';
import { BaseEvent } from './BaseEvent';

/** The login that an app around this one work asks for before minors may read; the story waits for its answer. */
export class Addiction extends BaseEvent {
  init(): void {
    if (!ProjectMgr.isAlone) {
      this.finish = true;
      return;
    }
    const { observe } = PublicWatch.instance;
    observe.notice('show_menu_btn', false);
    NqCommon.Addiction(this.argv, () => {
      observe.notice('show_menu_btn', true);
      this.finish = true;
    });
  }
}
