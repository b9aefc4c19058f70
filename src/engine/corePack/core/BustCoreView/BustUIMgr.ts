/*
 * Stacks the layers of a bust screen and passes the story's commands on to them. A spoken line
 * goes to the dialogue once room is made, while an illustration or narration first sends the
 * speaker away where needed and then waits on one timer. That timer is shared state: a new line,
 * another illustration or narration, a cleared screen and disposal all drop it. Saves and key
 * frames are rebuilt by functions that drive this view's background and dialogue.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import type { LSprite } from '../../../root/LSprite';
import { SALInterface } from '../../../sal/SALInterface';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { RoleFadeOut } from '../cmdEvent/RoleFadeOut';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextDiff } from '../cmdEvent/ShowTextDiff';
import { PicturedView } from '../PicturedView';
import type { ScreenRecord } from '../rebuild/rebuiltCommands';
import { type ScreenPart, takenOff } from '../takenOff';
import type { Later, ViewManager } from '../ViewManager';
import { BustBgView } from './BustBgView';
import { BustCoreStatic } from './BustCoreStatic';
import { BustShowText } from './BustShowText';
import * as rebuilding from './BustUIMgrRestore';
import type { BustTimes } from './bustLook';

/** Draw order of the pictures that lie above the layers added later. */
const PICTURES_ON_TOP = 99;

/** The bust dialogue: one speaker at a time before a background that moves with the speakers. */
export class BustUIMgr extends PicturedView implements ViewManager {
  readonly backGround = new BustBgView(BustCoreStatic.SCREEN_WIDTH, BustCoreStatic.SCREEN_HEIGHT);
  readonly dialogue: BustShowText;
  /** An illustration or a narration that waits until the speaker has left. */
  private _coming: number | null = null;

  constructor(canvas: LSprite, core: BaseCore) {
    super(core);
    canvas.addChild(this);
    this.resizeWidthHeight(BustCoreStatic.SCREEN_WIDTH, BustCoreStatic.SCREEN_HEIGHT);
    const images = this._images;
    this.addChild(this.backGround);
    images.addCommonImage(this.backGround);
    this.addChild(images.bgTopContainer);
    this.addChild(images.roleTopContainer);
    this._addCards();
    // The dialogue holds the background itself and moves it when the next speaker stands on the
    // other side.
    this.dialogue = new BustShowText(core, this.backGround, this.termIntroductionList);
    this.addChild(this.dialogue);
    this.addChild(this.foreGround);
    images.addCommonImage(this.foreGround);
    this.addChild(images.fgTopContainer);
    this._addOverlays();
    this.addChild(this.exSpriteMgr);
    this.addChild(images.uiTopContainer);
    // The option buttons are added after this container and would cover its pictures without the
    // higher index.
    images.uiTopContainer.zIndex = PICTURES_ON_TOP;
    this.addChild(this.diffButtonMgr);
  }

  /**
   * An illustration or narration still waiting is dropped first, or it would come over the new
   * line.
   */
  show_text(line: ShowText): void {
    this._dropComing();
    this._makeRoom('show_text', {}, () => this.dialogue.talk(line), false);
  }

  show_text_diff(choice: ShowTextDiff): void {
    this.diffButtonMgr.show_text_diff(choice, this.uiData);
  }

  /**
   * The command finishes when the speaker is gone: after the paced 250 ms, or at once if nobody is
   * on the stage or the screen is being rebuilt.
   */
  role_fade_out(exit: RoleFadeOut): void {
    this.dialogue.leave(() => {
      exit.finish = true;
    });
  }

  // Saves and previews

  /** The reader's path knows it all. */
  save(): string {
    return '';
  }

  /**
   * The result is false for every kind of record; `done` is called before it arrives.
   */
  restore(record: rebuilding.BustSaveRecord, isEnd?: boolean, done?: () => void): Later<boolean> {
    return rebuilding.restore(this, record, isEnd, done);
  }

  renderRestore(screen: ScreenRecord, done?: () => void): void {
    rebuilding.renderRestore(this, screen, done);
  }

  /** Taps are for this command from now on. */
  standOn(command: BaseEvent): void {
    // A line already on the screen gets its tap handler back here without being told again.
    if (command.code === ScriptCode.SHOW_TEXT) this.dialogue.takeTaps(command as ShowText);
  }

  override dispose(): void {
    if (this._isDispose) return;
    // Dropped before the layers go, so that the timer can't call into a disposed view.
    this._dropComing();
    super.dispose();
  }

  /**
   * What is still waiting goes in any case, the speaker only if speech is among the parts.
   */
  protected override _forget(parts: ReadonlySet<ScreenPart>): void {
    this._dropComing();
    if (parts.has('speech')) this.dialogue.leave();
  }

  /** The speaker leaves before a text over the scene comes. */
  protected override _clearStage(command: ShowCG | ShowAside, next: () => void): void {
    // There is room for one timer only: a former one would be overwritten below and could no
    // longer be stopped.
    this._dropComing();
    const isRead = !command.isNullText;
    const comer = command.code === ScriptCode.SHOW_CG ? 'show_cg' : 'show_aside';
    if (takenOff(this._core.coreType, comer, { hasText: isRead }).has('speech')) this.dialogue.leave();
    // Without text there is nothing to wait for: the time is 0 and `next` runs before this method
    // returns.
    const time = isRead ? this._timeOf(command) : 0;
    if (time > 0) this._coming = SALInterface.SAL_setTimeout(next, time);
    else next();
  }

  /** From the command until its picture or text comes, in milliseconds. */
  private _timeOf({ code }: BaseEvent): number {
    // Every code but that of an illustration gets the narration's times.
    const times: BustTimes = this.uiData.animation;
    if (code === ScriptCode.SHOW_CG) return this.paced(times.cgFadeInTime, times.cgQuickFadeInTime);
    return this.paced(times.asideFadeInTime, times.asideQuickFadeInTime);
  }

  private _dropComing(): void {
    SALInterface.SAL_clearTimeout(this._coming);
    this._coming = null;
  }
}
