import type { MaybeElement } from '../../../host/HostApi';
import { SALInterface } from '../sal/SALInterface';
import { LList } from './LList';

/** A scrolling list that cuts off what leaves its area, for items that are taller than itself. */
export class LClipList extends LList {
  /** Its area follows as soon as the list has its size. */
  protected override _createContainer(): MaybeElement {
    return SALInterface.SALShowContainer(1, 1);
  }
}
