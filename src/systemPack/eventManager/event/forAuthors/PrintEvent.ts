import { SceneData } from '../../../SceneData';
import { isReference } from '../../../systemData/DataManager';
import { SystemLog } from '../../../tool/SystemLog';
import { Tools } from '../../../tool/Tools';
import { BaseEvent } from '../BaseEvent';
import { boundKey, withValue } from './boundKey';

/** Writes a line into the author's log. */
export class PrintEvent extends BaseEvent<{ key: string }> {
  override exe(): void {
    if (SceneData.isPreview) this._print(String(this.attribuate.key));
    this.exeFinish();
  }

  private _print(text: string): void {
    const line = { type: text, name: '', value: text };
    const key = boundKey(text);
    if (key !== undefined) {
      line.name = this.dataMgr.getTypeByKey(key).name;
      line.value = withValue(text, key, this._shown(this.dataMgr.getValue(key)));
    }
    SystemLog.instance.sendLog(line, SystemLog.funcType.data);
  }

  /** References as what they stand for. */
  private _shown(value: unknown): unknown {
    if (Array.isArray(value)) return value.map(each => (isReference(each) ? this._follow(each) : each));
    // What it has beside its source, the log shows only of one that stands alone.
    return isReference(value) ? { ...value, ...this._follow(value) } : value;
  }

  /** The source's fields, with the values that the reference has of its own. */
  private _follow(reference: { sourceKey: string }): object {
    const own = reference as Record<string, unknown>;
    const source = Tools.depCopy(this.dataMgr.getValue(reference.sourceKey)) ?? {};
    const fields = Object.entries(source).map(([name, field]) => [
      name,
      name in own ? { ...field, data: own[name] } : field,
    ]);
    return Object.fromEntries(fields);
  }
}
