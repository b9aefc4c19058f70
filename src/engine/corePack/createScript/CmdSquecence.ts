import {
  AFTER_THE_LINE,
  BAND_CODES,
  BRANCH_CODES,
  JUMP_CODES,
  ScriptCode,
  TELLING_CODES,
  VALUE_CODES,
} from '../../../../codec/ScriptCode';
import { upper } from '../../upper';
import type { BaseCmdMgr } from '../core/BaseCmdMgr';
import type { BaseCore } from '../core/BaseCore';
import type { Asset, BaseEvent } from '../core/cmdEvent/BaseEvent';
import type { SwitchChapter } from '../core/cmdEvent/SwitchChapter';
import type { SwitchChapterList } from '../core/cmdEvent/SwitchChapterList';
import type { CommandRecord, NodeEntry } from './chapterScript';
import { makeEvent } from './makeEvent';

/** A main command that leads on into one of its options. */
export interface BranchCommand extends BaseEvent {
  /** -1 while nothing is chosen. */
  selectIndex: number;
  /** Whether a finished choice is saved at once. */
  isSaveDiffRestore?: boolean;
}

interface VoiceCommand extends BaseEvent {
  play_finish: { finish: boolean };
}

interface LineCommand extends BaseEvent {
  voiceEvent: VoiceCommand | null;
  voiceEventFinish: { finish: boolean };
}

/** The text of a picture or narration that only stands in for a jump. */
const JUMP_TEXT = '#>';

/** Sorts by a table of codes, in place; codes that the table lacks follow in script order. */
export function sortByCode(list: { code: number }[], table: readonly number[]): void {
  if (list.length < 2) return;
  const rank = ({ code }: { code: number }) => {
    const at = table.indexOf(code);
    return at < 0 ? table.length : at;
  };
  list.sort((one, other) => rank(one) - rank(other));
}

/**
 * A node of the story while it is played: the commands before its main command, the main command, and those after
 * it. It runs them one after another through the dispatcher, each until its finish flag is set.
 */
export class CmdSquecence {
  /** The order in which side commands run before the main command. */
  static readonly cmdStack: readonly number[] = [
    ScriptCode.PLAY_BGM_VL,
    ScriptCode.PLAY_VOICE_VL,
    ScriptCode.PLAY_SE_VL,
    ScriptCode.CHANGE_FG,
    ScriptCode.CHANGE_BG,
    ScriptCode.LIGHTNING_VIEW,
    ScriptCode.SHAKE_VIEW,
    ScriptCode.VAR_SUSPENSION_SWITCH,
    ScriptCode.SCENE_SUSPENSION_SWITCH,
    ScriptCode.SET_VAR,
    ScriptCode.SET_STRING,
  ];
  /** The side commands that run after the main command, in their order. */
  static readonly cmdAfterStack = AFTER_THE_LINE;

  s_id = '';
  /** None for the nodes that the engine makes itself. */
  cmd_squecen: NodeEntry | null;
  before: BaseEvent[] | null = null;
  /** Makes the commands with which the chapter opens, for its first node, which no script holds. */
  makeOpening: (() => BaseEvent[]) | null = null;
  /** The main command, as the only one of its list. */
  core: BaseEvent[] | null = null;
  after: BaseEvent[] | null = null;
  current_cmd: BaseEvent | null = null;
  /** The place of the current command in the run list; -1 before the first. */
  current_index = -1;
  /** While false, the node stands still. */
  isUpdate = true;
  /** Called once, when the main command is about to run. */
  exeCoreCallBack: (() => void) | null = null;
  isExeCoreCB = false;
  private readonly _owner: BaseCore;
  private _childSq: (SwitchChapter | undefined)[] | null = null;
  private _cmdArr: BaseEvent[] | null = null;
  private _finish = false;
  private _cmdMgr: BaseCmdMgr | null = null;

