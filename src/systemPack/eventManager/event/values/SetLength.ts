/*
 * Counts the elements of a list, following a reference to its source first, and stores the number
 * under the key in len. Anything that is no list counts as 0. An error from the store is only
 * logged, and the script goes on.
 */
import { AuthorLog } from '../../../tool/error/AuthorLog';
import { BaseEvent } from '../BaseEvent';
import { followed } from './scriptValues';

interface LengthArguments {
  target: string;
  /** Gets the length. */
  len: string;
}

/** Stores how many elements a list has. */
export class SetLength extends BaseEvent<LengthArguments> {
  override exe(): void {
    const { target, len } = this.attribuate;
    const list = followed(this.dataMgr, this.dataMgr.getValue(target));
    const length = Array.isArray(list) ? list.length : 0;
    try {
      this.dataMgr.setValue(len, length);
      if (this.isOpenLog) this.sendLog('获取目标数组长度', len, `元素长度=${length}`);
    } catch (error) {
      AuthorLog.tell('setLength产生了一个错误', error);
    }
    this.exeFinish();
  }
}
