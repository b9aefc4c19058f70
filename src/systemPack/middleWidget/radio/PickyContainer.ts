import { Container } from '../Container';
import type { CultivateDisplayObject } from '../CultivateDisplayObject';

/** A container that takes children of one kind only. */
export class PickyContainer<Item extends CultivateDisplayObject> extends Container {
  constructor(private readonly _Kind: new () => Item) {
    super();
  }

  get items(): Item[] {
    return this._childList as Item[];
  }

  /** Another child stays outside, and the author is told. */
  override addChild(child: CultivateDisplayObject): void {
    if (child instanceof this._Kind) super.addChild(child);
    else console.warn('RadioGroup 不能添加非 RadioImgView的容器');
  }
}
