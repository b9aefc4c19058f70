import { FloatLayout } from './FloatLayout';

/** One beside the other, from the left. */
export class HorizonFloatLayout extends FloatLayout {
  override onResize(): void {
    let x = 0;
    for (const child of this.owner.childList) {
      child.x = x;
      x += child.width;
    }
  }
}
