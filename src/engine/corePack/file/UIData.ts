import { Dictionary } from '../../../lib/Dictionary';
import { HTTPURL } from '../../config/HTTPURL';
import type { EndingDescription } from '../ending/base/endingLayout';

/** Where a picture lies in an atlas. */
export interface AtlasRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** A look that the platform offers. Its readers know the other fields. */
export interface UIDescription {
  /** Path of the atlas on the resource server; the loader adds it. */
  pic_src?: string;
  // biome-ignore lint/suspicious/noExplicitAny: each mode and page has fields of its own, typed where they are read
  [field: string]: any;
}

/** The look of the menu button, the buttons beside it and the click. */
export interface CommonUIDescription extends UIDescription {
  /** Path of the click's sound. */
  click_se?: string;
  logo_button?: { button: { x: number; y: number; choose_src: AtlasRect } };
  /** The floating scene button. */
  icon_src?: AtlasRect;
  skip_read_button?: AtlasRect;
  menu?: { sub_menu: { background: { src: string } } };
}

/**
 * The looks of the work's modes, of the reading screen and of the value bar, as they were fetched. Apps find them as
 * `systemUI` of `coreMgr`.
 */
export class UIData {
  static ui_id = 0;
  static play_id = 0;
  static style_id = 1;
  /** What has come, by address: every chapter wants a look. */
  static readonly looks = new Map<string, UIDescription>();
  static commonUiData: CommonUIDescription | null = null;
  static progressUiData: UIDescription | null = null;
  /** Fetched when an app first asks for the share card. */
  static endingUiData: EndingDescription | null = null;
  private static readonly _modes = new Dictionary<UIDescription>();
  /** The looks of single chapters, with the names of their modes. */
  private static readonly _chapters = new Map<string, [key: string, description: UIDescription]>();
  private static _baseUrl?: string;
  private static _clickUrl?: string;

  static get BASE_URL(): string {
    return UIData._baseUrl ?? HTTPURL.CDN_URL;
  }

  static set BASE_URL(address: string) {
    UIData._baseUrl = address;
  }

  /** The click's sound. */
  static get BASE_SE_URL(): string {
    return UIData._clickUrl ?? UIData.BASE_URL + (UIData.commonUiData?.click_se ?? '');
  }

  static set BASE_SE_URL(address: string) {
    UIData._clickUrl = address;
  }

  /** Keeps the look of a mode under "<mode>_<play>_<style>". */
  static init(key: string, description?: UIDescription | null): void {
    if (description) UIData._modes.insert(key, description);
  }

  /** Keeps the look of a mode as a chapter wants it. A chapter may be fetched long before it starts. */
  static keepFor(chapterId: string, key: string, description: UIDescription): void {
    UIData._chapters.set(chapterId, [key, description]);
  }

  /** The chapter starts: from now on its look is that of its mode. */
  static startChapter(chapterId: string): void {
    const look = UIData._chapters.get(chapterId);
    if (look) UIData.init(...look);
  }

  /** The look of a mode in the work's own style. */
  static coreUiData(mode: number): UIDescription | undefined {
    return UIData._modes.getValue(`${mode}_${UIData.play_id}_${UIData.style_id}`);
  }

  static get new_pannel(): CommonUIDescription | null {
    return UIData.commonUiData;
  }

  static get progress_ui(): UIDescription | null {
    return UIData.progressUiData;
  }

  static get ending_data(): EndingDescription | null {
    return UIData.endingUiData;
  }
}
