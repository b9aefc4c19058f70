import { BaseEvent } from '../BaseEvent';

interface SplitArguments {
  target_obj?: string;
  separator?: string;
  /** The most pieces; below 0, how many of the last ones are dropped. */
  howmany?: number;
  result: string;
}

/** Splits a value's JSON text into a list: the pieces of a text keep its quotes. */
export class StrSplit extends BaseEvent<SplitArguments> {
  override exe(): void {
    const { target_obj, separator, howmany, result } = this.attribuate;
    if (target_obj) {
      const text = JSON.stringify(this.dataMgr.getValue(target_obj));
      const pieces = separator == null ? [text] : text.split(separator);
      const list = howmany ? pieces.slice(0, howmany) : pieces;
      this.dataMgr.setValue(result, list);
      if (this.isOpenLog) {
        const lines = [`分割符=${separator}`, `返回数组长度=${howmany}`, `返回数组=${JSON.stringify(list)}`];
        this.sendLog('分割字符串', target_obj, lines.join('\n'));
      }
    }
    this.exeFinish();
  }
}