  /** Without an entry the maker gives the node its id and its commands. */
  constructor(entry: NodeEntry | null, owner: BaseCore) {
    this.cmd_squecen = entry;
    this._owner = owner;
    if (!entry) return;
    this.s_id = entry.s_id;
    this.initEvent();
  }

  /** Makes all commands anew from the script. */
  initEvent(): void {
    this.isExeCoreCB = false;
    this.after = null;
    this.core = null;
    this._cmdArr = null;
    this.creatBeforeEvent();
    const entry = this.cmd_squecen;
    if (!entry) return;
    for (const record of entry.cmd_list ?? []) {
      if (!CmdSquecence.cmdAfterStack.includes(record.code)) continue;
      this.after ??= [];
      this.after.push(this._make(record));
    }
    if (entry.cmd_event) this.core = [this._make(entry.cmd_event)];
    this.createAfterChapterList();
  }

  /** Makes the commands before the main command anew. */
  creatBeforeEvent(): void {
    this.before = this.makeOpening?.() ?? null;
    for (const record of this.cmd_squecen?.cmd_list ?? []) {
      if (CmdSquecence.cmdAfterStack.includes(record.code)) continue;
      this.before ??= [];
      // The authoring tool leaves records without a code behind.
      if (record.code !== 0) this.before.push(this._make(record));
    }
  }

  /** Makes the jump of each entry of the node's jump list; an entry that leads nowhere leaves its place empty. */
  createAfterChapterList(): void {
    const list = this.getAfterChapterList;
    this._childSq = null;
    if (!list) return;
    const entries: { sequence_list?: CommandRecord[] }[] = list.argv.data ?? [];
    this._childSq = entries.map(entry => this._makeJump(list, entry.sequence_list?.[0]));
  }

  /** Makes the node ready to run again, with the commands that a save loaded at it has dropped. */
  renew(): void {
    if (!this.before) this.creatBeforeEvent();
    this.finish = false;
  }

  /** Whether the node has been run, or stood on, since it was made or renewed. */
  get isUsed(): boolean {
    return this.current_index >= 0;
  }

  /** Starts the node. With `selectIndex` a branch takes that option at once. */
  run(cmdMgr: BaseCmdMgr, isRead?: boolean, selectIndex?: number | string | null): void {
    this._finish = false;
    this.current_index = -1;
    this._cmdMgr = cmdMgr;
    this.createListRun();
    if (selectIndex != null && selectIndex !== '' && selectIndex !== -1 && this.isCoreDiff) {
      this._choose(Number(selectIndex));
    }
    this.nextCmd(isRead);
  }

  /** Passes through every command that finishes at once, and steps the first one that doesn't. */
  update(): void {
    if (!this.isUpdate) return;
    if (!this._cmdArr?.length) {
      this.setSeqFinish();
      return;
    }
    while (!this.current_cmd || this._isCurrentFinished()) {
      if (!this.nextCmd()) continue;
      if (this._mayEnd()) this.setSeqFinish();
      return;
    }
    this.updateCmd();
  }

  /** Starts the next command; true when there is none. */
  nextCmd(isRead?: boolean): boolean {
    if (this.setNextCmd()) return true;
    if (!this.isExeCoreCB && this.current_index === (this.before?.length ?? 0)) {
      this.exeCoreCallBack?.();
      this.isExeCoreCB = true;
    }
    this._cmdMgr?.run(this.current_cmd!, isRead);
    return false;
  }

  /** Moves on to the next command without starting it; true when there is none. */
  setNextCmd(): boolean {
    const commands = this.createListRun();
    this.current_index++;
    if (this.current_index >= commands.length) return true;
    this.current_cmd = commands[this.current_index];
    return false;
  }

  updateCmd(): void {
    this.current_cmd?.update();
  }

  setSeqFinish(): void {
    this.finish = true;
  }

  get finish(): boolean {
    return this._finish;
  }

