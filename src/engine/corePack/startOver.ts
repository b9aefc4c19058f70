import { upper } from '../upper';
import { CustomItem } from './customUI/CustomItem';
import { askToLeave, hasPlace } from './leavePlace';
import { NqEvent } from './new/common/NqEvent';
import type { NqSprite } from './new/new_nq_ui/NqSprite';

/**
 * Begins the work again, at the tap of a button on a page of the menu or of an ending. Who would lose his place by it
 * is asked first; meanwhile the page stays, and below it the story stands still.
 */
export function startOver(page: NqSprite): void {
  CustomItem.PlaySysBtnSe();
  const begin = () => upper.coreMgrFun.rebackTitle();
  if (!hasPlace()) {
    begin();
    return;
  }
  const question = askToLeave(begin);
  // Whatever closes the page takes it along.
  page.once(NqEvent.UIEVENT.REMOVE_FROME_STAGE, () => {
    question.show = false;
  });
}
