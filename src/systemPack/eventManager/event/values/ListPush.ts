/*
 * Appends one element, or those of several keys in their order, through the store's own ListPush.
 */
import { BaseEvent } from '../BaseEvent';
import { type Element, elementFrom } from './scriptValues';

interface PushArguments {
  target: string;
  obj: Element | string[];
}

/** Appends elements to a list. */
export class ListPush extends BaseEvent<PushArguments> {
  override exe(): void {
    const { target, obj } = this.attribuate;
    for (const each of Array.isArray(obj) ? obj : [obj]) {
      // Null and undefined become an empty object; 0 and an empty text are pushed as they are.
      const element = elementFrom(this.dataMgr, each) ?? {};
      this.dataMgr.ListPush(target, element);
      if (this.isOpenLog) this.sendLog('数组尾部增加元素', target, `元素=${JSON.stringify(element)}`);
    }
    this.exeFinish();
  }
}