  /** False makes the node ready to run again. */
  set finish(finished: boolean) {
    if (!finished) {
      this.current_index = -1;
      this._cmdArr = null;
      for (const command of this.createListRun()) {
        command.finish = false;
        command.showComplete = false;
      }
    }
    this._finish = finished;
  }

  /** Lets the node go on; its commands stay as they are. */
  reopen(): void {
    this._finish = false;
  }

  /** Leaves out what a save has already counted. */
  runRead(): void {
    this.createListRun(this.before?.filter(({ code }) => VALUE_CODES.has(code)));
  }

  /** The commands in the order in which they run; those in `leaveOut` are dropped from it. */
  createListRun(leaveOut?: BaseEvent[], bindVoice = true): BaseEvent[] {
    this._cmdArr ??= this._orderCommands(bindVoice);
    if (leaveOut?.length) this._cmdArr = this._cmdArr.filter(command => !leaveOut.includes(command));
    return this._cmdArr;
  }

  getBeforeCmd(): BaseEvent[] | null {
    if (this.before) sortByCode(this.before, CmdSquecence.cmdStack);
    return this.before;
  }

  getAfterCmd(): BaseEvent[] | null {
    if (this.after) sortByCode(this.after, CmdSquecence.cmdAfterStack);
    return this.after;
  }

  /** The node has begun, but not its main command. */
  get isBeforeMain(): boolean {
    const ahead = this._cmdArr?.slice(this.current_index + 1);
    return Boolean(this.core && ahead?.includes(this.core[0]));
  }

  /** The commands before the main one that haven't begun, and the one that still waits for a value of the platform. */
  get waitingBefore(): BaseEvent[] {
    const { current_cmd: current, current_index: at } = this;
    const isAwaited = current && VALUE_CODES.has(current.code) && !current.finish;
    const ahead = this._cmdArr?.slice(isAwaited ? at : at + 1) ?? [];
    return ahead.filter(command => this.before?.includes(command));
  }

  // What kind of node it is

  get isCoreDiff(): boolean {
    return this.core !== null && BRANCH_CODES.has(this.core[0].code);
  }

  get isWhileEvent(): boolean {
    return this.core?.[0].code === ScriptCode.WHILE_EVENT;
  }

  get isBreakEvent(): boolean {
    return this.core?.[0].code === ScriptCode.BREAK_EVENT;
  }

  /** Whether the main line is empty and only carries side commands. */
  getIsAddtionEvent(): boolean {
    return this.cmd_squecen?.cmd_event?.cmd_type_ver === 'addtionEvent';
  }

  /** Whether the reader sees nothing of the node, so that it doesn't count as a step. */
  getIsJump(): boolean {
    const main = this.cmd_squecen?.cmd_event;
    if (!main) return true;
    const { code, argv } = main;
    return BAND_CODES.has(code) && argv?.text === JUMP_TEXT;
  }

  get getAfterChapterList(): SwitchChapterList | null {
    const list = this.after?.find(({ code }) => code === ScriptCode.SWITCH_CHAPTER_LIST);
    return (list as SwitchChapterList | undefined) ?? null;
  }

  getEventByCode(code: number): BaseEvent | null {
    return this.createListRun().find(command => command.code === code) ?? null;
  }

  /** The jumps of the node's jump list, each at the place of its entry. */
  get childSq(): (SwitchChapter | undefined)[] | null {
    return this._childSq;
  }

  get cmdArr(): BaseEvent[] | null {
    return this._cmdArr;
  }

  /** What is to be fetched before the node runs. */
  get assets(): Asset[] {
    const all: Asset[] = [];
    for (const list of [this.getBeforeCmd(), this.core, this.getAfterCmd()]) {
      for (const { assets } of list ?? []) if (assets) all.push(...assets);
    }
    return all;
  }

  // Putting the story back on a node

