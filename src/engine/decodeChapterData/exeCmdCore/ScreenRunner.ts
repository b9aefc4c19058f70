import { ScriptCode } from '../../../../codec/ScriptCode';
import type { ScriptLine } from '../../corePack/core/cmdEvent/exScript';
import { type Arrival, type ScreenPart, TELLERS, takenOff } from '../../corePack/core/takenOff';
import { CmdSquecence, sortByCode } from '../../corePack/createScript/CmdSquecence';
import type { CommandRecord, NodeEntry } from '../../corePack/createScript/chapterScript';
import { isSilent } from '../cmd/ShowText';
import { ImageKind, isImageCommand, ROLE_KINDS } from './ImageCommands';
import { performedLines } from './performedLines';
import { changeScenery, isScenery } from './Scenery';
import { ScreenState } from './ScreenState';

/** The method that takes each command. */
const HANDLERS = {
  ...TELLERS,
  [ScriptCode.SHOW_TEXT_DIFF]: 'show_text_diff',
  [ScriptCode.CHANGE_BG]: 'change_bg',
  [ScriptCode.CHANGE_FG]: 'change_fg',
  [ScriptCode.SIMPLE_SHOW]: 'ex_sprite',
  [ScriptCode.EX_SPRITE]: 'ex_sprite',
  [ScriptCode.ROLE_FADE_OUT]: 'role_fade_out',
  [ScriptCode.COMPARE_IF]: 'compare_if',
  [ScriptCode.SWITCH_CHAPTER]: 'switch_chapter',
  [ScriptCode.SWITCH_END]: 'switch_chapter',
  [ScriptCode.SWITCH_CHAPTER_LIST]: 'switch_chapter_list',
  [ScriptCode.SHOW_SCENE]: 'show_scene',
  [ScriptCode.COMMENT]: 'comment',
  [ScriptCode.WAIT_OPERATE]: 'wait_operate',
} as const;

/** The kinds of image commands that end when a part of the screen leaves, or forgets them. */
const CHANGES: { readonly [part in ScreenPart]?: readonly number[] } = {
  backgroundChanges: [ImageKind.BACKGROUND],
  foregroundChanges: [ImageKind.FOREGROUND],
  roleChanges: ROLE_KINDS,
  illustrationChanges: [ImageKind.ILLUSTRATION],
  illustration: [ImageKind.ILLUSTRATION],
};

const ALL_ROLES = 3;

/** The reader has made it, or the story wouldn't have come to another node. */
const LAST_CHOICE: ReadonlySet<ScreenPart> = new Set(['choice']);

/**
 * Knows what a node's commands do to the screen. Each mode says what its speech commands put there, which is `T`.
 */
export abstract class ScreenRunner<T> {
  abstract readonly coreType: number;
  /** The screen where the walk through the chapter stands. */
  protected screen = new ScreenState(this.createTalk());

  /** What speech commands have put on the screen: nothing yet, or what a key frame kept. */
  protected abstract createTalk(kept?: unknown): T;
  /** Answers what a key frame keeps, whenever it's asked. */
  protected abstract keepTalk(talk: T): () => unknown;
  /** What a jump leaves on the screen, and with that goes along into a child chapter of the same mode. */
  protected abstract getExtendRenderData(talk: T): unknown;

  /** What such a child chapter leaves to its parent. */
  protected leftTalk(talk: T): unknown {
    return this.keepTalk(talk)();
  }

  // What a mode does with commands beside their changes of the scenery

  change_bg?(command: CommandRecord, screen: ScreenState<T>): void;
  change_fg?(command: CommandRecord, screen: ScreenState<T>): void;
  show_text?(command: CommandRecord, screen: ScreenState<T>): void;
  show_text_diff?(command: CommandRecord, screen: ScreenState<T>): void;
  show_text_middle?(command: CommandRecord, screen: ScreenState<T>): void;
  show_aside?(command: CommandRecord, screen: ScreenState<T>): void;
  show_cg?(command: CommandRecord, screen: ScreenState<T>): void;
  role_fade_out?(command: CommandRecord, screen: ScreenState<T>): void;
  compare_if?(command: CommandRecord, screen: ScreenState<T>): void;
  wait_operate?(command: CommandRecord, screen: ScreenState<T>): void;
  switch_chapter?(command: CommandRecord, screen: ScreenState<T>): void;
  switch_chapter_list?(command: CommandRecord, screen: ScreenState<T>): void;
  show_scene?(command: CommandRecord, screen: ScreenState<T>): void;
  comment?(command: CommandRecord, screen: ScreenState<T>): void;

