import { PickyContainer } from './PickyContainer';
import { RadioImgView } from './RadioImgView';

/** Pictures that are selected each by itself. */
export class CheckedImgView extends PickyContainer<RadioImgView> {
  constructor() {
    super(RadioImgView);
  }

  get select(): boolean[] {
    return this.items.map(item => item.select);
  }
}
