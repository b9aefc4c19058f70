import { LList } from '../../../root/LList';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { upper } from '../../../upper';
import { checkLogin, isLogin } from '../../../utils/misc';
import { NPromise } from '../../../utils/NPromise';
import type { CmdSquecence } from '../../createScript/CmdSquecence';
import { CustomItem } from '../../customUI/CustomItem';
import { UploadExData } from '../../data/UploadExData';
import type { UIDescription } from '../../file/UIData';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { atlases } from './atlases';
import { ChoiceOptions } from './ChoiceOptions';
import type { ExButton } from './ExButton';

/** The answer of conditions that hold. */
const MET = 'true';

/**
 * A choice on the page of a picture book. Its options stay there: the reader may scroll back and choose again, and the
 * story goes on from that choice.
 */
export class BookViewExButtonMgr extends ChoiceOptions {
  /** Dispatched here after every choice, with its command: what followed the choice is to go from the page. */
  static readonly IS_RE_SELECT = 'is_re_select';

  /** The node that holds the choice; none for a choice of chapters. */
  currentSq: CmdSquecence | null = null;
  /** Whether a tap on an option is meant to choose it: the page may have brought it under the finger. */
  isMeant = (_option: ExButton) => true;
  private _onReady: (() => void) | null = null;
  private _isSettled = false;

  /** On a page that is rebuilt: the place of the option that was chosen here, whose conditions held then. */
  chosen = -1;

  /** Without `isClick` the options are only looked at. */
  constructor(public isClick = true) {
    super();
  }

  override show_text_diff(choice: ShowTextDiff, ui: UIDescription): void {
    atlases.options = atlases.pictureBook;
    this._take(choice, ui);
    this.currentSq = choice.isSwitchChapter ? null : choice.core.getCmd(this._choiceSid);
    this._offer();
  }

  /** The page has come to rest with the options on it. */
  settle(): void {
    this._isSettled = true;
    this._checkComplete();
  }

  /** Called once the options stand on the page with their pictures, always after this call. */
  setReadyComplete(callback: () => void): void {
    this._onReady = callback;
  }

  /** As tall as its options, and never scrolled: the page is. */
  override setViewPort(): void {
    const list = new LList(WindowStatic.SCREEN_WIDTH, 0, false);
    list.isNeedOptimize = false;
    list.itemSpacing = this.uiData.space * WindowStatic.BASE_RATIO_SCALE;
    this._setList(list);
  }

  override checkButtonData(): NPromise<void> {
    return new NPromise(done => {
      super.checkButtonData().then(() => {
        this._loadButtons(() => {
          this._onReady?.();
          done();
        });
      });
    });
  }

  override createButtons(results: readonly (string | undefined)[]): void {
    super.createButtons(results.map((result, at) => (at === this.chosen ? MET : result)));
    if (this.chosen >= 0) this._mark(this._buttons[this.chosen]);
  }

  /** The options are there at once, and can be tapped one after another. */
  override setAnimationIn(): void {
    const time = this._time;
    this.addEventListener(LSprite.ENTER_FREAM, this.updateCallBack, this);
    const entries = this._buttons.map((button, at) => this._wake(button, Math.floor(time / (at + 1))));
    NPromise.all(entries).then(
      this._whileShown(() => {
        this.removeUpdateCallBack();
        this.updateCallBack();
        this.setWaitSelectStatus();
        this._checkComplete();
      }),
    );
  }

  /** Also while an earlier choice is still being counted. */
  override clickItem(button: ExButton): void {
    if (!this.isMeant(button) || !checkLogin()) return;
    this.resetVisible();
    if (!this._mayTake(button)) return;
    const choice = this.eventData;
    // Only the platform remembers earlier choices: elsewhere they would be gone after a load.
    if (!this._isCounted) for (const each of this._buttons) each.isSelected = false;
    button.isCurrentSelect = true;
    this.setSelect(button);
    this._currentStatus = ChoiceOptions.SHOW_PROGRESS;
    UploadExData.instance.uploadExButtonInfo(choice);
    this.reSelect(choice);
  }

