import { SALInterface } from '../../sal/SALInterface';
import { type StoryJump, SYSInterface } from '../../sal/SYSInterface';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import type { ChangeForeground } from './cmdEvent/ChangeForeground';
import type { CompareAll } from './cmdEvent/CompareAll';
import type { PlaySeVl } from './cmdEvent/PlaySeVl';
import type { SceneVI } from './cmdEvent/SceneVI';
import type { SwitchChapter } from './cmdEvent/SwitchChapter';
import type { SwitchChapterList } from './cmdEvent/SwitchChapterList';
import * as jumps from './dispatch/chapterJumps';
import { handlerOf } from './dispatch/commandTable';
import { giveUp } from './dispatch/endAtOnce';
import { playEffect } from './dispatch/sounds';
import { changeForeground, leaveRole, showLivePreview } from './dispatch/stage';
import { showScene } from './dispatch/systemScenes';
import type { LivePreviewRecord, ViewManager } from './ViewManager';

/**
 * Hands the commands of a chapter to the view of its mode. What all modes have in common is done here, in the
 * function files of `dispatch`; what the mode doesn't show runs by itself or ends at once, and never holds the
 * story. Until the core is ready, commands wait in order.
 */
export class BaseCmdMgr {
  /** Whether the core is ready. */
  status = false;
  /** The timer of the voice that starts last. */
  voiceTimeOut?: number;
  /** Looks for the jump of a list whose conditions hold. */
  compareAll: CompareAll | null = null;
  readonly stepTest = (): void => this.compareAll?.update();
  private _waiting: (() => void)[] = [];
  private _isStop = false;
  private _isDisposed = false;

  constructor(readonly viewMgr: ViewManager) {}

  get isDisposed(): boolean {
    return this._isDisposed;
  }

  /** Starts a command. `isRead`: it runs again because a save is put back, and is not to be saved once more. */
  run(event: BaseEvent, isRead = false): unknown {
    if (this._isStop) return undefined;
    event.setIsRead(isRead);
    if (this.status) return this._handle(event, isRead);
    this._waiting.push(() => this._handle(event, isRead));
    return undefined;
  }

  /** Does something in its turn among the commands that wait. */
  inTurn(call: () => void): void {
    if (this.status) call();
    else this._waiting.push(call);
  }

  /** The core is ready: what has waited runs now, with all that this brings along. */
  active(): void {
    for (const call of this._waiting) call();
    this._waiting = [];
    this.status = true;
  }

  /** From now on commands are dropped. */
  stopRun(): void {
    this._isStop = true;
  }

  update(): void {
    this.viewMgr.update();
  }

  dispose(): void {
    this._isDisposed = true;
    SALInterface.SAL_clearTimeout(this.voiceTimeOut);
    jumps.stopTest(this);
    this.viewMgr.dispose();
  }

  // Saves and previews

  /** Apps may ask for it; see the view's. */
  save(): unknown {
    return this.viewMgr.save();
  }

  /** Lets the view rebuild the screen of a save; it takes its turn among the commands that wait. */
  restore(...saved: unknown[]): Promise<boolean | undefined> {
    return new Promise((resolve, reject) => {
      const rebuild = () => {
        try {
          const result = this.viewMgr.restore(...saved);
          if (result) result.then(resolve, reject);
          else resolve(true);
        } catch (reason) {
          // Thrown further, it would stop the commands that wait behind.
          reject(reason);
        }
      };
      this.inTurn(rebuild);
    });
  }

  restoreRealData(record: LivePreviewRecord): Promise<void> | void {
    return showLivePreview(this, record);
  }

  getCapture(): unknown {
    return this.viewMgr.getCapture?.();
  }

  // Commands that others make themselves and hand over past the node

  play_se_vl(effect: PlaySeVl): void {
    playEffect(this, effect);
  }

  change_fg(foreground: ChangeForeground): void {
    changeForeground(this, foreground);
  }

  role_fade_out(exit: BaseEvent): unknown {
    return leaveRole(this, exit);
  }

  /** No flash is shown in any mode. */
  lightning_view(flash: BaseEvent): void {
    flash.finish = true;
  }

  fade_message(): void {
    this.viewMgr.fade_message?.();
  }

  show_scene(scene: SceneVI): void {
    showScene(this, scene);
  }

  // Chapter jumps

  switch_chapter(jump: SwitchChapter): void {
    jumps.switchChapter(this, jump);
  }

  /** Makes a jump that the view has held back. */
  jumpChapter(jump: SwitchChapter): void {
    jumps.jumpChapter(this, jump);
  }

  switch_chapter_list(list: SwitchChapterList): unknown {
    return jumps.switchChapterList(this, list);
  }

  /** Lets the reader or the conditions choose a jump of the list, also when the view has held it back. */
  runSwitchChapterList(list: SwitchChapterList): void {
    jumps.runSwitchChapterList(this, list);
  }

  /** The music fades, and an ending is reported. */
  showTheEnd(chapterId: string): void {
    jumps.showTheEnd(chapterId);
  }

  /** Lets system scenes jump the story through this dispatcher. */
  insertJumpFun(): void {
    SYSInterface.sys_jumpStoryFun((storyId, fade) => this.systemJumpStory(storyId, fade));
  }

  /** A jump of a system scene; false when no chapter has the number. */
  systemJumpStory(storyId: number | string, fade: StoryJump): boolean {
    return jumps.systemJumpStory(this, storyId, fade);
  }

  private _handle(event: BaseEvent, isRead: boolean): unknown {
    // In a loop it may have been on show before.
    if (event.onTap) event.onTap = null;
    if (this._isDisposed) return undefined;
    const handle = handlerOf(event.code, this.viewMgr.viewCore?.isStory === false);
    try {
      return handle(this, event, isRead);
    } catch (error) {
      // The frame step would throw at it for ever.
      console.error(`Command ${event.code} of node ${event.sid} has failed: ${error}`);
      giveUp(event);
      return undefined;
    }
  }
}
