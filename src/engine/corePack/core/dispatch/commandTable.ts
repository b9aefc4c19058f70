import { ScriptCode, VALUE_CODES } from '../../../../../codec/ScriptCode';
import { NqCommon } from '../../../sal/NqCommon';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { ImageEvent } from '../cmdEvent/ImageEvent';
import type { CommandHandlers } from '../ViewManager';
import { switchChapter, switchChapterList, switchEnd } from './chapterJumps';
import { branch, offerChoice, watchAdvert } from './choices';
import { endAtOnce } from './endAtOnce';
import { playEffect, playMusic, playVoice } from './sounds';
import {
  changeBackground,
  changeForeground,
  leaveRole,
  playPerformance,
  playPreset,
  shake,
  showRoleCard,
  switchSceneButton,
  switchValueBar,
} from './stage';
import { showScene } from './systemScenes';
import { addHistory, showAside, showIllustration, showLine, showMiddleLine } from './textLines';

/** A command with logic of its own. */
interface RunningCommand extends BaseEvent {
  init(): unknown;
}

interface Entry {
  /** Starts a command. Declared as a method, so that each handler may take the class that belongs to its code. */
  handle(mgr: BaseCmdMgr, event: BaseEvent, isRead: boolean): unknown;
}

type CommandHandler = Entry['handle'];
type CommandTable = Readonly<Record<number, CommandHandler | undefined>>;

const finish: CommandHandler = (_mgr, event) => {
  event.finish = true;
};

const start: CommandHandler = (_mgr, event) => {
  (event as RunningCommand).init();
};

/** Lets the view handle a command if it can, and otherwise does something else with it. */
function viewOr(name: keyof CommandHandlers, otherwise: CommandHandler): CommandHandler {
  return (mgr, event, isRead) => {
    const view = mgr.viewMgr as unknown as Record<string, ((event: BaseEvent) => void) | undefined>;
    if (view[name]) view[name](event);
    else otherwise(mgr, event, isRead);
  };
}

/** Changes a picture, and notes how. */
function pictureChange(name: keyof CommandHandlers): CommandHandler {
  const change = viewOr(name, finish);
  return (mgr, event, isRead) => {
    (event as ImageEvent).settle();
    change(mgr, event, isRead);
  };
}

/** The live preview sets all values itself. */
function valueChange(name: keyof CommandHandlers): CommandHandler {
  const change = viewOr(name, start);
  return (mgr, event, isRead) => (NqCommon.isRealPreview ? finish : change)(mgr, event, isRead);
}

/** Starts a command and lets it take its first step in the same frame. */
const startAndStep: CommandHandler = (mgr, event, isRead) => {
  start(mgr, event, isRead);
  event.update();
};

const waitForGesture: CommandHandler = (mgr, event, isRead) =>
  (NqCommon.isRealView ? finish : start)(mgr, event, isRead);

const wait: CommandHandler = (mgr, event, isRead) => {
  const isOver = NqCommon.isRealPreview || mgr.viewMgr.viewCore.isAtOnce;
  (isOver ? finish : start)(mgr, event, isRead);
};

