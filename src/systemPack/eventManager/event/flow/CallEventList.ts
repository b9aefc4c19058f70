/*
 * Looks up an event list by its id and hands it to the event manager, which goes on with it; the
 * event does not call exeFinish itself.
 */
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { eventsOf } from '../../EventLib';
import { BaseEvent } from '../BaseEvent';

interface Call {
  id: string | number;
  paramsInKeys?: string[];
  paramsOutKeys?: string[];
}

/** Runs a named event list of the script's owner, on the same variables. */
export class CallEventList extends BaseEvent<Call> {
  override exe(owner: ScriptOwner): void {
    const { id, paramsInKeys = [], paramsOutKeys = [] } = this.attribuate;
    // The keys must be set before the list is called, since callEventList gets the events alone.
    this.eventManagerT.parentDataManager.setInOutData(paramsInKeys, paramsOutKeys);
    // An unknown id leaves no group; the log then says so in place of the name.
    const group = owner.getEventsById(id);
    if (this.isOpenLog) {
      this.sendLog(
        '调用函数',
        `函数编号：${id}\n函数名称：${group ? group.eventsName : '找不到对应事件名'}`,
        `传入参数：${JSON.stringify(paramsInKeys)}\n传出参数：${JSON.stringify(paramsOutKeys)}`,
      );
    }
    this.eventManagerT.callEventList(eventsOf(group));
  }
}
