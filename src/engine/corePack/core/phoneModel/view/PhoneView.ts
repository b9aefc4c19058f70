/*
 * Builds the screen of a call and holds back what is told until the caller's portrait and texts
 * are in place. The constructor hides the button, the caller and the dialogue and asks for the
 * caller's data; when that is there, init() shows them and runs what whenShown() has queued.
 * Lines, previews and restored saves go through this queue. Performances hide the speech, and
 * lines, choices or a chapter that goes on bring it back. When options come too near the top, the
 * button and the caller fade out until the room is given back.
 */
import { actAnew } from '../../../../root/actAnew';
import { down } from '../../../../root/designPixels';
import type { LDisplayObject, Point } from '../../../../root/LDisplayObject';
import type { LSprite } from '../../../../root/LSprite';
import { WindowStatic } from '../../../../root/WindowStatic';
import { NPromise } from '../../../../utils/NPromise';
import type { BaseCore } from '../../BaseCore';
import type { BaseEvent } from '../../cmdEvent/BaseEvent';
import type { ExSpriteEvent } from '../../cmdEvent/ExSpriteEvent';
import type { ShowAside } from '../../cmdEvent/ShowAside';
import type { ShowCG } from '../../cmdEvent/ShowCG';
import type { ShowText } from '../../cmdEvent/ShowText';
import type { ShowTextDiff } from '../../cmdEvent/ShowTextDiff';
import { BackGroundView } from '../../HalfCoreView/BackGroundView';
import { renderRestore } from '../../HalfCoreView/HalfCoreViewRestore';
import type { TalkScene } from '../../HalfCoreView/TalkScene';
import { TalkViewMgr } from '../../HalfCoreView/TalkViewMgr';
import { OverlaidView } from '../../OverlaidView';
import type { ScreenRecord } from '../../rebuild/rebuiltCommands';
import type { ScreenPart } from '../../takenOff';
import type { Later, ViewManager } from '../../ViewManager';
import type { PhoneLook } from '../phoneLook';
import { PhoneCloseBtn } from './PhoneCloseBtn';
import { type CallSettings, PhoneOtherRoleHeadView } from './PhoneOtherRoleHeadView';
import { type PhoneSaveRecord, type PhoneViewRecord, restore, save } from './phoneSaves';

/** Milliseconds in which the call makes room for options, and comes back. */
const RETREAT_TIME = 160;
/** What a line above the options takes, with its name, in design pixels. */
const LINE_HEIGHT = 230;

