import { LayoutScript } from './LayoutScript';

/** Scales its owner until it just fits into the parent, where it stands in the middle of the ground. */
export class FitLayout extends LayoutScript {
  override refreshLayout(): void {
    const { owner } = this;
    const { parent, innerWidth, innerHeight } = owner;
    if (!parent || !innerWidth || !innerHeight) return;
    owner.scale = Math.min(parent.width / innerWidth, parent.height / innerHeight);
    owner.x = (parent.width - owner.width) / 2;
    owner.y = parent.height - owner.height;
  }
}