  /** A second node over the same commands, which has not begun to run; its jumps are its own. */
  clone(): CmdSquecence {
    const copy = new CmdSquecence(null, this._owner);
    copy.s_id = this.s_id;
    copy.cmd_squecen = this.cmd_squecen;
    copy.makeOpening = this.makeOpening;
    copy.before = this.before;
    copy.core = this.core;
    copy.after = this.after;
    copy.createAfterChapterList();
    return copy;
  }

  /** Stands at the main command, which the caller makes the current one. */
  restore(): void {
    this.current_index = this.core ? (this.before?.length ?? 0) : -1;
  }

  /** Runs the commands before the main command again, all at once. */
  runBefore(): void {
    for (const command of this.before ?? []) this._cmdMgr?.run(command);
  }

  /** Drops preset performances, which aren't shown again. */
  clearRestoreEvent(): void {
    this._cmdArr = this.createListRun().filter(({ code }) => code !== ScriptCode.SIMPLE_SHOW);
    if (this._cmdArr.length === 0) this.setSeqFinish();
  }

  clearCmdArr(): void {
    this._cmdArr = null;
  }

  set cmdMgr(cmdMgr: BaseCmdMgr | null) {
    this._cmdMgr = cmdMgr;
  }

  dispose(): void {
    for (const list of [this.before, this.core, this.after]) {
      for (const command of list ?? []) command.dispose();
    }
  }

  private _make(record: CommandRecord): BaseEvent {
    return makeEvent(record, this._owner, this.s_id);
  }

  private _makeJump(list: SwitchChapterList, record?: CommandRecord): SwitchChapter | undefined {
    if (!record) return undefined;
    const jump = this._make(record) as SwitchChapter;
    jump.parent = list;
    const { is_plotIndependent } = list.argv;
    if (typeof is_plotIndependent === 'number') jump.isIndependent = is_plotIndependent;
    if (!JUMP_CODES.has(record.code)) return jump;
    const target = upper.chapterInfoList?.getChapterInfo(jump.chapterId);
    if (!target) return undefined;
    jump.fadeInTime = list.getFadeInTimeByCoreType(target.expressionId);
    jump.fadeOutTime = list.getFadeOutTimeByCoreType(target.expressionId);
    return jump;
  }

  private _orderCommands(bindVoice: boolean): BaseEvent[] {
    const commands = this.getBeforeCmd()?.slice() ?? [];
    if (this.core) {
      if (bindVoice && this.before) this._bindVoice();
      commands.push(this.core[0]);
    }
    if (this.after) commands.push(...this.getAfterCmd()!);
    return commands;
  }

  /** The line plays the voice itself and waits for it; the last voice wins. */
  private _bindVoice(): void {
    const line = this.core![0] as LineCommand;
    if (this._owner.isRestoring || !TELLING_CODES.has(line.code)) return;
    for (const command of this.before!) {
      if (command.code !== ScriptCode.PLAY_VOICE_VL) continue;
      line.voiceEvent = command as VoiceCommand;
      line.voiceEventFinish = line.voiceEvent.play_finish;
    }
  }

  private _choose(selectIndex: number): void {
    const branch = this.core![0] as BranchCommand;
    branch.isSaveDiffRestore = false;
    branch.selectIndex = selectIndex;
    branch.finish = true;
    branch.isSaveDiffRestore = true;
  }

  /** A finished jump list puts the chosen jump behind the node's last command. Only the frame step may ask. */
  private _isCurrentFinished(): boolean {
    const command = this.current_cmd!;
    if (!command.finish) return false;
    if (command.code !== ScriptCode.SWITCH_CHAPTER_LIST) return true;
    const jump = this._childSq?.[(command as SwitchChapterList).selectIndex];
    if (jump) this._cmdArr!.push(jump);
    return true;
  }

  /** While an automatic ending is checked the node waits, unless the ending is already to follow it. */
  private _mayEnd(): boolean {
    const stage = upper.coreMgr;
    if (!stage || stage.checkAutoFinish()) return true;
    return Boolean(this.core?.[0].finish && stage.waitJumpChpaterId);
  }
}
