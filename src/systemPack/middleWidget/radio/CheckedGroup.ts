/*
 * Takes only CheckedImgView children and reads their selection as one list of flags per set, in
 * child order.
 */
import { CheckedImgView } from './CheckedImgView';
import { PickyContainer } from './PickyContainer';

/** Several sets of pictures to select. */
export class CheckedGroup extends PickyContainer<CheckedImgView> {
  constructor() {
    super(CheckedImgView);
  }

  get select(): boolean[][] {
    return this.items.map(item => item.select);
  }
}
