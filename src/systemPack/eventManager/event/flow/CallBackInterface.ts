import type { ScriptOwner, ShowcaseOwner } from '../../../interface/CultivateInterface';
import { BaseEvent } from '../BaseEvent';

/** In a showcase: runs the event list of the scene that the showcase's placement binds to an id, and waits for it. */
export class CallBackInterface extends BaseEvent<{ id: string | number }> {
  override exe(owner: ScriptOwner | ShowcaseOwner): void {
    const isShowcase = 'getInterfaceEventNameById' in owner;
    const name = isShowcase ? owner.getInterfaceEventNameById(this.attribuate.id) : null;
    if (isShowcase && name) owner.sceneManager.runPublicEvents(this.eventManagerT, name);
    else this.eventManagerT.setCurrentStackRunPublicState();
    this.exeFinish();
  }
}
