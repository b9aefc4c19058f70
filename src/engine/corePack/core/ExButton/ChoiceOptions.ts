import { AudioMgr } from '../../../root/AudioMgr';
import { down } from '../../../root/designPixels';
import type { LDisplayObject } from '../../../root/LDisplayObject';
import type { LList } from '../../../root/LList';
import { LSprite } from '../../../root/LSprite';
import { PublicWatch } from '../../../root/PublicWatch';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { isOnWorkPage } from '../../../sal/workPage';
import { upper } from '../../../upper';
import { checkLogin } from '../../../utils/misc';
import { NPromise } from '../../../utils/NPromise';
import { ReplayViewData } from '../../data/ReplayViewData';
import { UIData, type UIDescription } from '../../file/UIData';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { isTrueResult } from '../cmdEvent/VarCompare';
import type { ChoiceLook, ChoiceTimes } from './choiceLook';
import { ExButton } from './ExButton';
import { OptionTests } from './OptionTests';
import { ReaderShares, type SharesReply } from './ReaderShares';
import { RecordedBranch } from './RecordedBranch';

/** Title of an option whose conditions the reader doesn't meet. */
const GREY = [167, 167, 167];
/** Milliseconds, for looks that don't say how long options take to come in. */
export const MOVE_TIME = 200;

/**
 * The options of a choice, wherever they stand: those whose conditions aren't met are grey, the reader takes one of the
 * others, and the reading platform's own page shows how many readers took each.
 */
export abstract class ChoiceOptions extends LSprite {
  static readonly NONE = 0;
  /** The options have come in and wait for a tap. */
  static readonly FADE_IN = 1;
  static readonly WAIT_SELECT = 2;
  static readonly SHOW_PROGRESS = 3;
  /** The shares of readers are on show; a tap on the scene goes on. */
  static readonly SHOW_PROGRESS_END = 4;

  // Notices on the common bus. The last argument of each is the core of the choice.
  /** The options' places on the screen, at every frame while they come in: a list of `x` and `y` in fractions. */
  static readonly EX_BUTTON_MOVE_ANIMATION = 'exbuttonmoveanimation';
  /** The options begin to come in; with the height of their area in screen pixels, the top margin added. */
  static readonly EX_BUTTON_MOVE_ANIMATION_START = 'exbuttonmoveanimationstart';
  /** They have come in; with the height of their area in screen pixels. */
  static readonly EX_BUTTON_MOVE_ANIMATION_FINISH = 'exbuttonmoveanimationfinish';
  /** They leave; with the time that it takes in milliseconds. */
  static readonly EX_BUTTON_FADE_SENCE_ANIMATION = 'exbuttonfadesenceanimation';

  isUseProgress = true;
  /** How long the shares of readers stay, in milliseconds. */
  showSelectProgress = 2000;
  moveTime = MOVE_TIME;
  /** The choice is being counted: taps wait for the answer. */
  isSendAjax = false;
  uiData!: ChoiceLook;
  eventData!: ShowTextDiff;

  protected _list: LList | null = null;
  protected _currentStatus = ChoiceOptions.NONE;
  protected _uiAniData: ChoiceTimes = {};
  /** As a fraction of the screen. */
  protected _paddingTop = 0;
  /** The leave that is still to come. */
  protected tempT: number | null = null;
  /** Changes with every choice, so that what comes late for an older one can be told. */
  protected _showing = 0;
  /** With their titles as they are now: a loop may offer them again, with other values, before they're built. */
  private _options: ShowTextDiff['data'] = [];
  private _shares?: ReaderShares;
  private _tests: OptionTests | null = null;
  /** For recordings. */
  private _branch!: RecordedBranch;
  private _chosenBefore: number | null = null;

  abstract show_text_diff(choice: ShowTextDiff, ui: UIDescription): void;

  /** Makes room for new options. */
  abstract setViewPort(): void;

  /** The options have been built. */
  abstract setAnimationIn(): void;

  /** The reader taps an option. */
  abstract clickItem(button: ExButton): void;

  /** Goes on with the story, at once or after some milliseconds. */
  abstract setAnimationOut(delay?: number): void;

  /** Goes on with an option that needs no tap. */
  protected abstract _choose(index: number): void;

