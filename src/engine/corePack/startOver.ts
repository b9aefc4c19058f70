import { upper } from '../upper';
import { CoreObserver } from './CoreObserver';
import { getCurrentCore } from './coreLifecycle';
import { CustomItem } from './customUI/CustomItem';
import { ChapterTypeEnum } from './file/ChapterTypeEnum';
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
  const warning = '现在读到的位置不会保留。\n想留住它，请先存档。';
  const question = CoreObserver.instance.confirm('从头开始？', warning, '从头开始', '取消', begin);
  // Whatever closes the page takes it along.
  page.once(NqEvent.UIEVENT.REMOVE_FROME_STAGE, () => {
    question.show = false;
  });
}

/** Behind an ending there is nothing more to read; a chapter that only stops may go on one day. */
function hasPlace(): boolean {
  const core = getCurrentCore();
  return Boolean(core) && !(core!._finish && core!.chapterType === ChapterTypeEnum.ENDING);
}
