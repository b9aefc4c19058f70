import { LayoutScript } from './LayoutScript';

/** Enlarges its owner until it covers the parent, from whose middle it then reaches past two of the edges. */
export class CoverLayout extends LayoutScript {
  override refreshLayout(): void {
    const { owner } = this;
    const { parent, innerWidth, innerHeight } = owner;
    if (!parent || !innerWidth || !innerHeight) return;
    owner.scale = Math.max(parent.width / innerWidth, parent.height / innerHeight);
    owner.x = (parent.width - owner.width) / 2;
    owner.y = (parent.height - owner.height) / 2;
  }
}