  /** Tests the conditions of all options; completes when the options have been built. */
  checkButtonData(): NPromise<void> {
    const tests = new OptionTests(this.eventData);
    this._tests = tests;
    this.addEventListener(LSprite.ENTER_FREAM, this.update, this);
    return new NPromise(done => {
      tests.results.then(
        this._whileShown((results: (string | undefined)[]) => {
          if (NqCommon.recordMode) {
            this._branch.ask(results.flatMap((result, index) => (isTrueResult(result) ? [index] : [])));
          }
          this.createButtons(results);
          done();
        }),
      );
    });
  }

  /** One step of the tests under way. */
  update(): void {
    this._tests?.update();
  }

  /** Builds the options, those that the reader can't take in grey. Without any that he can, the choice is over. */
  createButtons(results: readonly (string | undefined)[]): void {
    this._endTests();
    const met = results.map(result => isTrueResult(result));
    if (met.includes(true) || NqCommon.isRealView || NqCommon.isStoreBack) this._addButtons(met);
    if (this._buttons.length > 0) {
      this._list!.drawItems();
      this.setAnimationIn();
    } else this._passBy();
  }

  /** Tells the scene where the options are. */
  updateCallBack(): void {
    const list = this._list;
    if (!list) return;
    const top = list.getScreenY() - this.getScreenY();
    const places = this._buttons.map(button => ({
      x: list.x + button.relayX,
      y: top + button.y - this._paddingTop,
    }));
    this._tell(ChoiceOptions.EX_BUTTON_MOVE_ANIMATION, places);
  }

  removeUpdateCallBack(): void {
    this.removeEventListener(LSprite.ENTER_FREAM, this.updateCallBack, this);
  }

  playSe({ show_se }: Pick<ChoiceLook, 'show_se'>): void {
    if (NqCommon.isBackStoreView || !show_se) return;
    AudioMgr.getInstance().playSysSe(UIData.BASE_URL + show_se);
  }

  setWaitSelectStatus(): void {
    this._currentStatus = ChoiceOptions.FADE_IN;
  }

  setSelect(button: ExButton): void {
    const wasSelected = button.isSelected;
    button.isSelected = true;
    this.isUseProgress = NqCommon.isShowDiffProp;
    this.eventData.selectIndex = button.exIndex;
    if (!this._isCounted) {
      this.setAnimationOut();
      return;
    }
    this.isSendAjax = true;
    this._shares!.count(
      button,
      this._whileShown(() => this._haveCounted(button, wasSelected)),
    );
  }

  /** Shows how many readers took each option, for a while. */
  showProgressAnimation(): void {
    NPromise.all(this._buttons.map(button => button.showProgress())).then(
      this._whileShown(() => {
        this._currentStatus = ChoiceOptions.SHOW_PROGRESS_END;
        this.setAnimationOut(this.showSelectProgress);
      }),
    );
  }

  /** The reader taps the scene: the shares of readers needn't stay any longer. */
  clickStatus(): void {
    if (this._currentStatus === ChoiceOptions.SHOW_PROGRESS_END) this.setAnimationOut();
  }

  /** A recording goes on: nobody else will take an option. */
  followRecorder(): void {
    if (this._currentStatus !== ChoiceOptions.FADE_IN || this.eventData.finish) return;
    const button = this._branch.optionAmong(this._buttons);
    if (!button) {
      upper.coreMgrFun.getCurrentCore()?.chapterFinish();
      return;
    }
    // Conditions are for readers: every branch is recorded.
    button.isConditional = true;
    this.clickItem(button);
  }

  /** Takes an option that the reader has chosen elsewhere, also when it's still to be offered here. */
  take(index: number): void {
    if (this.eventData) this._choose(index);
    else this._chosenBefore = index;
  }

  /** Writes the choice into the backlog and lets the story go on. */
  setEventFinish(): void {
    const choice = this.eventData;
    const option = choice.data[choice.selectIndex];
    if (option) ReplayViewData.instance.addReplayItem(option.title, choice);
    this._setList(null);
    choice.finish = true;
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._reset();
    this._setList(null);
    super.dispose();
  }

  protected get _buttons(): ExButton[] {
    return (this._list?.items ?? []) as ExButton[];
  }

  /** How long options take to come in and to leave, in milliseconds. */
  protected get _time(): number {
    return this.paced(this.moveTime);
  }

  /** The node that holds the choice. */
  protected get _choiceSid(): string {
    return String(this.eventData.data[0]?.s_id ?? this.eventData.sid);
  }

  /** Whether the platform counts who takes which option: on its own page, and not for a choice of chapters. */
  protected get _isCounted(): boolean {
    return isOnWorkPage() && !this.eventData.isSwitchChapter;
  }

