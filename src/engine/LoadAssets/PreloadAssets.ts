import { ScriptCode } from '../../../codec/ScriptCode';
import { Dictionary } from '../../lib/Dictionary';
import type { BaseCore } from '../corePack/core/BaseCore';
import type { BaseEvent, SceneAsset } from '../corePack/core/cmdEvent/BaseEvent';
import type { SwitchChapterList } from '../corePack/core/cmdEvent/SwitchChapterList';
import type { CmdSquecence } from '../corePack/createScript/CmdSquecence';
import type { ChapterDetail, NodeEntry } from '../corePack/createScript/chapterScript';
import { firstIdOf } from '../corePack/createScript/DecodeData';
import type { LinkBase } from '../corePack/createScript/LinkBase';
import { ScriptMaker } from '../corePack/createScript/ScriptMaker';
import type { DataObserver } from '../corePack/data/DataObserver';
import { copyOf } from '../corePack/data/storyValues';
import { ChapterInfoList } from '../corePack/file/ChapterInfoList';
import { ChapterTypeEnum } from '../corePack/file/ChapterTypeEnum';
import { upper } from '../upper';
import { beginLeisure } from '../utils/leisure';
import { LoadState, LoadStepGroupInfo, type StepAssets } from './LoadStepGroupInfo';
import { ResMgr } from './ResMgr';

/** A branching command whose outcome is waited for. */
interface PendingChoice extends BaseEvent {
  observer: DataObserver | null;
}

/**
 * What the reader decides, or the values at that moment: nobody knows yet where the story goes on. While an advert runs
 * there is time enough to load what follows it.
 */
const CHOICES: readonly number[] = [
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.COMPARE_IF,
  ScriptCode.WAIT_OPERATE,
];

const noAssets = (): StepAssets => ({ img: [], sound: [], scene: [], chapterData: [] });

/**
 * Walks ahead of the reader and has the next steps' pictures, sounds and chapters loaded; what lies behind the reader
 * is given back. A step ends with each node that the reader sees.
 */
export class PreloadAssets {
  private static _instance?: PreloadAssets;
  /** How many steps are kept ahead of the reader. */
  private readonly _preLoadStepNumMax = 10;
  /** An option, and a chapter behind a jump, is followed until it has more steps than this. */
  private readonly _diffPreloadCountMax = 5;
  private readonly _nextChapterPreloadCountMax = 5;
  private _currentStepCount = 0;
  /** What was met since the last step ended. */
  private _currenStep = noAssets();
  private _currentDiffEvent: PendingChoice | null = null;
  /**
   * The choice whose outcome is being followed. In a loop it may be the next one, too: it's still watched then, and
   * a second watcher would hear of the same outcome, again and again.
   */
  private _answered: PendingChoice | null = null;
  /** Where the walk goes on once the reader has moved. */
  private _cureentStopEventSid: string | null = null;
  private readonly _stepArr = new Dictionary<LoadStepGroupInfo>();
  private _currentCore: BaseCore | null | undefined;
  private readonly _onChoice = (option: number) => this.chooseDiff(option);

  static get instance(): PreloadAssets {
    PreloadAssets._instance ??= new PreloadAssets();
    return PreloadAssets._instance;
  }

  /** Looks ahead anew from a node, or from the chapter's start. A child chapter adds to what its parent needs. */
  start(sid?: string | null, core: BaseCore | null | undefined = upper.coreMgrFun.getCurrentCore()): void {
    this._currentCore = core;
    if (!core) return;
    const isChild = core.chapterType === ChapterTypeEnum.CHILD;
    if (!isChild) this.clearResInfo();
    this._forgetChoice();
    this.analysisNextSid(sid || core.firstId);
    if (!isChild) ResMgr.instance.clearAllUnuseRes();
  }

  /** The reader leaves a node. What it needed is given back last, for a step ahead may need the same. */
  next(sid: string): void {
    const passed = this._stepArr.getValue(sid);
    if (!passed) return;
    beginLeisure();
    this.removeStep(sid);
    const resumeSid = this._cureentStopEventSid;
    this._cureentStopEventSid = null;
    this.analysisNextSid(resumeSid);
    passed.clear();
  }

