import { SkinMap } from '../customView/SkinMap';
import type { Attributes } from '../interface/CultivateInterface';
import { SceneData } from '../SceneData';
import { type LayoutNode, Tools } from '../tool/Tools';
import { UIBaseView } from './UIBaseView';

interface Showcase extends UIBaseView {
  init(layout: LayoutNode): void;
}

const SHOWCASE = 'ShopWin';

/** An attribute that holds JSON: its quotes may be single ones or entities, and keys may stand in double braces. */
const toJson = (text?: string) =>
  text && Tools.htmlFilter(text.replaceAll("'", '"').replace(/\{\{|\}\}/g, '"'));

/**
 * Puts a showcase beside itself and takes no place of its own. Layouts don't come to it: their builder makes the
 * showcases that they include by itself.
 */
export class Include extends UIBaseView {
  private _showcase?: Showcase;

  /** Builds the showcase, and builds it anew for other data. None of the usual attributes is its own. */
  override setAttributes(attributes: Attributes): void {
    if (this._showcase && !attributes.data) return;
    this._showcase?.dispose();
    this._showcase = this._build({
      ...attributes,
      data: toJson(attributes.data),
      bindEvents: toJson(attributes.bindEvents),
      interfaceEvents: toJson(attributes.interfaceEvents),
    });
  }

  private _build(attribute: Attributes): Showcase | undefined {
    if ((attribute.type ?? SHOWCASE) !== SHOWCASE) return undefined;
    const layout = SceneData.getIncludeXml({ name: 'Include', attribute }, this.scene?.isSys);
    const showcase = layout && (SkinMap.getClass(SHOWCASE, attribute) as Showcase | null);
    if (!showcase) return undefined;
    (this.parent as UIBaseView | null)?.addChild(showcase);
    showcase.init(layout);
    return showcase;
  }
}
