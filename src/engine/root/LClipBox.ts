import type { MaybeElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { LDisplayObject } from './LDisplayObject';

/** A node of a fixed size in pixels that cuts off what leaves it. */
export class LClipBox extends LDisplayObject {
  protected override _createContainer(width = 0, height = 0): MaybeElement {
    return SALInterface.SALShowContainer(width, height);
  }
}
