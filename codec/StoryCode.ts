/** The numbers by which story files name their events: those who write the files and those who play them use the same. */
export const StoryCode = {
  LINE: 100,
  TEXT_CHOICE: 101,
  /** Ends all choices among texts. */
  TEXT_CHOICE_END: 102,
  AUTO_PLAY: 103,
  QUICK_PLAY: 104,
  NOTE: 107,
  /** The head of an option of any choice among texts. */
  TEXT_OPTION: 108,
  HIDE_TEXT_BOXES: 109,
  FLOATING_CONTROLS: 112,
  REFRESH_SCREEN: 150,
  BACK_TO_STORY: 151,

  CONDITION: 200,
  /** Ends a list of conditions, too. */
  CONDITION_END: 201,
  LOOP: 202,
  LOOP_END: 203,
  BUTTON_CHOICE: 204,
  BUTTON_CHOICE_END: 205,
  JUMP: 206,
  CHANGE_VALUE: 207,
  TITLE: 208,
  LEAVE_LOOP: 209,
  PAUSE: 210,
  ELSE: 211,
  BUTTON_OPTION: 212,
  /** Of a value that outlives the playthrough. */
  CHANGE_KEPT_VALUE: 213,
  OPEN_SCREEN: 214,
  SET_STRING: 215,
  /** Of either kind, by two operands if need be. */
  CHANGE_ANY_VALUE: 216,
  CONDITIONS: 217,
  SAVE_OR_LOAD: 218,
  LIFE_LINE: 219,
  CHAT: 220,
  CHAT_MESSAGE: 221,
  /** Comes back when the other story is over. */
  CALL_STORY: 251,

  WEATHER: 301,
  SHAKE: 302,
  FLASH: 303,
  UNLOCK_MUSIC: 307,
  UNLOCK_PICTURE: 308,

  PICTURE: 400,
  CLEAR_LAYER: 401,
  MOVE_LAYER: 402,
  TURN_LAYER: 404,
  PRELOAD: 405,
  /** An animation whose file has the older format. */
  OLD_ANIMATION: 406,

  MUSIC: 501,
  EFFECT: 502,
  VOICE: 503,
  AMBIENCE: 504,
  FADE_MUSIC: 505,
  STOP_EFFECT: 506,
  STOP_VOICE: 507,
  FADE_AMBIENCE: 508,
  VIDEO: 600,

  /** With conditions, a place, a time limit. */
  ADVANCED_TEXT_CHOICE: 1010,
  /** An advanced one whose options have looks of their own. */
  STYLED_TEXT_CHOICE: 1011,
  /** To another story at once, or past a part of this one. */
  CUT: 2062,
  LEAVE_SCREEN_FOR_STORY: 2063,
  ANIMATION: 4062,
} as const;

export const TEXT_CHOICES: readonly number[] = [
  StoryCode.TEXT_CHOICE,
  StoryCode.ADVANCED_TEXT_CHOICE,
  StoryCode.STYLED_TEXT_CHOICE,
];

/** Lines and choices: a custom screen would cover them. */
export const TOLD_ON_STAGE: readonly number[] = [StoryCode.LINE, StoryCode.BUTTON_CHOICE, ...TEXT_CHOICES];
