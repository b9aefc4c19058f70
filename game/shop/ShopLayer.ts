import { OContainer } from '../display/OContainer';
import { rt } from '../runtime/globals';

/** Lies over a whole shop and keeps touches from it, until it's closed. */
export abstract class ShopLayer extends OContainer {
  constructor() {
    super(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
  }

  override dispose(): void {
    if (this.parent instanceof OContainer) this.parent.removeChild(this);
    else super.dispose();
  }
}
