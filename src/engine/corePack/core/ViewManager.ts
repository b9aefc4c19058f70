import type { RenderRecord } from '../../decodeChapterData/exeCmdCore/RenderRecord';
import type { NodeListener } from '../../root/LEventListener';
import type { BaseCore } from './BaseCore';
import type { BaseEvent } from './cmdEvent/BaseEvent';
import type { ChangeBg } from './cmdEvent/ChangeBg';
import type { ChangeForeground } from './cmdEvent/ChangeForeground';
import type { CompareIf } from './cmdEvent/CompareIf';
import type { ExSpriteEvent } from './cmdEvent/ExSpriteEvent';
import type { ShowAside } from './cmdEvent/ShowAside';
import type { ShowCG } from './cmdEvent/ShowCG';
import type { ShowShake } from './cmdEvent/ShowShake';
import type { ShowText } from './cmdEvent/ShowText';
import type { ShowTextDiff } from './cmdEvent/ShowTextDiff';
import type { ShowTextMiddle } from './cmdEvent/ShowTextMiddle';
import type { SwitchChapter } from './cmdEvent/SwitchChapter';
import type { SwitchChapterList } from './cmdEvent/SwitchChapterList';
import type { WatchAd } from './cmdEvent/WatchAd';
import type { ChoiceOptions } from './ExButton/ChoiceOptions';
import type { ExSpriteMgr } from './ExSprite/ExSpriteMgr';
import type { ScreenRecord } from './rebuild/rebuiltCommands';

/** A result that comes later: a promise, or a pending value of the engine's own. */
export interface Later<T = unknown> {
  then(done: (value: T) => void, failed?: (reason: unknown) => void): unknown;
}

/** One state of the screen, as the editor's live preview asks for it. */
export interface LivePreviewRecord {
  name?: string;
  chapterId?: string;
  data: {
    /** Resource keys of the background and foreground. */
    bgId?: string | null;
    fgId?: string | null;
    /** 0 hides the floating scene button. */
    showSuspendBtn?: number;
    [part: string]: unknown;
  };
  /** The screen as a reader has it there, with what is known by now; absent where the node isn't in the chapter. */
  screen?: () => RenderRecord;
}

/**
 * What a mode may do with the commands of its chapters. It shows that it handles a command by having the method:
 * don't define empty ones, or commands that nobody shows will never finish. A handler sets `showComplete` once
 * everything is on show, and sees to it that the command is finished in the end, by the reader or by itself.
 */
export interface CommandHandlers {
  /** A line of dialogue; its text and the speaker's name are ready to be shown. */
  show_text?(line: ShowText, isRead?: boolean): void;
  /** A line in the middle of the screen. */
  show_text_middle?(line: ShowTextMiddle, isRead?: boolean): void;
  /** A picture that fills the screen, with a text. */
  show_cg?(picture: ShowCG): unknown;
  show_aside?(aside: ShowAside): unknown;
  /** Offers the options in `data`; the chosen one goes into `selectIndex`, and then the command is finished. */
  show_text_diff?(choice: ShowTextDiff): void;
  /** Decides a condition, or whether an advert was watched, in place of the command itself. */
  compare_if?(branch: CompareIf | WatchAd): void;
  /** An earlier message of a chat; its text is ready to be shown. */
  addHistory?(message: BaseEvent & { text: string }): void;
  /** Takes away a choice that is still offered; the command is the one that does so. */
  clear_diff?(command: BaseEvent, isRead?: boolean): void;
  /** Takes narrations and illustrations away, and then calls back. */
  fade_message?(done?: () => void): void;

  change_bg?(background: ChangeBg): void;
  change_fg?(foreground: ChangeForeground): void;
  shake_view?(shake: ShowShake): void;
  /** A role leaves, or all of them. */
  role_fade_out?(exit: BaseEvent): unknown;
  /** Plays a performance; the result comes when it has ended. */
  ex_sprite?(performance: ExSpriteEvent): Later;
  /** Lets the role at a position walk to and fro; the result comes when it has arrived. */
  half_move_to?(position: number, distance: number, count: number, style: number): Later;

  add_image?(image: BaseEvent): void;
  delete_image?(image: BaseEvent): void;
  move_image?(image: BaseEvent): void;
  gradual_image?(image: BaseEvent): void;
  scale_image?(image: BaseEvent): void;
  rotate_image?(image: BaseEvent): void;
  mirror_image?(image: BaseEvent): void;

  /** Holds a jump back; `jumpChapter` of the dispatcher makes it later. */
  switch_chapter?(jump: SwitchChapter): void;
  /** Holds a jump list back; `runSwitchChapterList` of the dispatcher resolves it later. */
  switch_chapter_list?(list: SwitchChapterList): unknown;

  // Values: a mode with a handler calls `init` of the command when the change is to happen
  set_var?(change: BaseEvent): void;
  set_string?(change: BaseEvent): void;
  set_money?(change: BaseEvent): void;
  set_obj?(change: BaseEvent): void;
  set_list?(change: BaseEvent): void;
  list_push?(change: BaseEvent): void;
  list_pop?(change: BaseEvent): void;
  list_insert?(change: BaseEvent): void;
  list_len?(change: BaseEvent): void;
  list_clear?(change: BaseEvent): void;
  str_split?(change: BaseEvent): void;
  call_function?(call: BaseEvent): void;
  addiction?(login: BaseEvent): void;
}

/** The view of a presentation mode, as the dispatcher sees it. */
export interface ViewManager extends CommandHandlers {
  readonly viewCore: BaseCore;
  /** The options that the reader has before him, or has had last. */
  readonly diffButtonMgr?: ChoiceOptions;
  /** The stage of performances, in modes that show them. */
  readonly exSpriteMgr?: ExSpriteMgr | null;
  visible: boolean;
  /** Called once per frame, also while the story stands still. */
  update(): void;
  dispose(): void;
  /**
   * The screen in the form that older saves carry, for apps that ask for it. Saves of today have nothing of it: loads
   * build the screen from the reader's path.
   */
  save(): unknown;
  /** Rebuilds the screen of a save; the arguments are those that `restore` of the core got. */
  restore(...saved: unknown[]): Later<boolean | undefined> | undefined;
  /** Shows the screen at a node without the story, for the pages on which readers go back to it. */
  renderRestore?(screen: ScreenRecord, done?: () => void): void;
  /** Shows a state of the live preview on an empty stage. The result comes when everything stands. */
  restoreRealData(record: LivePreviewRecord): Promise<void> | void;
  /** A recording goes on; in modes where more than a choice may wait for a reader. */
  followRecorder?(): void;
  /** A small picture of the screen, for apps that ask for one; saves carry none. */
  getCapture?(): unknown;
  addEventListener(type: string, listener: NodeListener): void;
  removeEventListener(type: string, listener: NodeListener): void;
}