  /** A performance plays on a cleared stage. What it does to the scene stays when it's over. */
  ex_sprite(command: CommandRecord, screen: ScreenState<T>): void {
    this.takeOff(takenOff(this.coreType, 'fade_message'), screen);
    for (const line of performedLines(command)) this.perform(line, screen);
  }

  protected perform({ call, values }: ScriptLine, screen: ScreenState<T>): void {
    if (call === 'role_fade_out') {
      this.handle({ code: ScriptCode.ROLE_FADE_OUT, argv: { status: ALL_ROLES } }, screen);
    } else if (call === 'change_fg') {
      const [status, fg_src, animation = 0] = values;
      this.handle({ code: ScriptCode.CHANGE_FG, argv: { status, fg_src, animation } }, screen);
    }
  }

  /** Runs a node's commands on the walk's screen, or on one that is being rebuilt. */
  exe({ s_id, cmd_list, cmd_event }: NodeEntry, screen: ScreenState<T> = this.screen): void {
    this.takeOff(LAST_CHOICE, screen);
    for (const exit of screen.roleExits) this.handle(exit, screen);
    screen.roleExits = [];
    screen.cmds = [];
    const sideCommands = [...(cmd_list ?? [])];
    sortByCode(sideCommands, CmdSquecence.cmdStack);
    for (const command of sideCommands) {
      if (this.passesOver(command.code)) continue;
      command.sid = s_id;
      this._exeSideCommand(command, screen);
    }
    if (!cmd_event) return;
    cmd_event.sid = s_id;
    this.handle(cmd_event, screen);
  }

  /** Does to the screen what a command does. */
  protected handle(command: CommandRecord, screen: ScreenState<T>): void {
    const handler = HANDLERS[command.code as keyof typeof HANDLERS];
    if (handler) {
      const comer = isSilent(command) ? 'clear_diff' : handler;
      this.takeOff(takenOff(this.coreType, comer, arrivalOf(command, screen)), screen);
      this[handler]?.(command, screen);
    }
    changeScenery(screen, command);
  }

  /** Takes parts of the screen away. A mode with more on it than pictures extends it. */
  protected takeOff(parts: ReadonlySet<ScreenPart>, { imgCmds }: ScreenState<T>): void {
    for (const part of parts) for (const kind of CHANGES[part] ?? []) imgCmds.clear(kind);
  }

  /** Side commands that leave no trace at all. */
  protected passesOver(code: number): boolean {
    return code === ScriptCode.ROLES_CARD_VIEW || code === ScriptCode.SWITCH_CHAPTER;
  }

  private _exeSideCommand(command: CommandRecord, screen: ScreenState<T>): void {
    const { code } = command;
    if (code === ScriptCode.ROLE_FADE_OUT) {
      screen.roleExits.push(command);
      return;
    }
    // Scenery is kept apart, and an effect is heard once.
    if (!isScenery(code) && code !== ScriptCode.PLAY_SE_VL) screen.cmds.push(command);
    if (isImageCommand(code)) screen.imgCmds.push(command);
    this.handle(command, screen);
  }
}

function arrivalOf({ code, argv }: CommandRecord, { bg, fg }: ScreenState<unknown>): Arrival {
  const hasText = Boolean(argv?.text?.trim());
  if (code === ScriptCode.CHANGE_BG) return { isOther: !bg || pictureOf(bg.argv) !== pictureOf(argv) };
  if (code === ScriptCode.CHANGE_FG) return { isOther: pictureOf(fg?.argv) !== pictureOf(argv) };
  return { hasText };
}

/** Performances give an address instead of a key. */
function pictureOf(argv?: CommandRecord['argv']): string {
  return argv?.res_id || argv?.fg_src || '';
}
