import { NqCommon } from '../sal/NqCommon';

const DESIGN_WIDTH = 1080;
const DESIGN_HEIGHT = 1920;

/** What a story is started with: the work's index, the reader's token, where to begin and the like, by key. */
export type StartData = Record<string, string | number | undefined>;

interface Screen {
  width: number;
  height: number;
  isWide: boolean;
  /** Design pixels to screen pixels. */
  scale: number;
  /** Letterbox margins as fractions of the screen. */
  marginX: number;
  marginY: number;
}

function measure(width: number, height: number): Screen {
  const isWide = width / height > DESIGN_WIDTH / DESIGN_HEIGHT;
  const scale = isWide ? height / DESIGN_HEIGHT : width / DESIGN_WIDTH;
  return {
    width,
    height,
    isWide,
    scale,
    marginX: Math.max((width - DESIGN_WIDTH * scale) / 2 / width, 0),
    marginY: Math.max((height - DESIGN_HEIGHT * scale) / 2 / height, 0),
  };
}

/**
 * The screen's measures, and a few names and values that the whole engine shares. Layouts are designed for
 * 1080 by 1920 design pixels, which are scaled to fit the screen whole and centred on it.
 */
export class WindowStatic {
  static readonly BASE_UI_WIDTH = DESIGN_WIDTH;
  static readonly BASE_UI_HEIGHT = DESIGN_HEIGHT;

  /** The event that every node on the stage gets once a frame. */
  static readonly ENTER_FREAM = 'enterfream';

  static readonly RUNING = 'running';

  /** Addresses of the atlas pictures that the user interface is cut from; empty until their owner knows them. */
  static SYS_COMMON_UI = '';
  static PLAY_COMMON_UI = '';

  /** What the engine was started with. */
  static Canvas: string | undefined;
  static GameInfo: StartData | undefined;

  /** Enlarges the texts and paddings of chat bubbles on wide screens. */
  static SPECIAL_SCALE = 1;

  /** Measured on first use: the host stores the canvas size before anything of the engine runs. */
  private static _screen: Screen | null = null;

  /** In pixels. Setting it leaves the values that follow from it as they are. */
  static get SCREEN_WIDTH(): number {
    return WindowStatic._measured().width;
  }

  static set SCREEN_WIDTH(width: number) {
    WindowStatic._measured().width = width;
  }

  /** In pixels. Setting it leaves the values that follow from it as they are. */
  static get SCREEN_HEIGHT(): number {
    return WindowStatic._measured().height;
  }

  static set SCREEN_HEIGHT(height: number) {
    WindowStatic._measured().height = height;
  }

  /** Whether the screen is wider than the design. */
  static get IS_WIDTH(): boolean {
    return WindowStatic._measured().isWide;
  }

  /** Turns design pixels into screen pixels. */
  static get BASE_RATIO_SCALE(): number {
    return WindowStatic._measured().scale;
  }

  /** The margin left and right of the design area, as a fraction of the screen's width. */
  static get BASE_RATIO_X(): number {
    return WindowStatic._measured().marginX;
  }

  /** The margin above and below the design area, as a fraction of the screen's height. */
  static get BASE_RATIO_Y(): number {
    return WindowStatic._measured().marginY;
  }

  /** Works out again what follows from the screen's size. Positions that nodes have sent stay as they are. */
  static initWH(): void {
    WindowStatic.SPECIAL_SCALE = NqCommon.isSpecialShowShowUI ? 2 : 1;
    WindowStatic._screen = measure(WindowStatic.SCREEN_WIDTH, WindowStatic.SCREEN_HEIGHT);
  }

  /** Takes a new screen size in pixels; one without width or height is no size. */
  static resetWH(width: number, height: number): void {
    if (!width || !height) return;
    WindowStatic.SCREEN_WIDTH = width;
    WindowStatic.SCREEN_HEIGHT = height;
    WindowStatic.initWH();
  }

  /** Scales the insets of a nine-part picture in place, in live preview only. */
  static resetSizeGridGroup(insets: number[]): void {
    if (!NqCommon.isRealView) return;
    for (let i = 0; i < insets.length; i++) insets[i] *= WindowStatic.BASE_RATIO_SCALE;
  }

  /** Puts everything back to where a fresh page begins; the screen is measured anew on next use. */
  static reset(): void {
    WindowStatic._screen = null;
    WindowStatic.SPECIAL_SCALE = 1;
    WindowStatic.SYS_COMMON_UI = '';
    WindowStatic.PLAY_COMMON_UI = '';
    WindowStatic.Canvas = undefined;
    WindowStatic.GameInfo = undefined;
  }

  private static _measured(): Screen {
    WindowStatic._screen ??= measure(windowInfo.width, windowInfo.height);
    return WindowStatic._screen;
  }
}
