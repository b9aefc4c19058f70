import { Tools } from '../../../tool/Tools';
import { BaseEvent } from '../BaseEvent';
import { takeFrom } from './scriptValues';

interface SetListArguments {
  /** The key of a list, or those of its elements. */
  source_obj: string | string[];
  target_obj: string;
}

/** Gives a variable a whole list. */
export class SetList extends BaseEvent<SetListArguments> {
  override exe(): void {
    const { source_obj, target_obj } = this.attribuate;
    const list = Array.isArray(source_obj)
      ? source_obj.map(key => takeFrom(this.dataMgr, key))
      : this._listFrom(source_obj);
    if (this.isOpenLog) {
      const text = JSON.stringify(list);
      const lines = [
        `需要被赋值的对象 = 系统变量：${target_obj}:${text}`,
        `赋值对象 = 系统变量：${source_obj}:${text}`,
      ];
      this.sendLog('数组赋值', '', lines.join('\n'));
    }
    this.dataMgr.setValue(target_obj, list);
    this.exeFinish();
  }

  /** The value may be a list's JSON text. A list of constants becomes one of references. */
  private _listFrom(key: string): unknown {
    const value = this.dataMgr.getValue(key);
    const list = Tools.readJson(value, value);
    if (list == null || !key.includes('constant_lib')) return Tools.depCopy(list);
    const source = this.dataMgr.cheakBineText(key);
    return Array.isArray(list) ? list.map((_, at) => ({ sourceKey: `${source}-${at}` })) : [];
  }
}
