import { FloatLayout } from './FloatLayout';

/** One below the other, from the top. */
export class VerticalFloatLayout extends FloatLayout {
  override onResize(): void {
    let y = 0;
    for (const child of this.owner.childList) {
      child.y = y;
      y += child.height;
    }
  }
}
