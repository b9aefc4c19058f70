import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { BaseEvent } from '../BaseEvent';

interface ReDrawArguments {
  /** 1 for all widgets, else the one that `alias` names. */
  mode?: number | string;
  alias?: string;
}

/** Widgets read the values again that they show. */
export class ReDraw extends BaseEvent<ReDrawArguments> {
  override exe(owner: ScriptOwner): void {
    const { mode, alias = '' } = this.attribuate;
    const isAll = Number(mode) === 1;
    if (this.isOpenLog) this.sendLog('修改属性', alias, isAll ? '全屏刷新' : '制定刷新');
    if (isAll) owner.view.childItems.forEach((_id, item) => void item.reDraw());
    else this.widgetIn(owner, alias)?.reDraw();
    this.exeFinish();
  }
}