const commandTable: CommandTable = {
  [ScriptCode.NULL_EVENT]: finish,
  [ScriptCode.COMMENT]: finish,
  /** No mode flashes. */
  [ScriptCode.LIGHTNING_VIEW]: finish,

  [ScriptCode.SHOW_TEXT]: showLine,
  [ScriptCode.SHOW_TEXT_MIDDLE]: showMiddleLine,
  [ScriptCode.SHOW_CG]: showIllustration,
  [ScriptCode.SHOW_ASIDE]: showAside,
  [ScriptCode.CHAT_HISTORY]: addHistory,

  [ScriptCode.SHOW_TEXT_DIFF]: offerChoice,
  [ScriptCode.COMPARE_IF]: branch,
  [ScriptCode.WATCH_AD]: watchAdvert,
  [ScriptCode.WHILE_EVENT]: start,
  [ScriptCode.BREAK_EVENT]: start,
  [ScriptCode.WAIT_OPERATE]: waitForGesture,
  [ScriptCode.WAIT_EVENT]: wait,
  [ScriptCode.Addiction]: viewOr('addiction', startAndStep),
  [ScriptCode.CALL_FUNCTION]: viewOr('call_function', start),

  [ScriptCode.SWITCH_CHAPTER]: switchChapter,
  [ScriptCode.SWITCH_END]: switchEnd,
  [ScriptCode.SWITCH_CHAPTER_LIST]: switchChapterList,

  [ScriptCode.SET_VAR]: valueChange('set_var'),
  [ScriptCode.SET_STRING]: valueChange('set_string'),
  [ScriptCode.SET_OBJ]: valueChange('set_obj'),
  [ScriptCode.SET_LIST]: valueChange('set_list'),
  [ScriptCode.LIST_PUSH]: valueChange('list_push'),
  [ScriptCode.LIST_POP]: valueChange('list_pop'),
  [ScriptCode.LIST_INSERT]: valueChange('list_insert'),
  [ScriptCode.LIST_LEN]: valueChange('list_len'),
  [ScriptCode.STR_SPLIT]: valueChange('str_split'),
  [ScriptCode.LIST_CLEAR]: valueChange('list_clear'),
  /** Money changes in the live preview too. */
  [ScriptCode.SET_MONEY]: viewOr('set_money', start),

  [ScriptCode.PLAY_BGM_VL]: playMusic,
  [ScriptCode.PLAY_SE_VL]: playEffect,
  [ScriptCode.PLAY_VOICE_VL]: playVoice,

  [ScriptCode.CHANGE_BG]: changeBackground,
  [ScriptCode.CHANGE_FG]: changeForeground,
  [ScriptCode.SIMPLE_SHOW]: playPreset,
  [ScriptCode.EX_SPRITE]: playPerformance,
  [ScriptCode.ROLE_FADE_OUT]: leaveRole,
  [ScriptCode.SHAKE_VIEW]: shake,
  [ScriptCode.ROLES_CARD_VIEW]: showRoleCard,
  [ScriptCode.VAR_SUSPENSION_SWITCH]: switchValueBar,
  [ScriptCode.SCENE_SUSPENSION_SWITCH]: switchSceneButton,
  [ScriptCode.SHOW_SCENE]: showScene,

  [ScriptCode.ADD_IMAGE]: pictureChange('add_image'),
  [ScriptCode.DELETE_IMAGE]: pictureChange('delete_image'),
  [ScriptCode.MOVE_IMAGE]: pictureChange('move_image'),
  [ScriptCode.GRADUAL_IMAGE]: pictureChange('gradual_image'),
  [ScriptCode.SCALE_IMAGE]: pictureChange('scale_image'),
  [ScriptCode.ROTATE_IMAGE]: pictureChange('rotate_image'),
  [ScriptCode.MIRROR_IMAGE]: pictureChange('mirror_image'),
};

/**
 * What reaches beyond the view: the story's values, sounds and shakes, and what lies over it. Views of earlier moments pass
 * it over, since the story itself goes on beside them, untouched.
 */
const BEYOND_VIEW: ReadonlySet<number | undefined> = new Set([
  ...VALUE_CODES,
  ScriptCode.Addiction,
  ScriptCode.CALL_FUNCTION,
  ScriptCode.PLAY_BGM_VL,
  ScriptCode.PLAY_SE_VL,
  ScriptCode.PLAY_VOICE_VL,
  ScriptCode.SHAKE_VIEW,
  ScriptCode.ROLES_CARD_VIEW,
  ScriptCode.VAR_SUSPENSION_SWITCH,
  ScriptCode.SCENE_SUSPENSION_SWITCH,
  ScriptCode.SHOW_SCENE,
]);

const pass: CommandHandler = (_mgr, event) => endAtOnce(event);

/** What the dispatcher does with a command. One without a row ends at once, and never holds the story. */
export const handlerOf = (code: number, isReplay: boolean): CommandHandler =>
  (isReplay && BEYOND_VIEW.has(code) ? undefined : commandTable[code]) ?? pass;
