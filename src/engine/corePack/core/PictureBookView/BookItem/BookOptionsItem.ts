import { WindowStatic } from '../../../../root/WindowStatic';
import type { ShowTextDiff } from '../../cmdEvent/ShowTextDiff';
import { BookViewExButtonMgr } from '../../ExButton/BookViewExButtonMgr';
import { BookListBaseItem } from '../BookList/BookListBaseItem';
import type { BookOptionsData } from './BookOptionsData';
import { centre } from './places';

/** A choice on the page of a picture book. It can be made anew as long as it stands there. */
export class BookOptionsItem extends BookListBaseItem {
  readonly cmd: ShowTextDiff;
  /** The node that holds the choice. */
  readonly s_id: string;
  readonly optionView: BookViewExButtonMgr;
  /** Called when the finger comes down on an option. */
  onPress?: () => void;
  private _onDelete?: (index: number, choice: ShowTextDiff) => void;

  constructor(readonly optionData: BookOptionsData) {
    super();
    this.cmd = optionData.cmd!;
    this.s_id = String(this.cmd.data[0]?.s_id ?? this.cmd.sid);
    this.optionView = new BookViewExButtonMgr(optionData.isAddClick);
    this.optionView.addEventListener(BookViewExButtonMgr.IS_RE_SELECT, (choice: ShowTextDiff) =>
      this._onDelete?.(optionData.index, choice),
    );
    this.addChild(this.optionView);
  }

  /** Options show their touches to what they stand in. */
  _tdown(): void {
    this.onPress?.();
  }

  override initUI(isRestore = false): void {
    const { optionView, cmd } = this;
    const { selectIId } = this.optionData;
    if (isRestore) optionView.chosen = cmd.selectIndex;
    optionView.show_text_diff(cmd, this._look as never);
    optionView.setReadyComplete(() => {
      if (selectIId) optionView.selectIId(selectIId);
      centre(optionView, this._look.diff_text.viewport.w * WindowStatic.BASE_RATIO_SCALE);
      // Without an option that the reader could take, nothing is there.
      if (this.height === 0) this.itemSpace = 0;
      this.dispatch(BookListBaseItem.ITEM_LOAD_COMPLETE);
    });
  }

  override settle(): void {
    this.optionView.settle();
  }

  /** Called when the reader chooses: what followed the choice is to go. */
  setNeedDeleteCallBack(callback: (index: number, choice: ShowTextDiff) => void): void {
    this._onDelete = callback;
  }

  /** The reader taps the page while this is the last entry. */
  clickStatus(): void {
    this.optionView.clickStatus();
  }
}
