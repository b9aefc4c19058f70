/*
 * Resolves the chapter number first and asks the scene to jump only once it is known. If it can't
 * be had, the event just finishes. An accepted jump leaves the script locked and closes all
 * scenes, so this event never reports an end; a refused one finishes, in preview after the alert
 * has been answered.
 */
import type { OpenedScene, ScriptOwner } from '../../interface/CultivateInterface';
import { SceneData } from '../../SceneData';
import { upper } from '../../upper';
import { type SceneOperand, SystemDataOperate, whenKnown } from '../Operate';
import { BaseEvent } from './BaseEvent';

interface JumpStoryArguments {
  /** The number by which authors know the chapter. */
  story_id: SceneOperand;
  /** Seconds. */
  fade_in_time?: number | string;
  fade_out_time?: number | string;
  /** Whether the reader is told that an ending is near. */
  is_show_tip?: boolean | number;
}

const MILLISECONDS = 1000;

/** Takes the reader to another chapter; all scenes close. */
export class JumpStory extends BaseEvent<JumpStoryArguments> {
  override exe({ sceneManager, sceneInterfaceFunc }: ScriptOwner): void {
    const chapter = SystemDataOperate.getDataVar(this.attribuate.story_id, this.dataMgr, sceneInterfaceFunc);
    whenKnown(
      this,
      [chapter],
      ([id]) => this._jump(sceneManager, id as string | number),
      () => this.exeFinish(),
    );
  }

  sendMessage(chapterId: unknown): void {
    if (this.isOpenLog) this.sendLog('跳转章节', '', `章节id:${chapterId}`);
  }

  private _jump(scene: OpenedScene, chapterId: string | number): void {
    const { fade_in_time, fade_out_time, is_show_tip } = this.attribuate;
    this.sendMessage(chapterId);
    // The times become milliseconds: "1.5" gives 1500, while an absent time or text that is no
    // number gives 0.
    const isAccepted = scene.JumpStory(chapterId, {
      fadeInTime: (Number(fade_in_time) || 0) * MILLISECONDS,
      fadeOutTime: (Number(fade_out_time) || 0) * MILLISECONDS,
      isShowEndingTip: is_show_tip,
    });
    if (!isAccepted) {
      this._refuse(scene, chapterId);
      return;
    }
    this.eventManagerT.clearStack();
    this.lock();
    scene.closeLoading();
    scene.closeAllScene();
  }

  /** The story goes on where it is; an author hears why. */
  private _refuse(scene: OpenedScene, chapterId: string | number): void {
    // No lock has been taken on this path, so finishing is enough.
    if (!SceneData.isPreview || !upper.normalAlert) {
      this.exeFinish();
      return;
    }
    // The alert answers after `exe` has returned; without the lock the script would run on beneath
    // it.
    this.lock();
    const text = { title: '无法跳转章节', tipText: `未找到剧情ID为 ${chapterId} 的章节信息` };
    scene.showErrAlert(
      upper.normalAlert,
      text,
      this.later(() => this.release()),
    );
  }
}