  /** Looks ahead into the option that was taken, and gives the others back. */
  chooseDiff(option: number): void {
    const choice = this._currentDiffEvent;
    if (!choice) return;
    const link = this._currentCore?.getLinkSId(choice.sid);
    if (!link) {
      this._forgetChoice();
      return;
    }
    this.clearResInfo();
    this._currentDiffEvent = null;
    this._answered = choice;
    this.analysisNextSid(link.child[option]?.[0]?.s_id ?? link.next_s_id);
    this._answered = null;
    if (this._currentDiffEvent !== choice) choice.observer?.removeWatch('eventfinish', this._onChoice);
    ResMgr.instance.clearAllUnuseRes();
  }

  /** Gives everything back. */
  rebackTitle(): void {
    this.clearAllStep();
    ResMgr.instance.clearAllRes();
    this._cureentStopEventSid = null;
    this._forgetChoice();
    this._currentStepCount = 0;
    this.resetCurrentStep();
  }

  /** Walks on from a node until enough steps are ahead, then into the options that it met. */
  analysisNextSid(sid: string | null | undefined): void {
    const branches: LinkBase[] = [];
    let next = sid;
    while (next) next = this._walk(next, branches);
    // The options furthest ahead come first: what a walk leaves over joins the step that ends next.
    for (const { child } of branches.reverse()) {
      for (const option of child) if (option.length > 0) this.analysisDiffSid(option[0].s_id);
    }
  }

  /** Walks through an option until its end, or until it branches or leaves the chapter. */
  analysisDiffSid(sid: string | null | undefined): void {
    let steps = 0;
    let next = sid;
    while (next && steps <= this._diffPreloadCountMax) {
      const link = this._currentCore?.getLinkSId(next);
      const node = this._currentCore?.getCmd(next);
      if (!link || !node) return;
      if (this.addCurrentSourceToStep(node)) steps++;
      if (link.child.length > 0 || node.getAfterChapterList) return;
      next = link.whileSid ?? link.next_s_id;
    }
  }

  /** Has the first steps loaded of each chapter to which a jump list can lead. */
  preloadNextChapter({ data }: SwitchChapterList): void {
    for (const { chapterId } of data) {
      const detail = ResMgr.instance.getResData(chapterId) as ChapterDetail | undefined;
      if (!detail) return;
      const coreType = ChapterInfoList.instance.getChapterInfo(chapterId)?.expressionId;
      // Pictures are as large as the chapter's own mode shows them; its commands look at nothing else here.
      const core = { coreType } as BaseCore;
      this.preLoadNextChapterResBySid([firstNode(detail), ...detail.cmd_sequence_list], core);
    }
  }

  preLoadNextChapterResBySid(entries: NodeEntry[], core: BaseCore): void {
    let steps = 0;
    for (const entry of entries) {
      // Commands may write into their records, and this script is played later on.
      const node = ScriptMaker.instance.makeSquecence(copyOf(entry), core);
      if (this.addCurrentSourceToStep(node)) steps++;
      const code = node.core?.[0].code;
      const isBranch = code === ScriptCode.SHOW_TEXT_DIFF || code === ScriptCode.COMPARE_IF;
      if (steps > this._nextChapterPreloadCountMax || isBranch || node.getAfterChapterList) return;
    }
  }

  /** Adds what a node needs to the step at hand. When the node ends the step, it's loaded and returned. */
  addCurrentSourceToStep(node: CmdSquecence): LoadStepGroupInfo | null {
    for (const { type, value } of node.assets) {
      if (type === 'img') this._currenStep.img.push(value as string);
      else if (type === 'sound') this._currenStep.sound.push(value as string);
      else if (type === 'scene') this._currenStep.scene.push(value as SceneAsset);
    }
    const jumps = node.getAfterChapterList;
    for (const { chapterId } of jumps?.data ?? []) this._currenStep.chapterData.push(chapterId);
    return jumps || this.judgeIsNextStep(node) ? this.addStepInfo(node.s_id) : null;
  }

  /** Whether the reader sees the node, so that a step ends with it. */
  judgeIsNextStep(node: CmdSquecence): boolean {
    return !node.getIsAddtionEvent() && !node.getIsJump();
  }

