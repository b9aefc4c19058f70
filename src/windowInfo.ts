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
  // biome-ignore lint/suspicious/noExplicitAny: the objects and reply functions that hosts and engine look up by name
  [name: string]: any;
}

declare global {
  var windowInfo: WindowInfo;
}
