import type { Container } from '../Container';
import type { ImgView } from '../picture/ImgView';

/** Shows the filled part of a bar by the size of the frame around the fill. */
export abstract class BaseProgressMode {
  /** Between the track's edge and the fill. */
  padding = 0;

  constructor(
    protected readonly bg: ImgView,
    protected readonly fg: ImgView,
    protected readonly fgParent: Container,
  ) {}

  /** Takes the filled part, 0 to 1. */
  abstract exeCute(fraction: number): void;
}

/** Fills from the left. */
export class LeftProgressMode extends BaseProgressMode {
  override exeCute(fraction: number): void {
    this.fgParent.width = (this.bg.width - 2 * this.padding) * fraction;
  }
}

/** Fills from the right. */
export class RightProgressMode extends BaseProgressMode {
  override exeCute(fraction: number): void {
    this.fgParent.width = (this.bg.width - 2 * this.padding) * fraction;
    this.fg.right = 0;
    this.fgParent.right = this.padding;
  }
}

/** Fills from the top. */
export class TopProgressMode extends BaseProgressMode {
  override exeCute(fraction: number): void {
    this.fgParent.height = (this.bg.height - 2 * this.padding) * fraction;
    this.fg.y = 0;
  }
}

/** Fills from the bottom. */
export class BottomProgressMode extends BaseProgressMode {
  override exeCute(fraction: number): void {
    this.fgParent.height = (this.bg.height - 2 * this.padding) * fraction;
    this.fg.bottom = 0;
    this.fgParent.bottom = this.padding;
  }
}
