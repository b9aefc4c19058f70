import type { EventGroup } from '../../engine/corePack/file/systemDocument';
import { reportMissing } from '../tool/error/reportMissing';
import { BaseEventManagerT } from './BaseEventManagerT';
import { EventLib, eventsOf } from './EventLib';

/** Runs what others ask of a showcase: its public event lists, and what follows when its inputs change. */
export class PublicEventManager extends BaseEventManagerT {
  private readonly _eventLib = new EventLib();

  setEventLib(entries?: readonly EventGroup[]): void {
    if (entries) this._eventLib.init(entries);
  }

  getEventByName(name: string): EventGroup | undefined {
    return this._eventLib.getValue(name);
  }

  getEventById(id: string | number): EventGroup | undefined {
    return this._eventLib.getEventsById(id);
  }

  callPublicEventListById(caller: BaseEventManagerT, id: string | number): void {
    const group = this.getEventById(id);
    if (!group) reportMissing('橱窗公共方法', id);
    this.callPublickFunc(caller, eventsOf(group), group?.eventsName);
  }
}
