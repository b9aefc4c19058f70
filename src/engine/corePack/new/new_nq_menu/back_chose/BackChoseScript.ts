/*
 * Shows the choices on the way that the reader has come as a sideways list, or an empty state if
 * there are none. Arriving on stage reads that way from the current core, hands the chapters
 * around it to the data store and builds the list once the store calls back. From then on
 * _itemIndex is the shared state: _turn moves it together with the list, and _showTurns derives
 * the two paging buttons from it. Leaving for good disposes the list, resumes the held story and
 * clears NqCommon.isStoreBack.
 */
import { GloablData } from '../../../../decodeChapterData/GloablData';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NqCommon } from '../../../../sal/NqCommon';
import type { CorePath } from '../../../core/rebuild/readerPath';
import { getCurrentCore } from '../../../coreLifecycle';
import { CustomUIStatic } from '../../../customMenuUI/CustomUIStatic';
import { CustomFunc } from '../../../customMenuUI/func/CustomFunc';
import { type ChoicePoint, chaptersAround, choicePoints } from '../../../ending/storeBack/choicePoints';
import { EndingRestoreUI } from '../../../ending/storeBack/EndingRestoreUI';
import { StoreBackList } from '../../../ending/storeBack/StoreBackList';
import { ParseGameView } from '../../../ParseGameView';
import { startOver } from '../../../startOver';
import { NqEvent } from '../../common/NqEvent';
import { NqScript } from '../../components/NqScript';
import { StoryInset } from '../StoryInset';

/** Between two choices, in design pixels. */
const SPACING = 100;
/** How long the way to the next choice takes, in milliseconds. */
const TURN = 200;

/** The page on which the reader goes back to one of his last choices and chooses again. */
export class BackChoseScript extends NqScript {
  private _isInit = false;
  private _choices?: StoryInset<StoreBackList>;
  /** The choice in view; 0 is the oldest. */
  private _itemIndex = 0;
  /** Holds the story, also while another page takes this one's place. */
  private _gameObj: ParseGameView | null = null;

  /** A page that comes back keeps what it had. */
  override onAddToStage(): void {
    if (this._isInit) return;
    // Set before the chapters are asked for, so that a second arrival during the wait doesn't
    // start another round.
    this._isInit = true;
    NqCommon.isStoreBack = true;
    // Until the records are known, neither the empty state nor the list is right, so both stay
    // hidden.
    this.owner.showParts({ noStageView: false, backListGroup: false });
    // Without a core or a way, the text of an empty list keeps JSON.parse from failing.
    const way: CorePath = JSON.parse(getCurrentCore()?.decodeCoreData?.getWay() ?? '[]');
    const store = GloablData.instance;
    store.addChapterDetial(chaptersAround(way, store._allDataStore), () => {
      // The page may be gone by the time the chapters are there. The store is read in here because
      // the choices are to be found with those chapters in it.
      if (this.owner && !this.owner.isDispose) this._initView(choicePoints(way, store._allDataStore));
    });
  }

  override onDestory(): void {
    this._choices?.dispose();
    this._choices = undefined;
    ParseGameView.resumeGameView(this._gameObj);
    this._gameObj = null;
    NqCommon.isStoreBack = false;
  }

  handleBack(): void {
    this.playButtonEffect();
    // NqMenuScript sends 'menu_view' along as the origin, so the reader lands there again. Without
    // an origin the whole menu closes.
    const from = this.owner.showPageEvt?.from;
    if (from) this.owner.dispatchWith(NqEvent.UIEVENT.CHANGE_PAGE, from);
    else CustomFunc.instance.observe.notice(CustomUIStatic.CLOSE_ALL);
  }

  handleToReadFile(): void {
    this.playButtonEffect();
    this.owner.dispatchWith(NqEvent.UIEVENT.CHANGE_PAGE, 'read_file_view');
  }

  handleResetStart(): void {
    startOver(this.owner);
  }

  hanldeUpPage(): void {
    this._turn(-1);
  }

  hanldeDownPage(): void {
    this._turn(1);
  }

  /** The records come newest first. */
  private _initView(records: ChoicePoint[]): void {
    const hasChoices = records.length > 0;
    this.owner.showParts({
      bg: !hasChoices,
      noStageView: !hasChoices,
      backListGroup: hasChoices,
      // In its place there is the head of the story's page.
      backBtn: !hasChoices,
    });
    if (hasChoices) this._initChoseList(records);
  }

  private _initChoseList(records: ChoicePoint[]): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    this._gameObj = ParseGameView.parseGameView();
    const list = new StoreBackList(records, SCREEN_WIDTH, SCREEN_HEIGHT);
    this._choices = new StoryInset(this.part('backListSp') ?? this.owner, list);
    list.isVertical = false;
    list.itemSpacing = SPACING * BASE_RATIO_SCALE;
    // The list already holds this same array, and reverse works in place, so a copy is turned
    // round. Of three records the oldest gets index 0 and the newest index 2, where the page
    // opens.
    for (const record of [...records].reverse()) {
      const item = new EndingRestoreUI(record);
      item.itemWidth = item.getWidth();
      item.itemHeight = item.getHeight();
      list.addItem(item);
    }
    list.drawItems();
    this._itemIndex = records.length - 1;
    // The duration comes first: 0 jumps at once, while _turn passes TURN.
    list.moveToIndex(0, this._itemIndex);
    list.drawCanvasIndex(this._itemIndex);
    this._showTurns();
    list.ShowItemChangeCallBack = indexes => {
      for (const index of indexes) list.drawCanvasIndex(index);
      this._showTurns();
    };
  }

  private _turn(step: number): void {
    this.playButtonEffect();
    const index = this._itemIndex + step;
    const list = this._choices?.view;
    // Stops at both ends: from index 0 a step back looks up -1, and from the last of three a step
    // on looks up 3, and neither has an item. It also covers taps while there is no list.
    if (!list?.items?.[index]) return;
    this._itemIndex = index;
    list.moveToIndex(TURN, index);
    this._showTurns();
  }

  private _showTurns(): void {
    // Without a list this is -1, so both buttons are hidden. With a single choice it's 0, with the
    // same result.
    const last = (this._choices?.view.items?.length ?? 0) - 1;
    this.owner.showParts({ upPageBtn: this._itemIndex > 0, downPageBtn: this._itemIndex < last });
  }
}
