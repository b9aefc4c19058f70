/** What the apps around the player put on `windowInfo`, and the messages that go to them. */

/** The Android app's object. Answers come back by the name of a function on `windowInfo`. */
export interface PelBox {
  /** 1 like, 2 favour, 3 share, 4 reward. */
  openAndroidFun(action: number, replyName: string): void;
  /** Opens the login page ("androidLogin") or the top-up page ("androidCrystal"). */
  jumpAndroidController(targetPage: string, targetValue: string, replyName: string): void;
  /** Takes a share record as JSON text. */
  openEndingShare(record: string, replyName: string): void;
  openEndingComment(replyName: string): void;
  /** Empty when the reader isn't logged in. */
  GetToken(): string;
  GetChapterId(): string;
  GetProjectId(): string;
  getAppVer?(): string;
  GetUid(): string;
  /** Opens the app's payment page. */
  intentToShop(): void;
  /** JSON text of a work file; empty when the app holds none of that name. */
  getPreviewData(fileName: string): string;
}

/** One record for the iOS app's handler; `callBack` names the function that gets the answer. */
export interface IosMessage {
  key: string;
  data: unknown;
  callBack: string;
}

export interface IosHandler {
  postMessage(message: unknown): void;
}

/** What the iOS app says of itself and its reader. */
export interface IosInfo {
  token?: string;
  uid?: string;
  ver?: string;
}

/** The quick app's message channel. */
export interface QuickAppSystem {
  postMessage(text: string): void;
  onmessage?: ((text: string) => void) | null;
}

/** The window around the page: the page's own when nothing embeds it. */
export interface ParentWindow {
  postMessage(message: unknown, targetOrigin: string): void;
}

/** The picture of an ending, as the apps' share sheets take it. */
export interface ShareRecord {
  shareTitle: string;
  shareCover: string;
  shareUrl: string;
  shareDes: string;
  shareWBDes: string;
  sharePosition: number;
  shareBlock: number;
  shareMiniPro: number;
  shareOneImg: string;
}
