import type { IosHandler, IosInfo, ParentWindow, PelBox, QuickAppSystem } from './preview/appObjects';

/**
 * The record on the global object that host and engine share. The host puts its own objects on it (bridges, the
 * page's document), the engine publishes what the host may call.
 */
export interface WindowInfo {
  /** Canvas size in pixels. */
  width: number;
  height: number;
  /** "android", "ios" or another word such as "h5". */
  plat: string;

  // Set by the hosts that have them
  pel_box?: PelBox;
  /** A record, or just the app's version. */
  iOSinfo?: IosInfo | string;
  webkit?: { messageHandlers: Record<string, IosHandler | undefined> };
  system?: QuickAppSystem;
  parent?: ParentWindow;
  /** The screen has been turned: fits the page to it, and answers the canvas size that the player is to have now. */
  fitAnew?: () => { width: number; height: number } | undefined;

  // biome-ignore lint/suspicious/noExplicitAny: the objects and reply functions that hosts and engine look up by name
  [name: string]: any;
}

declare global {
  var windowInfo: WindowInfo;
}
