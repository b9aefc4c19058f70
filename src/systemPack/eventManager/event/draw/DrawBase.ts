import { UIBaseViewScript } from '../../../component/UIBaseViewScript';
import type { ScriptOwner } from '../../../interface/CultivateInterface';
import { UIBaseView } from '../../../middleWidget/UIBaseView';
import { Tools } from '../../../tool/Tools';
import { BaseEvent } from '../BaseEvent';

/** The widget's attributes, as the author wrote them down. */
export type DrawArguments = Record<string, unknown>;

/**
 * Adds a widget to the scene, or to the showcase, that the script belongs to. The script goes on when the widget has
 * loaded; saves leave it out.
 */
export abstract class DrawBase<Widget extends UIBaseView> extends BaseEvent<DrawArguments> {
  override exe({ view }: ScriptOwner): void {
    this.sendMessage();
    const widget = this.createWidget();
    const attributes = Tools.depCopy(this.attribuate);
    this.rename(attributes);
    view.addChild(widget);
    let isLoaded = false;
    widget.once(
      UIBaseView.LOAD_COMPLETE,
      this.later(() => {
        isLoaded = true;
        this.release();
      }),
    );
    view.writeFrom(this.dataMgr, () => this.apply(widget, attributes));
    // Only now: while it takes its attributes, an opacity of 1 is opaque.
    widget.addComponent(new UIBaseViewScript());
    widget.registToScene();
    if (!isLoaded) this.lock();
  }

  sendMessage(): void {
    if (!this.isOpenLog) return;
    const { type, value } = this.logTexts(this.attribuate);
    if (type) this.sendLog(type, this.attribuate.alias as string, value);
  }

  protected abstract createWidget(): Widget;

  /** Gives attributes the names that the widget knows. */
  protected rename(_attributes: DrawArguments): void {}

  protected apply(widget: Widget, attributes: DrawArguments): void {
    widget.setAttributes(attributes);
  }

  protected logTexts(_attributes: DrawArguments): { type?: string; value: string } {
    return { value: '' };
  }
}
