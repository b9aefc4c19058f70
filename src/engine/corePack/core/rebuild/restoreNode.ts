import { JUMP_CODES, ScriptCode, TELLING_CODES } from '../../../../../codec/ScriptCode';
import { AudioMgr } from '../../../root/AudioMgr';
import { upper } from '../../../upper';
import type { CmdSquecence } from '../../createScript/CmdSquecence';
import type { BaseCore } from '../BaseCore';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { CompareIf } from '../cmdEvent/CompareIf';
import type { ShowText } from '../cmdEvent/ShowText';
import type { SavedLoop } from './readerPath';

/** What the interpreter reads of a save. */
export interface RestoreRecord {
  curSid?: string;
  /** What was chosen at the node; -1 for nothing. */
  selectIndex?: number;
  whileStack?: SavedLoop[] | null;
  /** The volume is a fraction, in some saves a percentage. */
  bgm?: { src?: string; volume: number } | null;
  /** 1: the node's system scene had ended. */
  sceneAfter?: number;
  /** The line has been read, and the chapters after it are on offer. */
  isLineRead?: boolean;
  /** The open system scenes. */
  caltivate?: unknown[] | null;
  /** Older saves: the code of the command that ran. */
  cmdCode?: number;
  /** Older saves: that command isn't run again. */
  noRunLastCmd?: unknown;
}

/** Applies a save to a core: its loops, its screen, the music and the system scenes that were open. */
export function restore(core: BaseCore, record: RestoreRecord, more: unknown[]): Promise<void> | undefined {
  if (!core.cmdMgr) return undefined;
  core.isRestoring = true;
  core.restoreWhileStack(record.whileStack);
  keepFork(core, record);
  return core.cmdMgr
    .restore(record, ...more)
    .then(() => {
      if (!core.isDispose) resume(core, record);
    })
    .finally(() => {
      core.isRestoring = false;
    });
}

/**
 * A fork keeps to the way that dice, or the time of day, have decided. Others decide anew: the reader may have done
 * meanwhile what the story has asked of him.
 */
function keepFork(core: BaseCore, { curSid = '', selectIndex = -1 }: RestoreRecord): void {
  const fork = core.getCmd(curSid)?.core?.[0] as CompareIf | undefined;
  if (fork?.code !== ScriptCode.COMPARE_IF || selectIndex < 0 || !fork.isFickle) return;
  fork.selectIndex = selectIndex;
  fork.finish = true;
}

/** What the rebuilt screen brings back. Every other main command decides, waits or passes once more. */
const ON_SCREEN: ReadonlySet<number | undefined> = new Set([
  ...TELLING_CODES,
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.SHOW_SCENE,
]);

/** Only chats show lines in the middle of the screen; elsewhere they pass. */
function isOnScreen({ cmdMgr }: BaseCore, { code }: BaseEvent): boolean {
  if (code === ScriptCode.SHOW_TEXT_MIDDLE) return Boolean(cmdMgr.viewMgr.show_text_middle);
  return ON_SCREEN.has(code);
}

/** Makes a node the current one at its main command, behind the commands that the rebuilt screen already shows. */
export function refreshCurCmd(core: BaseCore, sid: string): void {
  core.currentSid = sid;
  if (core.isStory) {
    // The core may not be on the stage yet.
    upper.preloadAssets.start(sid, core);
  }
  const node = core.getCmd(sid)!;
  core.setCurrentSq(node);
  startAtMain(core, node);
  node.clearRestoreEvent();
  const first = node.cmdArr?.[0];
  node.current_cmd = first ?? null;
  if (!first) node.finish = true;
  else if ((first as ShowText).isNullShow) first.finish = true;
  else if (first === node.core?.[0] && !first.finish && !isOnScreen(core, first)) core.runEvent(first);
}

/** Makes a node the current one as saves of older forms want it. */
export function restoreSid(
  core: BaseCore,
  sid: string,
  record?: RestoreRecord | null,
): CmdSquecence | undefined {
  const node = core.getCmd(sid);
  if (!node) {
    upper.coreMgrFun.errorRestoreCmd();
    return undefined;
  }
  core.currentSid = sid;
  if (node.getIsAddtionEvent()) {
    core.runCmdSq(sid, true);
    return node;
  }
  const copy = node.clone();
  copy.cmdMgr = core.cmdMgr;
  if (record?.cmdCode) standOnCommand(core, copy, record.cmdCode, record.noRunLastCmd);
  else if (copy.core) {
    startAtMain(core, copy);
    copy.current_cmd = copy.core[0];
    core.setCurrentSq(copy);
  } else core.runCmdSq(sid);
  core.checkMebayIntoJumpchapterTips(core.current_sq);
  upper.skipReadData.cheakSid(sid);
  return copy;
}

/** Runs one command of a node again; when it's the one that was current, the story goes on from there. */
export function restoreBySidAndEvtCode(
  core: BaseCore,
  sid: string,
  code: number,
  currentSid: string,
  currentCode: number,
): boolean {
  const node = core.getCmd(sid);
  const command = node?.getEventByCode(code);
  if (!node || !command) {
    console.warn('baseCore restoreBySidAndEvtCode has an error');
    return false;
  }
  if (sid === currentSid && code === currentCode) {
    core.currentSid = currentSid;
    standOn(node, command);
    core.setCurrentSq(node);
  }
  core.runEvent(command);
  return true;
}

/** Lets the reader choose again at a choice. */
export function restoreDiffSid(core: BaseCore, sid: string): CmdSquecence {
  core.currentSid = sid;
  const copy = core.getCmd(sid)!.clone();
  startAtMain(core, copy);
  copy.current_cmd = copy.core?.[0] ?? null;
  copy.restore();
  core.setCurrentSq(copy);
  core.checkMebayIntoJumpchapterTips(copy);
  return copy;
}

/** Leaves the main command and what follows it in the run list. */
function startAtMain(core: BaseCore, node: CmdSquecence): void {
  node.before = null;
  node.clearCmdArr();
  node.createListRun();
  node.cmdMgr = core.cmdMgr;
  node.current_index = 0;
}

function standOn(node: CmdSquecence, command: BaseEvent): void {
  node.current_cmd = command;
  node.current_index = node.createListRun().indexOf(command);
}

function standOnCommand(core: BaseCore, copy: CmdSquecence, savedCode: number, isRun: unknown): void {
  let code = savedCode;
  let command = copy.getEventByCode(code);
  if (!command && JUMP_CODES.has(code)) {
    code = ScriptCode.SWITCH_CHAPTER_LIST;
    command = copy.getEventByCode(code);
  }
  if (command) standOn(copy, command);
  core.setCurrentSq(copy);
  if (command && !isRun && !core.checkIsCoreEvent(code)) core.runEvent(command);
}

function resume(core: BaseCore, record: RestoreRecord): void {
  if (!core.isStory) return;
  core.runExeCoreCallBack(core.checkMebayIntoJumpchapterTips(core.current_sq));
  if (record.bgm?.src) playMusic(record.bgm.src, record.bgm.volume);
  const command = core.current_cmd;
  if (!command) return;
  if (command.code === ScriptCode.SHOW_SCENE) {
    if (record.sceneAfter) command.finish = true;
    else core.restore_scene(command, record.caltivate);
  }
  if (record.isLineRead) command.finish = true;
}

function playMusic(src: string, volume: number): void {
  const fraction = volume > 1 ? volume / 100 : volume;
  if (!fraction) return;
  upper.audioMgr.stop(AudioMgr.BGM1);
  upper.audioMgr.play(AudioMgr.BGM1, upper.fileMap?.findSound(src) ?? src, fraction, true, true, 0);
}
