import { WindowStatic } from '../../../root/WindowStatic';

interface Measures {
  readonly screenWidth: number;
  readonly screenHeight: number;
}

/** Measures of the bust screen. They stay those of the start, whatever size the screen takes later. */
export class BustCoreStatic {
  private static _start: Measures | null = null;

  /** Takes the present screen for that of the start. */
  static reset(): void {
    const { SCREEN_WIDTH, SCREEN_HEIGHT } = WindowStatic;
    BustCoreStatic._start = { screenWidth: SCREEN_WIDTH, screenHeight: SCREEN_HEIGHT };
  }

  /** In pixels. */
  static get SCREEN_WIDTH(): number {
    return BustCoreStatic._measured.screenWidth;
  }

  static get SCREEN_HEIGHT(): number {
    return BustCoreStatic._measured.screenHeight;
  }

  private static get _measured(): Measures {
    if (!BustCoreStatic._start) BustCoreStatic.reset();
    return BustCoreStatic._start!;
  }
}
