import { FloatLayout } from './FloatLayout';

/** Spread over the owner's width, their middles at equal distances. */
export class HorizontalFloatAverageLayout extends FloatLayout {
  override onResize(): void {
    const { childList, width } = this.owner;
    const distance = width / (childList.length + 1);
    for (const [at, child] of childList.entries()) child.x = (at + 1) * distance - child.width / 2;
  }
}
