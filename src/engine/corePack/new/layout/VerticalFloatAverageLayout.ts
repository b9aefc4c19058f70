import { FloatLayout } from './FloatLayout';

/** Spread over the owner's height, their middles at equal distances. */
export class VerticalFloatAverageLayout extends FloatLayout {
  override onResize(): void {
    const { childList, height } = this.owner;
    const distance = height / (childList.length + 1);
    for (const [at, child] of childList.entries()) child.y = (at + 1) * distance - child.height / 2;
  }
}
