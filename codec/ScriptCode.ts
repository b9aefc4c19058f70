/** The numbers by which chapter scripts, saves and the backlog name commands. */
export const ScriptCode = {
  /** Stands for a code without a command of its own and finishes as soon as it runs. */
  NULL_EVENT: -1,

  SHOW_TEXT: 100,
  /** A choice: one option for each entry of `argv.data`. */
  SHOW_TEXT_DIFF: 105,
  SHOW_CG: 110,
  SHOW_TEXT_MIDDLE: 111,
  SHOW_ASIDE: 112,
  SWITCH_CHAPTER: 116,
  /** A jump whose target counts as an ending. */
  SWITCH_END: 117,
  SWITCH_CHAPTER_LIST: 118,
  SET_VAR: 120,
  SET_STRING: 121,
  /** Option 0 when the conditions hold, option 1 otherwise. */
  COMPARE_IF: 130,
  WHILE_EVENT: 131,
  BREAK_EVENT: 132,

  CHANGE_BG: 201,
  CHANGE_FG: 202,
  /** A preset performance. */
  SIMPLE_SHOW: 203,
  ROLE_FADE_OUT: 204,

  PLAY_BGM_VL: 301,
  PLAY_SE_VL: 302,
  PLAY_VOICE_VL: 303,

  SHAKE_VIEW: 501,
  LIGHTNING_VIEW: 502,
  VAR_SUSPENSION_SWITCH: 503,
  ROLES_CARD_VIEW: 504,
  SCENE_SUSPENSION_SWITCH: 505,
  /** The lines of a sprite performance. */
  EX_SPRITE: 666,

  COMMENT: 701,
  WAIT_OPERATE: 702,
  WAIT_EVENT: 704,
  /** Option 0 after a watched advert, option 1 otherwise. */
  WATCH_AD: 705,
  Addiction: 706,

  SET_MONEY: 1001,
  SHOW_PEOPLE_DESCRIBE: 1001,
  /** The bubble that opens the history of a chat; made by the chat mode itself. */
  CHAT_HISTORY: 1002,
  JUMP_PARENT_CHAPTER: 1005,

  ADD_IMAGE: 2001,
  DELETE_IMAGE: 2002,
  MOVE_IMAGE: 2003,
  GRADUAL_IMAGE: 2004,
  SCALE_IMAGE: 2005,
  ROTATE_IMAGE: 2006,
  MIRROR_IMAGE: 2007,

  SHOW_SCENE: 6020,
  CLOSE_SCENE: 6021,
  CALL_FUNCTION: 6030,
  SET_OBJ: 6043,
  SET_LIST: 6044,
  LIST_PUSH: 6045,
  LIST_POP: 6046,
  LIST_INSERT: 6047,
  LIST_LEN: 6048,
  STR_SPLIT: 6049,
  LIST_CLEAR: 6050,
} as const;

/** The commands of a node that run after its line or choice, in this order. All others run before it. */
export const AFTER_THE_LINE: readonly number[] = [
  ScriptCode.ROLES_CARD_VIEW,
  ScriptCode.ROLE_FADE_OUT,
  ScriptCode.WAIT_EVENT,
  ScriptCode.SWITCH_CHAPTER_LIST,
  ScriptCode.SWITCH_CHAPTER,
  ScriptCode.SWITCH_END,
];

/** Kinds of commands. What treats all of a kind alike asks here, so that a new command only has to join its kinds. */
type Kind = ReadonlySet<number | undefined>;

/** What somebody says, or a chat has between its messages. */
export const LINE_CODES: Kind = new Set([ScriptCode.SHOW_TEXT, ScriptCode.SHOW_TEXT_MIDDLE]);

/** Illustrations and narrations, which lie over those who speak. */
export const BAND_CODES: Kind = new Set([ScriptCode.SHOW_CG, ScriptCode.SHOW_ASIDE]);

/** Whatever tells a text: it's read with a tap, can be new to the reader, and spoken by a voice. */
export const TELLING_CODES: Kind = new Set([...LINE_CODES, ...BAND_CODES]);

/** Here the reader has to do more than read on. */
export const WAITING_CODES: Kind = new Set([
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.SHOW_SCENE,
  ScriptCode.WAIT_OPERATE,
]);

/** The main commands that lead on into one of their options, each a list of nodes in `argv.data`. */
export const BRANCH_CODES: Kind = new Set([
  ScriptCode.SHOW_TEXT_DIFF,
  ScriptCode.COMPARE_IF,
  ScriptCode.WHILE_EVENT,
  ScriptCode.WAIT_OPERATE,
  ScriptCode.WATCH_AD,
]);

/** Jumps to other chapters, and the lists that hold them. */
export const JUMP_CODES: Kind = new Set([
  ScriptCode.SWITCH_CHAPTER,
  ScriptCode.SWITCH_END,
  ScriptCode.SWITCH_CHAPTER_LIST,
]);

/** Changes of the reader's values, lists or money: run a second time, they'd count twice. */
export const VALUE_CODES: Kind = new Set([
  ScriptCode.SET_VAR,
  ScriptCode.SET_STRING,
  ScriptCode.SET_MONEY,
  ScriptCode.SET_OBJ,
  ScriptCode.SET_LIST,
  ScriptCode.LIST_PUSH,
  ScriptCode.LIST_POP,
  ScriptCode.LIST_INSERT,
  ScriptCode.LIST_LEN,
  ScriptCode.STR_SPLIT,
  ScriptCode.LIST_CLEAR,
]);
