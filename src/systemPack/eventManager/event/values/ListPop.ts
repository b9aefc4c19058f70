/*
 * Removes one element from a copy of a stored list and stores the copy, once the position is
 * known. A position past the end removes nothing. Where nothing is stored, the script just goes
 * on.
 */
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import type { SceneOperand } from '../../Operate';
import { BaseEvent } from '../BaseEvent';
import { askForPosition, listAt } from './scriptValues';

interface PopArguments {
  target: string;
  /** Which element; without it the last. */
  indexOperate?: SceneOperand | null;
}

/** Takes an element off a list. */
export class ListPop extends BaseEvent<PopArguments> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    askForPosition(this, this.attribuate.indexOperate, sceneInterfaceFunc, position => {
      // listAt makes a new list for a falsy value, which would then be stored; this check keeps
      // the value as it was.
      if (this.dataMgr.getValue(this.attribuate.target)) this._pop(position);
      this.exeFinish();
    });
  }

  private _pop(position?: number): void {
    const { target } = this.attribuate;
    const list = listAt(this.dataMgr, target);
    if (!list) return;
    if (position === undefined) list.pop();
    // What is empty stays.
    else if (list[position]) list.splice(position, 1);
    // After a pop the length is the index of what went: [1, 2] leaves [1] and logs 1.
    if (this.isOpenLog) {
      const text = `删除元素索引=${position ?? list.length}\n删除后赋值=${JSON.stringify(list)}`;
      this.sendLog('数组删除元素', target, text);
    }
    this.dataMgr.setValue(target, list);
  }
}