  override setSelect(button: ExButton): void {
    this.currentSq?.reopen();
    super.setSelect(button);
  }

  /** Puts the story back on the choice. */
  reSelect(choice: ShowTextDiff): void {
    const node = this.currentSq;
    // What is chosen in a picture of an earlier moment changes nothing here.
    if (!node || choice.core.isStory === false) return;
    upper.coreMgrFun.getCurrentCore()?.setCurrentSq(node);
    choice.finish = false;
    choice.core.restoreDiffSid(choice.sid);
    this.dispatch(BookViewExButtonMgr.IS_RE_SELECT, choice);
    choice.core.refresh(node);
  }

  /** Marks the option that a saved page was left with. */
  selectIId(optionId: number | string): void {
    this._loadButtons(() => {
      this._mark(this._buttons.find(({ exData }) => String(exData.i_id) === String(optionId)));
      if (this._isCounted) for (const button of this._buttons) button.showProgress();
    });
  }

  resetVisible(): void {
    for (const button of this._buttons) button.resetVisible();
  }

  /** Lets the story go on, after some milliseconds; the options stay. */
  override setAnimationOut(delay = 0): void {
    this._clearLeave();
    this.tempT = SALInterface.SAL_setTimeout(
      this._whileShown(() => this._goOn()),
      delay,
    );
  }

  protected override _choose(index: number): void {
    this.eventData.selectIndex = index;
    this._mark(this._buttons[index]);
    this._showShares();
    this._goOn();
  }

  /** A reader without a login sees no shares. */
  protected override _takeShares(reply: Parameters<ChoiceOptions['_takeShares']>[0]): void {
    if (!isLogin()) return;
    super._takeShares(reply);
    this._showShares();
  }

  /** They also stand there when the choice was made elsewhere, or before the page was rebuilt. */
  private _showShares(): void {
    const isChosen = this._buttons.some(({ isCurrentSelect }) => isCurrentSelect);
    if (!isChosen || !this._isCounted || !NqCommon.isShowDiffProp || this.isSendAjax) return;
    for (const button of this._buttons) button.showProgress();
  }

  private _checkComplete(): void {
    const { eventData: choice } = this;
    const isAwake = this._currentStatus === ChoiceOptions.FADE_IN;
    if (!this._isSettled || !isAwake) return;
    if (choice.getShowComplete()) {
      this._beTakenUp();
      return;
    }
    choice.showComplete = true;
    if (NqCommon.recordMode) this.followRecorder();
  }

  /** A recording that has come back to the page may have found its options asleep. */
  private _beTakenUp(): void {
    const { videoMgr, coreMgrFun } = upper;
    const { core } = this.eventData;
    if (NqCommon.recordMode && !videoMgr?.isWayOver && coreMgrFun.getCurrentCore() === core)
      videoMgr?.takeUp(core);
  }

  private _mark(button?: ExButton): void {
    if (!button) return;
    button.isCurrentSelect = true;
    button.isSelected = true;
  }

  private _goOn(): void {
    const choice = this.eventData;
    this._currentStatus = ChoiceOptions.NONE;
    this._tell(ChoiceOptions.EX_BUTTON_FADE_SENCE_ANIMATION, this._time);
    // The scene hears that the options have left before the story goes on.
    const finish = this._whileShown(() => {
      choice.finish = true;
    });
    Promise.resolve().then(finish);
  }

  private _loadButtons(done: () => void): void {
    NPromise.all(this._buttons.map(button => button.load())).then(this._whileShown(done));
  }

  private _wake(button: ExButton, time: number): NPromise<void> {
    button.visible = true;
    return new NPromise(done => {
      button.fadeTo(1, time, () => {
        this.playSe(this.uiData);
        button.setClickCallBack(picked => {
          if (this.isClick) this.clickItem(picked);
        });
        button.setDownCallBack(() => {
          if (this.isClick) CustomItem.PlaySysBtnSe();
        });
        done();
      });
    });
  }
}
