import { WindowStatic } from '../../../root/WindowStatic';

interface Measures {
  readonly screenWidth: number;
  readonly screenHeight: number;
  readonly scale: number;
}

/** Measures of the bust screen. They stay those of the start, whatever size the screen takes later. */
export class BustCoreStatic {
  /** In design pixels. */
  static readonly DES_WIDTH = WindowStatic.BASE_UI_WIDTH;
  static readonly DES_HEIGHT = WindowStatic.BASE_UI_HEIGHT;
  private static _start: Measures | null = null;

  /** Takes the present screen for that of the start. */
  static reset(): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT, BASE_RATIO_SCALE } = WindowStatic;
    BustCoreStatic._start = {
      screenWidth: SCREEN_WIDTH,
      screenHeight: SCREEN_HEIGHT,
      scale: BASE_RATIO_SCALE,
    };
  }

  /** In pixels. */
  static get SCREEN_WIDTH(): number {
    return BustCoreStatic._measured.screenWidth;
  }

  static get SCREEN_HEIGHT(): number {
    return BustCoreStatic._measured.screenHeight;
  }

  /** Turns design pixels into screen pixels. */
  static get IMAGE_SCALE(): number {
    return BustCoreStatic._measured.scale;
  }

  /** The design area on the screen, in pixels. */
  static get SHOW_WIDTH(): number {
    return BustCoreStatic.DES_WIDTH * BustCoreStatic.IMAGE_SCALE;
  }

  static get SHOW_HEIGHT(): number {
    return BustCoreStatic.DES_HEIGHT * BustCoreStatic.IMAGE_SCALE;
  }

  /** The design area as a part of the screen. */
  static get POS_SCALE_X(): number {
    return BustCoreStatic.SHOW_WIDTH / BustCoreStatic.SCREEN_WIDTH;
  }

  static get POS_SCALE_Y(): number {
    return BustCoreStatic.SHOW_HEIGHT / BustCoreStatic.SCREEN_HEIGHT;
  }

  private static get _measured(): Measures {
    if (!BustCoreStatic._start) BustCoreStatic.reset();
    return BustCoreStatic._start!;
  }
}