  addStepInfo(sid: string): LoadStepGroupInfo {
    const step = LoadStepGroupInfo.take();
    step.setResInfo(this._currenStep);
    step.load();
    this._stepArr.insert(sid, step);
    this.resetCurrentStep();
    return step;
  }

  /** Forgets a step without giving back what it holds. */
  removeStep(sid: string): void {
    this._stepArr.remove(sid);
    this._currentStepCount--;
  }

  /** Makes ready for a new look ahead: what it doesn't ask for again is given back by the next sweep. */
  clearResInfo(): void {
    ResMgr.instance.resetAllUseCount();
    this.resetCurrentStep();
    this._currentStepCount = 0;
    this.clearAllStep();
  }

  resetCurrentStep(): void {
    this._currenStep = noAssets();
  }

  clearAllStep(): void {
    this._stepArr.clear();
  }

  /** One node of the walk; the id of the next, or null when the walk ends. */
  private _walk(sid: string, branches: LinkBase[]): string | null {
    const link = this._currentCore?.getLinkSId(sid);
    const node = this._currentCore?.getCmd(sid);
    if (!link || !node) return null;
    const step = this.addCurrentSourceToStep(node);
    if (step) this._currentStepCount++;
    const next = nextOf(link);
    const isBranching = link.child.length > 1 || (link.child[0]?.length ?? 0) > 0;
    if (isBranching) return this._walkBranch(node, link, next, branches);
    const jumps = node.getAfterChapterList;
    if (jumps && step) this._preloadBehind(step, jumps);
    return this._goOn(next, next);
  }

  private _walkBranch(
    node: CmdSquecence,
    link: LinkBase,
    next: string | null,
    branches: LinkBase[],
  ): string | null {
    const command = node.core![0] as PendingChoice;
    if (command.code === ScriptCode.WHILE_EVENT) {
      branches.push(link);
      return this._goOn(link.child[0][0]?.s_id ?? next, next);
    }
    if (this._currentDiffEvent || !CHOICES.includes(command.code)) return null;
    this._currentDiffEvent = command;
    if (command !== this._answered) command.observer?.watch('eventfinish', this._onChoice);
    branches.push(link);
    // One more step, behind all the options.
    this._currentStepCount = this._preLoadStepNumMax - 1;
    return next;
  }

  /** Goes on while steps are missing, else notes where to go on later. */
  private _goOn(next: string | null, resumeSid: string | null): string | null {
    if (this._currentStepCount < this._preLoadStepNumMax) return next;
    this._cureentStopEventSid = resumeSid;
    return null;
  }

  /** The chapters behind a jump follow once their scripts are there. */
  private _preloadBehind(step: LoadStepGroupInfo, jumps: SwitchChapterList): void {
    if (step.state === LoadState.LoadingComplete) this.preloadNextChapter(jumps);
    else if (step.state === LoadState.Loading) {
      step.setloadingCompleteCallBack(() => this.preloadNextChapter(jumps));
    }
  }

  private _forgetChoice(): void {
    this._currentDiffEvent?.observer?.removeWatch('eventfinish', this._onChoice);
    this._currentDiffEvent = null;
  }
}

function nextOf(link: LinkBase): string | null {
  if (link.whileSid) return link.whileSid;
  const isLoopEnd = link.child.length === 0 && link.isWhileChild && link.isLast === 1;
  return isLoopEnd ? null : link.next_s_id;
}

/** The node that a chapter begins with when it's played: its picture and its music. */
function firstNode({ chapter_id }: ChapterDetail): NodeEntry {
  return {
    s_id: firstIdOf(chapter_id),
    cmd_event: {
      code: ScriptCode.SHOW_TEXT,
      cmd_key: 'show_text',
      cmd_type_ver: 'addtionEvent',
      argv: {
        bubble_exp_index: 0,
        image_type: 0,
        is_back: false,
        mood_id: 0,
        status: 0,
        talk_back_index: 0,
      },
    },
    cmd_list: ChapterInfoList.instance.getChapterEventData(chapter_id),
  };
}
