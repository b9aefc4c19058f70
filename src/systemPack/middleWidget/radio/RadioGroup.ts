import type { CultivateDisplayObject } from '../CultivateDisplayObject';
import { PictureState } from '../picture/PictureTouches';
import { PickyContainer } from './PickyContainer';
import { RadioImgView } from './RadioImgView';

/** Pictures of which one at most is selected. */
export class RadioGroup extends PickyContainer<RadioImgView> {
  /** Selected last; a second tap may have let it go since. */
  selectTarget?: RadioImgView;

  constructor() {
    super(RadioImgView);
  }

  override addChild(child: CultivateDisplayObject): void {
    super.addChild(child);
    if (child.parent !== this) return;
    child.removeEventListener('dataChange', this._onChange);
    child.addEventListener('dataChange', this._onChange, this);
  }

  /** Lets the others go. */
  focusSelect(): void {
    for (const item of this.items) {
      if (item !== this.selectTarget && item.select) item.changeStatus(PictureState.NORMAL);
    }
  }

  private _onChange({ target, select }: { target: RadioImgView; select: boolean }): void {
    if (!select) return;
    this.selectTarget = target;
    this.focusSelect();
    this.dispatch('dataChange', target);
  }
}
