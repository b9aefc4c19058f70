/*
 * Adds one element to a stored list, or swaps it in, once the position is known. The work is done
 * on a copy, so the store changes only when the list is set back at the end. A position past the
 * end, or a value that is no list, leaves the store alone.
 */
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import type { SceneOperand } from '../../Operate';
import { BaseEvent } from '../BaseEvent';
import { askForPosition, type Element, elementFrom, listAt } from './scriptValues';

interface InsertArguments {
  target: string;
  obj: Element;
  /** Without it the element goes to the end. */
  indexOperate?: SceneOperand | null;
  /** 1 puts the element in the place of another. */
  replace?: unknown;
}

/** Puts an element into a list. */
export class ListInsert extends BaseEvent<InsertArguments> {
  override exe({ sceneInterfaceFunc }: ScriptOwner): void {
    askForPosition(this, this.attribuate.indexOperate, sceneInterfaceFunc, position => {
      this._insert(position);
      this.exeFinish();
    });
  }

  private _insert(wanted?: number): void {
    const { target, obj, replace } = this.attribuate;
    const list = listAt(this.dataMgr, target);
    const position = wanted ?? list?.length ?? 0;
    // Position 2 of [1, 2] is still allowed and appends, even when replacing, as splice finds
    // nothing to remove there.
    if (!list || position > list.length) return;
    const element = elementFrom(this.dataMgr, obj);
    // Without a position there is no element to replace, so the flag counts for nothing.
    const isReplaced = wanted !== undefined && Number(replace) === 1;
    list.splice(position, isReplaced ? 1 : 0, element);
    if (this.isOpenLog) {
      const how = isReplaced ? '替换' : '插入';
      const text = `插入元素索引=${position}\n${how}\n元素=${JSON.stringify(element)}`;
      this.sendLog('数组插入', target, text);
    }
    this.dataMgr.setValue(target, list);
  }
}
