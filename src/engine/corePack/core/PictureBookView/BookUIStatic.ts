import { WindowStatic } from '../../../root/WindowStatic';

/** The measures that picture books are laid out by: the screen as it is when a book first asks, and the design. */
export class BookUIStatic {
  static readonly DES_WIDTH = WindowStatic.BASE_UI_WIDTH;
  static readonly DES_HEIGHT = WindowStatic.BASE_UI_HEIGHT;

  private static _screen: { width: number; height: number } | null = null;

  /** In pixels. */
  static get SCREEN_WIDTH(): number {
    return BookUIStatic._measured().width;
  }

  /** In pixels. */
  static get SCREEN_HEIGHT(): number {
    return BookUIStatic._measured().height;
  }

  /** The screen is measured anew on next use. */
  static reset(): void {
    BookUIStatic._screen = null;
  }

  private static _measured(): { width: number; height: number } {
    BookUIStatic._screen ??= { width: windowInfo.width, height: windowInfo.height };
    return BookUIStatic._screen;
  }
}
