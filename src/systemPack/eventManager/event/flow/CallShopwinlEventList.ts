import {
  ComponentTypeEnum,
  type ScriptOwner,
  type ShowcaseOwner,
} from '../../../interface/CultivateInterface';
import { BaseEvent } from '../BaseEvent';

/** Runs a public event list of a showcase, and waits for its end. */
export class CallShopwinlEventList extends BaseEvent<{ shopwinAlias: string; id: string | number }> {
  override exe(owner: ScriptOwner): void {
    const { shopwinAlias, id } = this.attribuate;
    const widget = this.widgetIn(owner, shopwinAlias);
    if (widget?.$type === ComponentTypeEnum.SHOPWIN) {
      (widget as unknown as ShowcaseOwner).callPublicEventLib(this.eventManagerT, id);
    } else this.eventManagerT.setCurrentStackRunPublicState();
    this.exeFinish();
  }
}
