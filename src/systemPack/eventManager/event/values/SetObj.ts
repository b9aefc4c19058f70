/*
 * Stores a copy of one variable in another, or a reference when the source is a constant.
 */
import { BaseEvent } from '../BaseEvent';
import { takeFrom } from './scriptValues';

interface ObjectArguments {
  source_obj: string;
  target_obj: string;
}

/** Copies an object from one variable to another. */
export class SetObj extends BaseEvent<ObjectArguments> {
  override exe(): void {
    const { source_obj, target_obj } = this.attribuate;
    // A falsy source, such as 0 or an empty text, gives an empty object. The value read here is
    // only tested; takeFrom makes the copy or the reference itself.
    const value = this.dataMgr.getValue(source_obj) ? takeFrom(this.dataMgr, source_obj) : {};
    this.dataMgr.setValue(target_obj, value);
    if (this.isOpenLog) {
      const text = JSON.stringify(value);
      const lines = [
        `需要被赋值的对象 = 系统变量：${target_obj}:${text}`,
        `赋值对象 = 系统变量：${source_obj}:${text}`,
      ];
      this.sendLog('对象赋值', '', lines.join('\n'));
    }
    this.exeFinish();
  }
}
