import { DataObserver } from '../corePack/data/DataObserver';
import { SALInterface } from '../sal/SALInterface';

const VISIBLE_CHANGE = 'visiblechangelistener';

/** The engine-wide notice bus, for modules that don't know each other, with the names that they share. */
export class PublicWatch {
  /** The work's start-up files are loaded. */
  static readonly FILE_LOAD_FINISH = 'loadFinish';
  /** Title, content, button text, confirm callback, close callback, close-button text. */
  static readonly SHOW_ALERT = 'showAlert';
  /** The variable store's list of changes. */
  static readonly SEND_STORE_DATA = 'sendStoreData';
  /** The scene of the menu has come. */
  static readonly MENU_SCENE_THERE = 'menuSceneThere';
  static readonly REFRESH_MENU_BTN = 'refreshMenuBtn';
  /** One live-preview record. */
  static readonly REAL_VIEW_DATA = 'realViewData';
  /** These three carry the editor's record command. */
  static readonly START_RECORD = 'start_record';
  static readonly END_RECORD = 'end_record';
  static readonly PAUSE_RECORD = 'pause_record';
  /** The curtain has gone. */
  static readonly STAGE_SHOW = 'stage_show';
  /** One record: `sysValue`, `conditionType`, `changeVar`, `isShowAni`, `isForced`. */
  static readonly CHANGE_SYS_VALUE = 'change_sys_value';
  /** These two carry one record: `key`, `value`. */
  static readonly CHANGE_VAR_VALUE = 'change_var_value';
  static readonly CHANGE_STRING_VALUE = 'change_string_value';
  /** A flag. */
  static readonly SHOW_SKIP_BUTTON = 'show_skip_button';
  static readonly SKIP_READ_MEET_OPTION = 'skip_read_meet_option';
  static readonly LOADING_SPRITE_OK = 'loading_sprite_ok';
  /** Between these two an ending is shown and its picture taken. */
  static readonly CHAPTER_FINISH_ING = 'chapter_finish_ing';
  static readonly CHAPTER_FINISH_END = 'chapter_finish_end';
  /** A ready-made dialog view. */
  static readonly SHOW_COMMON_ALERT = 'show_common_alert';
  /** A value was divided by zero. */
  static readonly SHOW_NUMERIC_WINDOW = 'showNumericWindow';
  /** An option's conditions aren't met; with false the tip that says so goes. */
  static readonly SHOW_SELECT_DOM = 'showSelectDom';
  static readonly CLOSE_SUPER_MARKET = 'close_super_market';
  /** The number of characters shown. */
  static readonly ADD_TEXT_NUMBER = 'add_text_num';

  private static _instance: PublicWatch | null = null;

  readonly observe = new DataObserver();

  constructor() {
    SALInterface.SAL_setVisibleChangeListener(hidden => this.observe.notice(VISIBLE_CHANGE, hidden));
  }

  static get instance(): PublicWatch {
    PublicWatch._instance ??= new PublicWatch();
    return PublicWatch._instance;
  }

  /** Calls back with true when the app goes to the background, and with false when it comes back. */
  watchVisibleChangeListener(callback: (hidden: boolean) => void): void {
    this.observe.watch(VISIBLE_CHANGE, callback);
  }

  removeVisibleChangeListener(callback: (hidden: boolean) => void): void {
    this.observe.removeWatch(VISIBLE_CHANGE, callback);
  }

  /** Takes "1" or "0", a bar, then the key of the variable that changed. */
  dispatchCheckAutoSameOperate(change: string): void {
    this.observe.notice('checkAutoSameOperate', change);
  }
}
