import type { MaybeElement } from '../../../host/HostApi';
import type { LSprite } from '../root/LSprite';

/** The stage's size at the start, which it keeps: its scale against that size is always 1. */
export class Adaptation {
  static scaleX = 1;
  static scaleY = 1;
  static standardScale = 1;

  /** In pixels. */
  readonly initWidth = windowInfo.width;
  readonly initHeight = windowInfo.height;

  constructor(
    readonly stage: LSprite,
    readonly canvas: MaybeElement,
  ) {}
}