/** A phone call: who is calling stands above, what is said below. */
export class PhoneView extends OverlaidView implements ViewManager, TalkScene {
  readonly backGround = new BackGroundView(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  readonly closeBtn: PhoneCloseBtn;
  readonly otherHead: PhoneOtherRoleHeadView;
  readonly talkViewMgr: TalkViewMgr;
  /** Those who wait until the call is on show. */
  private _waiting: (() => void)[] | null = [];
  /**
   * True from the start of the fade-out until the fade back begins, so that neither is started
   * twice.
   */
  private _isAway = false;

  constructor(canvas: LSprite, core: BaseCore) {
    super(core);
    canvas.addChild(this);
    this.resizeWidthHeight(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
    const look = this.uiData as PhoneLook;
    this.closeBtn = new PhoneCloseBtn(look);
    this.otherHead = new PhoneOtherRoleHeadView(look, core);
    this.talkViewMgr = new TalkViewMgr(this, this.foreGround, this.termIntroductionList);
    for (const layer of [this.backGround, this.closeBtn, this.otherHead, this.talkViewMgr])
      this.addChild(layer);
    this._addCards();
    this._addOverlays();
    this.addChild(this.exSpriteMgr);
    this.addChild(this.diffButtonMgr);
    this.initPosition();
    // Hidden before the caller is asked for, because the answer is what makes them visible again.
    // The background isn't among them and can be seen meanwhile.
    for (const part of this._call) part.visible = false;
    this.showCaller();
  }

  /** A chapter goes on here, on the screen as it stands. */
  goOn(): void {
    this.talkViewMgr.isSpeechShown = true;
    this.showCaller();
  }

  /** A chapter that goes on here may be a call from somebody else. */
  showCaller(): void {
    // The expression is read anew at each call, as the core may have moved on to another chapter.
    // A later call makes the head drop what still comes for an earlier one.
    this.otherHead.refreshData(this._core.chapter_expression as CallSettings, () => this.init());
  }

  initPosition(): void {
    const { BASE_RATIO_X, BASE_RATIO_Y } = WindowStatic;
    const { closeBtn } = (this.uiData as PhoneLook).phone;
    this.otherHead.x = BASE_RATIO_X;
    this.otherHead.y = BASE_RATIO_Y;
    // Positions are shares of the screen. The button's picture is anchored at its middle, so a
    // half centres it.
    this.closeBtn.x = 0.5;
    this.closeBtn.y = down(closeBtn.y) + BASE_RATIO_Y;
  }

  /** It's known who is calling: the call comes on show. */
  init(): void {
    for (const part of this._call) part.visible = true;
    // goOn() leads here again after the first showing. The queue is null by then and only the
    // visibility is set.
    const waiting = this._waiting ?? [];
    // Cleared before the loop: a callback that calls whenShown() itself then goes on at once
    // instead of joining a queue.
    this._waiting = null;
    for (const next of waiting) next();
  }

  /** Goes on once the call is on show: nobody reads a line before that. */
  whenShown(next: () => void): void {
    // Callbacks run in the order they came. Once the call is on show they run synchronously,
    // inside this method.
    if (this._waiting) this._waiting.push(next);
    else next();
  }

  // What is told

  show_text(line: ShowText): void {
    this.whenShown(() => {
      // Undoes what fade_message() hid. It's done inside the callback, so a waiting line doesn't
      // bring the speech back early.
      this.talkViewMgr.isSpeechShown = true;
      this._makeRoom('show_text', {}, () => this.talkViewMgr.talk(line), false);
    });
  }

  show_text_diff(choice: ShowTextDiff): void {
    this.talkViewMgr.isSpeechShown = true;
    this.talkViewMgr.talkData(choice);
    this.diffButtonMgr.show_text_diff(choice, this.uiData);
  }

  clear_diff(): void {
    this.talkViewMgr.talkingData.clear_diff();
  }

  /** A performance has the screen to itself, and so has a chapter that comes. */
  override fade_message(done?: () => void): Later<void> {
    // Stays so until a line, a choice, goOn() or the end of a performance sets it again.
    this.talkViewMgr.isSpeechShown = false;
    return super.fade_message(done);
  }

  override ex_sprite(performance: ExSpriteEvent): Later {
    const played = super.ex_sprite(performance);
    return new NPromise((resolve, reject) => {
      // Wraps both outcomes, so a performance that fails gives the speech back too, and the caller
      // still gets the same result or error. A view disposed in the meantime is left alone.
      const end = (settle: (result: unknown) => void) => (result: unknown) => {
        if (!this._isDispose) this.talkViewMgr.isSpeechShown = true;
        settle(result);
      };
      played.then(end(resolve), end(reject));
    });
  }

  // Saves and previews

  save(): PhoneViewRecord {
    return save(this);
  }

  restore(record: PhoneSaveRecord, isEnd?: boolean, done?: () => void): Promise<boolean> {
    return restore(this, record, isEnd, done);
  }

  renderRestore(frame: ScreenRecord, done?: () => void): void {
    // A preview may be asked for while the caller is still loading; drawn then, it would meet
    // parts that init() has yet to show.
    this.whenShown(() => renderRestore(this, frame, done));
  }

  standOn(command: BaseEvent): void {
    this.talkViewMgr.setCmd(command);
  }

  /** Who is calling can't be read among many options. */
  protected override _seeOption({ y }: Point): void {
    // One option near the top is enough; further ones must not start the fade afresh.
    if (this._isAway) return;
    const { BASE_RATIO_SCALE, SCREEN_HEIGHT } = WindowStatic;
    const { h } = (this.uiData as PhoneLook).phone.closeBtn.src;
    // Measured from the button's middle, as a share of the screen's height, which is why half the
    // button is added below. With a button 100 high and a scale of 1, an option less than 50 + 230
    // = 280 pixels under that middle sends the call away.
    const room = y - this.closeBtn.y;
    if (room * SCREEN_HEIGHT < (h / 2 + LINE_HEIGHT) * BASE_RATIO_SCALE) this._retreat(true);
  }

  protected override _takeRoomBack(time: number): void {
    super._takeRoomBack(time);
    // The given time is for the parent's part alone; the call comes back in its own RETREAT_TIME.
    if (this._isAway) this._retreat(false);
  }

  protected override _tell(command: ShowCG | ShowAside): void {
    this.talkViewMgr.talkData(command);
  }

  protected override _forget(parts: ReadonlySet<ScreenPart>): void {
    this.talkViewMgr.talkingData.takeOff(parts);
  }

  protected override _clearStage(command: ShowCG | ShowAside, next: () => void): void {
    this.talkViewMgr.showCGAside(command).then(() => {
      // The view may be disposed while the dialogue makes way; the story must not go on from here
      // then.
      if (!this._isDispose) next();
    });
  }

  private _retreat(isAway: boolean): void {
    this._isAway = isAway;
    const time = this.paced(RETREAT_TIME);
    // The dialogue isn't faded, since the line above the options has to stay readable.
    for (const part of [this.closeBtn, this.otherHead])
      actAnew(part, end => part.fadeTo(isAway ? 0 : 1, time, end));
  }

  /**
   * The parts that wait for the caller. They are hidden and shown together, so no line stands on a
   * screen without its call.
   */
  private get _call(): LDisplayObject[] {
    return [this.closeBtn, this.otherHead, this.talkViewMgr];
  }
}