  /** Takes a new choice and its look; nothing that is still under way for the last one reaches it. */
  protected _take(choice: ShowTextDiff, ui: UIDescription): void {
    this._reset();
    this.uiData = ui.diff_text;
    this._uiAniData = ui.animation ?? {};
    this._paddingTop = down(this.uiData.padding_top);
    this.eventData = choice;
    this._branch = new RecordedBranch(choice);
    this._options = choice.data;
    this._shares = new ReaderShares(this._choiceSid);
    choice.onTap = () => this.clickStatus();
  }

  /** Builds the options, where readers are counted with the shares that are known before the reader's choice. */
  protected _offer(): void {
    const option = this._chosenBefore;
    this._chosenBefore = null;
    if (option !== null) {
      this._choose(option);
      return;
    }
    if (!this._isCounted) {
      this.setViewPort();
      this.checkButtonData();
      return;
    }
    this._shares!.ask(
      this._whileShown((reply: SharesReply | null | undefined) => {
        this.setViewPort();
        this.checkButtonData().then(() => this._takeShares(reply));
      }),
      this._whileShown((reply: SharesReply | null | undefined) => this._takeShares(reply)),
    );
  }

  protected _takeShares(reply: SharesReply | null | undefined): void {
    ReaderShares.apply(reply, this._buttons);
  }

  /** Puts a list in the place of the last one. */
  protected _setList(list: LList | null, parent: LDisplayObject = this): void {
    this._list?.dispose();
    this._list = list;
    if (list) parent.addChild(list);
  }

  /** Tells the reader when he can't take an option. */
  protected _mayTake({ isConditional }: ExButton): boolean {
    const { observe } = PublicWatch.instance;
    if (isConditional) observe.notice(PublicWatch.SHOW_SELECT_DOM, false);
    else observe.notice(PublicWatch.SHOW_SELECT_DOM);
    return isConditional;
  }

  /** Tells the scene what becomes of its options. */
  protected _tell(notice: string, argument: unknown): void {
    PublicWatch.instance.observe.notice(notice, argument, this.eventData.core);
  }

  protected _clearLeave(): void {
    SALInterface.SAL_clearTimeout(this.tempT);
    this.tempT = null;
  }

  /** A callback that does nothing once the choice that is shown now has made room for another. */
  protected _whileShown<Arguments extends unknown[]>(
    callback: (...args: Arguments) => void,
  ): (...args: Arguments) => void {
    const showing = this._showing;
    return (...args) => {
      if (!this._isDispose && this._showing === showing) callback(...args);
    };
  }

  /** Ends all that is under way. */
  protected _reset(): void {
    this._showing++;
    this._shares?.end();
    this.isSendAjax = false;
    this._clearLeave();
    this._endTests();
    this.removeUpdateCallBack();
  }

  /** The reader's login has expired: his choice didn't count. */
  protected _chooseAgain(): void {
    this.isSendAjax = false;
  }

  private _endTests(): void {
    this.removeEventListener(LSprite.ENTER_FREAM, this.update, this);
    this._tests = null;
  }

  private _addButtons(met: readonly boolean[]): void {
    this._options.forEach((option, index) => {
      const isOpen = met[index] || NqCommon.isRealView;
      const button = new ExButton(option, isOpen ? this.uiData : { ...this.uiData, font_color: GREY });
      button.isConditional = isOpen;
      button.exIndex = index;
      this._list!.addItem(button);
    });
  }

  /** Ends a choice that has nothing to offer; in a loop, the option of the last round must not count again. */
  private _passBy(): void {
    if (NqCommon.isStoreBack) return;
    const choice = this.eventData;
    const { isSaveDiffRestore } = choice;
    choice.isSaveDiffRestore = false;
    if (!NqCommon.recordMode) choice.selectIndex = -1;
    this.setEventFinish();
    choice.isSaveDiffRestore = isSaveDiffRestore;
  }

  private _haveCounted(button: ExButton, wasSelected: boolean): void {
    if (!checkLogin()) {
      button.isSelected = wasSelected;
      button.isCurrentSelect = false;
      this._chooseAgain();
      return;
    }
    this.eventData.selectIndex = button.exIndex;
    this._shares!.ask(
      this._whileShown((reply: SharesReply | null | undefined) => {
        this._takeShares(reply);
        if (this.isUseProgress) this.showProgressAnimation();
        else this.setAnimationOut();
        this.isSendAjax = false;
      }),
    );
  }
}
