import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { HostTouch } from '../../../../../host/HostApi';
import { HTTPURL } from '../../../config/HTTPURL';
import type { LList } from '../../../root/LList';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import { NqCommon } from '../../../sal/NqCommon';
import { SALInterface } from '../../../sal/SALInterface';
import { checkLogin } from '../../../utils/misc';
import { NPromise } from '../../../utils/NPromise';
import { CustomItem } from '../../customUI/CustomItem';
import type { UIDescription } from '../../file/UIData';
import type { BaseCore } from '../BaseCore';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { fillTitles } from '../dispatch/choices';
import { atlases } from './atlases';
import { ChoiceOptions, MOVE_TIME } from './ChoiceOptions';
import type { ExButton } from './ExButton';
import { OptionArea } from './OptionArea';
import type { PageBehind } from './PageBehind';
import { ReportExButtonTimeModel } from './ReportExButtonTimeModel';
import { ScrollHint } from './ScrollHint';

/** A choice as saves keep it: the node that holds it. */
export interface SavedChoice {
  sid?: string | null;
}

/** The options over a scene, one choice after another: they slide in, wait for the reader's tap and leave. */
export class ExButtonViewMgr extends ChoiceOptions {
  reportExButtonTimeModel: ReportExButtonTimeModel | null = null;
  /** For more options than fit. */
  readonly scrollHint = new ScrollHint();
  /** Where all options fit, the wheel over them scrolls it, and so does a finger beside them. */
  page: PageBehind | null = null;
  private readonly _area = new OptionArea();
  private _isPicked = false;
  /** The finger came down on the hint that there are more options. */
  private _isOnHint = false;
  /** The finger is on an option. */
  private _isOnOption = false;

  constructor() {
    super();
    this.addChild(this._area);
    this.addChild(this.scrollHint);
  }

  /** The atlas of the options that are built next. */
  static get BASE_PIC_URL(): string {
    return atlases.options;
  }

  static set BASE_PIC_URL(address: string) {
    atlases.options = address;
  }

  /** Where the options begin once they have come in, as a fraction of the screen. */
  get optionsTop(): number {
    return this._area.getScreenY();
  }

  show_text_diff(choice: ShowTextDiff, ui: UIDescription): void {
    ExButtonViewMgr.BASE_PIC_URL = HTTPURL.CDN_URL + (ui.pic_src ?? '');
    this._take(choice, ui);
    this.moveTime = this._uiAniData.ExButtonMoveTime ?? MOVE_TIME;
    this._offer();
  }

  /** Offers the choice of a saved place again, or the next chapters after a line of dialogue. */
  restore(record: SavedChoice | null | undefined, core: BaseCore, ui: UIDescription): void {
    const node = record?.sid ? core.getCmd(record.sid) : null;
    const main = node?.core?.[0];
    if (!node || !main) return;
    if (main.code === ScriptCode.SHOW_TEXT) {
      const chapters = node.getAfterChapterList;
      if (chapters) core.runEvent(chapters);
      return;
    }
    const choice = main as ShowTextDiff;
    fillTitles(choice);
    this.show_text_diff(choice, ui);
  }

  setViewPort(): void {
    this._setList(this._area.open(this.uiData), this._area);
  }

  setAnimationIn(): void {
    const time = this._time;
    this.addEventListener(LSprite.ENTER_FREAM, this.updateCallBack, this);
    const height = this._area.fit(this._list!);
    this._keepsTouches = true;
    const top = WindowStatic.BASE_RATIO_Y * WindowStatic.SCREEN_HEIGHT;
    this._tell(ExButtonViewMgr.EX_BUTTON_MOVE_ANIMATION_START, height + top);
    const moves = this._buttons.map((button, at) =>
      this._slideIn(button, height, Math.floor(time / (at + 1))),
    );
    NPromise.all(moves).then(this._whileShown(() => this._haveArrived(height)));
  }

  /** The reader taps an option. */
  clickItem(button: ExButton): void {
    if (this.isSendAjax || this._isPicked || !checkLogin()) return;
    if (!this._mayTake(button)) return;
    this._isPicked = true;
    for (const each of this._buttons) each.isCurrentSelect = each === button;
    this.setSelect(button);
    this._currentStatus = ExButtonViewMgr.SHOW_PROGRESS;
    this._keepsTouches = false;
    this.reportExButton(this.eventData);
  }

