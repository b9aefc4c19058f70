/*
 * Works out the value, finds the widget by its alias, cuts the attribute's tie to variables and
 * then writes it. For a picture on an ImgView or a Button the script stays locked until loading
 * completes; otherwise the event counts as finished before the attribute is written.
 */
import type { ScriptOwner } from '../../interface/CultivateInterface';
import { Button } from '../../middleWidget/Button';
import { ImgView } from '../../middleWidget/picture/ImgView';
import { UIBaseView } from '../../middleWidget/UIBaseView';
import { unfollow } from '../../systemData/BindViewExample';
import { BaseEvent } from './BaseEvent';

interface ModifyAttributeArguments {
  alias: string;
  attributeName: string;
  /** May name variables as "#i{key}". */
  attributeValue: unknown;
}

/** Sets an attribute of a widget, which follows no variable any more. A new picture is waited for. */
export class ModifyAttribute extends BaseEvent<ModifyAttributeArguments> {
  override exe(owner: ScriptOwner): void {
    const { alias, attributeName } = this.attribuate;
    const value = this._readValue();
    if (this.isOpenLog) this.sendLog('修改属性', alias, `变量名=[${attributeName}]\n变量值=[${value}]`);
    const target = this.widgetIn(owner, alias);
    if (!target) {
      this.exeFinish();
      return;
    }
    unfollow(target, attributeName);
    target.dispatch(UIBaseView.DEPEND_DATA_CHANGE, [attributeName, value]);
    // An empty `src` gives nothing to load, so nothing is waited for.
    const isPicture = attributeName === 'src' && Boolean(value);
    if (isPicture && (target instanceof ImgView || target instanceof Button)) {
      this.lock();
      // The listener is in place before `setAttributes` below, so that a picture which completes
      // at once is still heard.
      target.once(
        UIBaseView.LOAD_COMPLETE,
        this.later(() => this.release()),
      );
    } else this.exeFinish();
    owner.view.writeFrom(this.dataMgr, () => target.setAttributes({ [attributeName]: value }));
  }

  private _readValue(): unknown {
    const { attributeValue } = this.attribuate;
    // Only text with "#i" is converted: "#i{key}" with 12 in the variable ends as the number 12,
    // whereas a plain "12" stays text.
    if (typeof attributeValue !== 'string' || !attributeValue.includes('#i')) return attributeValue;
    const text = this.dataMgr.replaceI(attributeValue);
    return Number.isNaN(Number(text)) ? text : Number(text);
  }
}
