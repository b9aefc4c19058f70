/** The design of system scenes, in pixels. */
const DESIGN_WIDTH = 1100;
const DESIGN_HEIGHT = 2400;
/** What a screen shows of the design's height when it's less than twice as high as wide. */
const WIDE_SCREEN_HEIGHT = 2 * DESIGN_WIDTH;
/** The story's own design, for what lies over both. */
const STORY_WIDTH = 1080;
const STORY_HEIGHT = 1920;

interface Screen {
  width: number;
  height: number;
  scale: number;
  storyScale: number;
}

function measure({ width, height }: { width: number; height: number }): Screen {
  const isWide = height / width < 2;
  return {
    width,
    height,
    scale: isWide ? height / WIDE_SCREEN_HEIGHT : width / DESIGN_WIDTH,
    storyScale: height / width < STORY_HEIGHT / STORY_WIDTH ? height / STORY_HEIGHT : width / STORY_WIDTH,
  };
}

/** The screen as system scenes see it. */
export class SystemViewStatic {
  static readonly BASE_UI_WIDTH = DESIGN_WIDTH;
  static readonly BASE_UI_HEIGHT = DESIGN_HEIGHT;

  /** Scales pictures that were made for another resolution than the one in use. */
  static USE_PIX_SCALE = 1;

  /** Measured on first use: the screen's size is known before anything is shown, but not when modules load. */
  private static _screen: Screen | null = null;

  /** In screen pixels. */
  static get SCREEN_WIDTH(): number {
    return SystemViewStatic._measured().width;
  }

  /** In screen pixels. */
  static get SCREEN_HEIGHT(): number {
    return SystemViewStatic._measured().height;
  }

  /** Turns the design pixels of system scenes into screen pixels. */
  static get BASE_RATIO_SCALE(): number {
    return SystemViewStatic._measured().scale;
  }

  /** Turns the design pixels of the story into screen pixels. */
  static get BASE_RATIO_SCALE_16_9(): number {
    return SystemViewStatic._measured().storyScale;
  }

  /** The screen has another size. What stands already keeps its place. */
  static onResize(): void {
    SystemViewStatic._screen = null;
  }

  private static _measured(): Screen {
    SystemViewStatic._screen ??= measure(windowInfo);
    return SystemViewStatic._screen;
  }
}