  /** Ends the hesitation of the reader and reports it, once for each choice. */
  reportExButton(choice: ShowTextDiff): void {
    this.reportExButtonTimeModel?.endTimeAndReport(choice);
    this._dropTimer();
  }

  /** Has the options leave, at once or after some milliseconds. */
  setAnimationOut(delay = 0): void {
    this._clearLeave();
    this.scrollHint.hide();
    const leave = this._whileShown(() => this._leave());
    if (delay > 0) this.tempT = SALInterface.SAL_setTimeout(leave, delay);
    else leave();
  }

  /** Takes the options away at once; the choice stays open. */
  clearEx(): void {
    this._reset();
    if (!this._list) return;
    this._setList(null);
    this._tell(ExButtonViewMgr.EX_BUTTON_FADE_SENCE_ANIMATION, 0);
  }

  override dispose(): void {
    if (this._isDispose) return;
    this._dropTimer();
    super.dispose();
  }

  protected _choose(index: number): void {
    this._reset();
    this._dropTimer();
    this.eventData.selectIndex = index;
    this._leave();
  }

  protected override _reset(): void {
    super._reset();
    this._isPicked = false;
    this.scrollHint.hide();
  }

  protected override _chooseAgain(): void {
    super._chooseAgain();
    this._isPicked = false;
    this._keepsTouches = true;
  }

  /**
   * Whether a touch among the options is theirs alone; one beside them is always for the scene, which is read again before
   * the reader chooses. Once he has chosen, a tap goes on wherever it falls.
   */
  private set _keepsTouches(keeps: boolean) {
    if (this._list) this._list.mouseThrough = !keeps;
  }

  private _dropTimer(): void {
    this.reportExButtonTimeModel?.dispose();
    this.reportExButtonTimeModel = null;
  }

  private _slideIn(button: ExButton, from: number, time: number): NPromise<void> {
    const { y } = button;
    button.y = from / WindowStatic.SCREEN_HEIGHT;
    button.visible = true;
    this.playSe(this.uiData);
    return new NPromise(done => {
      button.moveTo(0, y, time, () => {
        if (!NqCommon.isRealView) {
          button.setClickCallBack(picked => {
            if (!this._isOnHint) this.clickItem(picked);
          });
          button.setDownCallBack(touch => {
            this._isOnOption = true;
            this._isOnHint = this.scrollHint.covers(touch);
            if (!this._isOnHint) CustomItem.PlaySysBtnSe();
          });
        }
        done();
      });
    });
  }

  private _haveArrived(height: number): void {
    const choice = this.eventData;
    const list = this._list!;
    this.removeUpdateCallBack();
    this.updateCallBack();
    // Lower options can be tapped before the first one has arrived.
    if (!this._isPicked) {
      this.setWaitSelectStatus();
      if (list.containerHeight < list.realyHeight) {
        this.scrollHint.show(list, this._uiAniData.ExButtonArrowTime);
      } else if (this.page) this._leaveTouchesTo(this.page, list);
      this.reportExButtonTimeModel = new ReportExButtonTimeModel();
      this.reportExButtonTimeModel.initStartTime();
    }
    this._tell(ExButtonViewMgr.EX_BUTTON_MOVE_ANIMATION_FINISH, height);
    choice.showComplete = true;
    if (NqCommon.recordMode) this.followRecorder();
  }

  private _leaveTouchesTo(page: PageBehind, list: LList): void {
    this._isOnOption = false;
    list.addEventListener(LSprite.DOWN, (touch: HostTouch) => {
      if (!this._isOnOption) page.press(touch);
    });
    list.addEventListener(LSprite.MOVE, (touch: HostTouch) => {
      if (!this._isOnOption) page.drag(touch);
    });
    list.addEventListener(LSprite.UP, (touch: HostTouch) => {
      if (!this._isOnOption) page.handleTouchUp(touch);
      this._isOnOption = false;
    });
  }

  private _leave(): void {
    const time = this._time;
    // Some may still be on their way in: where they are concerns nobody any more.
    this._showing++;
    this.removeUpdateCallBack();
    this._currentStatus = ExButtonViewMgr.NONE;
    const fades = this._buttons.map(button => {
      button.setClickCallBack(null);
      return button.fadeOutScene(time);
    });
    this._tell(ExButtonViewMgr.EX_BUTTON_FADE_SENCE_ANIMATION, time);
    NPromise.all(fades).then(this._whileShown(() => this.setEventFinish()));
  }
}
