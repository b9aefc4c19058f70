/**
 * The functions that the host puts on the global object. Players reach them through a facade of their own and
 * take every element, colour, action and font as an opaque value.
 */

/** An element of the scene graph: a canvas, container, picture, text, shape, animation or effect. */
export interface HostElement {
  readonly kind: string;
}

/** An absent or destroyed element is accepted quietly everywhere. */
export type MaybeElement = HostElement | null | undefined;

/** A colour made by `SALColor`. Players only hand it on: the parts are this host's, and others tell nothing of theirs. */
export interface HostColor {
  readonly red: number;
  readonly green: number;
  readonly blue: number;
  readonly alpha: number;
}

/** Where a touch is, in canvas pixels. */
export interface HostTouch {
  readonly x: number;
  readonly y: number;
}

/** The caller is the receiver; a parameter given at registration comes before the touch. */
// biome-ignore lint/suspicious/noExplicitAny: (touch) or (parameter, touch), as registered
export type TouchCallback = (...args: any[]) => void;

type AddTouch = (
  element: MaybeElement,
  callback: TouchCallback,
  parameter?: unknown,
  caller?: unknown,
) => void;
type RemoveTouch = (element: MaybeElement, callback: TouchCallback, caller?: unknown) => void;

/** A timed change: "fadeTo", "moveTo", "zoomTo", "rotateTo", or a "group" or "sequence" of made actions. */
export interface ActionDescription {
  type: string;
  /** Milliseconds. */
  duration?: number;
  opacity?: number;
  /** Pixels for "moveTo", factors for "zoomTo", the centre as fractions for "rotateTo". */
  targetX?: number;
  targetY?: number;
  /** Degrees. */
  angle?: number;
  loop?: boolean;
  actions?: HostAction[];
  [other: string]: unknown;
}

/** An action made by `SALAction`; the same one can run many times. */
export interface HostAction {
  readonly description: ActionDescription;
}

/** One picture within a frame of an animation; lengths in pixels, `width` and `height` -1 for the picture's own. */
export interface AnimationPart {
  picPath: string;
  depth?: number;
  posX: number;
  posY: number;
  width: number;
  height: number;
  zoomX: number;
  zoomY: number;
  /** Degrees about the top left corner. */
  rotate: number;
  /** From 0 to 1. */
  opacity: number;
  mirrorType: number;
}

export interface HostAudio {
  /** Whether a sound plays, or is about to; one that got lost on the way doesn't until it's there. */
  readonly isActive: boolean;
}

/** The reader's account as the app knows it. */
export interface HostUser {
  /** 0 or less when nobody is logged in. */
  uid: number;
  isLogin: boolean;
  /** Proves the login to the platform's services. */
  token: string;
  /** Contains "android" or "ios" on a phone. */
  platform: string;
  userName: string;
  /** Flowers ever bought, and those still owned. */
  totalFlower: number;
  haveFlower: number;
  /** The partner through whom the reader came. */
  channel_id: string | number;
  device: string;
}

/** What the platform says of the work that is played. */
export interface HostGameInfo {
  isPc: boolean;
  /** 0 or less until the work has been reviewed. */
  check_level: number;
  gName: string;
  author_uname: string;
}

/** 1 pays for goods, on phones; 3 and 6 open the top-up of flowers. */
export type PaymentKind = 1 | 3 | 6;

/** Notches of the mouse wheel, positive when it turns away from the reader. */
export type WheelCallback = (amount: number) => void;

export interface HostFont {
  readonly name: string;
}

export interface PreloadItem {
  url: string;
  success: boolean;
}

export type ReplyType = 'json' | 'text' | 'arraybuffer';

/** 200 or 0: done, with the data; -1: never went out; any other number: the status of a failed request. */
// biome-ignore lint/suspicious/noExplicitAny: the reader of each reply knows its shape
export type ReplyCallback = (status: number, data?: any) => void;

/** Called once, when the app has handled the message. */
// biome-ignore lint/suspicious/noExplicitAny: each message type has an answer record of its own
export type MessageCallback = (status: number, answer?: any) => void;

/** A mask of a picture: an address, or a slanted box. */
export interface ParaMask {
  type: 'para';
  x: number;
  y: number;
  width: number;
  height: number;
  angle: number;
  [other: string]: unknown;
}

/** A mask of a picture drawn by commands: each a name and its values, "setSize" with width and height first. */
export interface PathMask {
  type: 'path';
  paths: readonly (readonly [command: string, ...values: unknown[]])[];
}

/** The colour adjustment of kind 19: -255 takes a channel away, a fraction darkens it. */
export interface ColorAdjustment {
  type: number;
  hue: number;
  r: number;
  g: number;
  b: number;
  gray: number;
}

export interface TextStyle {
  /** 1 outline, 2 shadow, 3 bold, 4 underline; effects add up. */
  style: number;
  width?: number;
  color?: HostColor | readonly number[] | string;
  offsetX?: number;
  offsetY?: number;
}

export interface HostApi {
  // The canvas and its frames
  SAL_getCanvas(id: string, fullScreen: boolean, width: number, height: number): HostElement;
  SAL_setCanvas(surface: unknown, fullScreen: boolean): HostElement;
  SAL_openDebugger(canvas: MaybeElement): void;
  /** Frames per second; 0 stops the frames until a rate is set again. */
  SAL_setFPS(canvas: MaybeElement, rate: number): void;
  SAL_globalUpdate(canvas: MaybeElement, callback?: (() => void) | null): void;
  SAL_getGlobalZoomRatio(): number;

  // New elements and values
  SALContainer(width?: number, height?: number): HostElement;
  /** A container that cuts off what lies outside its area. */
  SALShowContainer(width: number, height: number): HostElement;
  SALSprite(
    url: string,
    onLoaded?: (() => void) | null,
    onFailed?: (() => void) | null,
    revert?: boolean,
  ): HostElement;
  SALButton(
    normalUrl: string,
    pressedUrl: string,
    caption: string,
    onLoaded?: (() => void) | null,
    onFailed?: (() => void) | null,
    bitmapFont?: boolean,
  ): HostElement;
  SALText(text?: string | null, onReady?: (() => void) | null, bitmapFont?: boolean): HostElement;
  /** 0 rectangle, 1 triangle, 2 disc or sector, 3 polyline, 4 rounded rectangle; absent when the list is off. */
  SALGraphic(type: number, geometry: readonly number[], color: HostColor): HostElement | undefined;
  SALColor(red: number, green: number, blue: number, alpha: number): HostColor;
  SALAnimation(frames: string, onLoaded?: (() => void) | null, onFailed?: (() => void) | null): HostElement;
  SALWeather(particleUrl: string): HostElement;
  SAL_setBitmapFont(
    canvas: MaybeElement,
    characters: unknown,
    urls: readonly string[],
    onLoaded?: (() => void) | null,
    global?: boolean,
  ): HostFont;

  // The tree
  SAL_addElement(parent: MaybeElement, element: MaybeElement): void;
  SAL_removeElement(parent: MaybeElement, element: MaybeElement): void;
  /** A sort key, 0 at first; equal keys keep their adding order. */
  SAL_setElementIndex(parent: MaybeElement, element: MaybeElement, index: number): void;
  SAL_getElementCount(parent: MaybeElement): number;
  SAL_destroyElement(element: MaybeElement): void;

  // Properties; lengths in pixels
  SAL_setPosition(element: MaybeElement, x: number, y: number): void;
  SAL_setContainerOffset(container: MaybeElement, x: number, y: number): void;
  SAL_setElementSize(element: MaybeElement, width: number, height: number): void;
  SAL_setElementScale(element: MaybeElement, x: number, y: number): void;
  SAL_setElementOpacity(element: MaybeElement, opacity: number): void;
  SAL_setRotate(element: MaybeElement, angle: number, centerX?: number, centerY?: number): void;
  SAL_setElementAnchor(element: MaybeElement, x: number, y: number): void;
  SAL_setElementVisible(element: MaybeElement, visible: boolean): void;
  /** 0 not mirrored, 1 left to right, 2 top to bottom, 3 both. */
  SAL_setElementMirrorType(element: MaybeElement, type: number): void;
  SAL_setElementClip(element: MaybeElement, width: number, height: number, x?: number, y?: number): void;
  /** Insets come as top, bottom, left, right, in the picture's own pixels; absent ones end the stretching. */
  SAL_ninePartDivide(
    element: MaybeElement,
    insets?: readonly number[] | null,
    width?: number,
    height?: number,
  ): void;
  SAL_setMask(
    element: MaybeElement,
    mask: string | ParaMask | PathMask,
    material?: ColorAdjustment | Record<string, unknown> | null,
    onDone?: (() => void) | null,
  ): void;
  SAL_setElementMouseEnable(element: MaybeElement, enabled: boolean): void;
  SAL_setElementBlockTouch(element: MaybeElement, blocks: boolean): void;
  /** Picture: an address. Text: the text. Button: a list. Animation: a record. Shape: a colour. */
  SAL_resetElement(element: MaybeElement, content: unknown): void;
  SAL_setTransparencyFiltering(element: MaybeElement, option: unknown): void;
  SAL_setAnimationPlay(animation: MaybeElement, playing: boolean): void;

  // Questions; pixels, -1 for what is no display element
  SAL_getElementPosX(element: MaybeElement): number;
  SAL_getElementPosY(element: MaybeElement): number;
  SAL_getElementWidth(element: MaybeElement): number;
  SAL_getElementHeight(element: MaybeElement): number;
  SAL_getElementCurWidth(element: MaybeElement): number;
  SAL_getElementCurHeight(element: MaybeElement): number;

  // Text
  SAL_setTextColor(element: MaybeElement, color: HostColor): void;
  SAL_setTextFont(element: MaybeElement, font: string | HostFont): void;
  SAL_setTextFontSize(
    element: MaybeElement,
    size: number,
    lineHeight?: number | null,
    letterSpacing?: number | null,
  ): void;
  SAL_setTextStyle(element: MaybeElement, style: TextStyle): void;
  SAL_getTextSize(element: MaybeElement): [width: number, height: number];

  // Actions
  SALAction(description: ActionDescription): HostAction;
  SAL_runAction(element: MaybeElement, action: HostAction, onDone?: (() => void) | null): void;
  SAL_stopElementAction(element: MaybeElement): void;

  // Touch
  SAL_addClick: AddTouch;
  SAL_addTouchDown: AddTouch;
  SAL_addTouchUp: AddTouch;
  SAL_addTouchMove: AddTouch;
  SAL_addTouchCancel: AddTouch;
  SAL_addTouchEnter: AddTouch;
  SAL_removeClick: RemoveTouch;
  SAL_removeTouchDown: RemoveTouch;
  SAL_removeTouchUp: RemoveTouch;
  SAL_removeTouchMove: RemoveTouch;
  SAL_removeTouchCancel: RemoveTouch;
  SAL_removeTouchEnter: RemoveTouch;
  /** Only some hosts have it. */
  SAL_removeAllTouchEvent(element: MaybeElement): void;
  /** Moves without a press, which only a mouse makes. Only hosts that can tell have it. */
  SAL_addTouchHover?: AddTouch;
  SAL_removeTouchHover?: RemoveTouch;
  /** Only hosts with a mouse have it. */
  SAL_addWheel?(canvas: MaybeElement, callback: WheelCallback): void;
  SAL_removeWheel?(canvas: MaybeElement, callback: WheelCallback): void;

  // Timers, in real milliseconds
  SAL_setTimeout(callback: (() => void) | null | undefined, delay?: number): number;
  SAL_setInterval(callback: (() => void) | null | undefined, period: number): number;
  SAL_clearTimeout(id?: number | null): void;
  SAL_clearInterval(id?: number | null): void;
  /** Wall time in milliseconds since 1970. Only hosts with a clock of their own have it. */
  SAL_wallTime?(): number;

  // Storage; answers before the call returns, throws when the store is full
  SAL_setStorage(key: string, text: string, callback?: (() => void) | null): void;
  SAL_getStorage(key: string, callback: (text?: string | null) => void): void;
  SAL_removeStorage(key: string, callback?: (() => void) | null): void;
  SAL_clearStorage(callback?: (() => void) | null): void;
  SAL_getStorageInfo(callback?: ((keys: string[]) => void) | null): string[];

  // Requests
  SAL_request(
    url: string,
    method: string,
    replyType: ReplyType,
    callback: ReplyCallback,
    form?: unknown,
    headers?: Record<string, string>,
    save?: boolean,
  ): void;
  SAL_uploadImage(url: string, form: Record<string, unknown>, dataUrl: string, callback: ReplyCallback): void;
  /** The page's scheme with its colon. */
  SAL_getHTTPProtocol(): string;

  // Sound and video
  SALAudio(webAudio?: boolean): HostAudio;
  /**
   * A sound that can't be had is asked for again until the channel stops or plays another; with `patience` only as long
   * as that, in milliseconds: what hasn't begun by then stays silent. The end callback comes when a sound ends by itself
   * or stays silent, never on stop or replacement.
   */
  SAL_playAudio(
    channel: HostAudio | null | undefined,
    url: string,
    volume?: number,
    loop?: boolean,
    onStart?: (() => void) | null,
    onEnd?: (() => void) | null,
    patience?: number,
  ): void;
  SAL_pauseAudio(channel?: HostAudio | null): void;
  SAL_resumeAudio(channel?: HostAudio | null): void;
  SAL_stopAudio(channel?: HostAudio | null): void;
  SAL_setAudioVolume(channel: HostAudio | null | undefined, volume: number): void;
  SALVideo(): HostElement;
  SAL_playVideo(video: MaybeElement, url: string): void;
  /** True when it has ended or failed, and before it was ever played. */
  SAL_VideoFinish(video: MaybeElement): boolean;

  // Preloading
  /**
   * Reports once per file with the fraction done; an empty list is complete at once. Files that don't end like sounds
   * are pictures, unless `areSounds` says otherwise.
   */
  SAL_preload(
    canvas: MaybeElement,
    urls: readonly string[],
    callback?: ((progress: number, item?: PreloadItem) => void) | null,
    forceRemain?: number,
    areSounds?: boolean,
  ): void;
  /**
   * Whether a file has been fetched, or has got lost: until the network comes back, asking again would bring nothing. Only
   * the player of works in one file may expect it.
   */
  SAL_checkSRCPreloaded(canvas: MaybeElement, url: string): boolean;
  SAL_manualGC(canvas: MaybeElement, channel: number): void;

  // Captures, answered at once as a data address
  SAL_getCapture(
    elements: HostElement | readonly MaybeElement[] | null | undefined,
    width: number,
    height: number,
    captureId?: number,
  ): string;

  // The device and the app around the player
  SAL_log(...values: unknown[]): void;
  SAL_alert(text: string): void;
  /** True when the app goes to the background, false when it comes back. */
  SAL_setVisibleChangeListener(callback: (hidden: boolean) => void): void;
  SAL_openWebView(style: unknown, value: unknown, callback?: MessageCallback | null): void;
  SAL_share(
    title: string,
    imageUrl: string,
    onSuccess?: MessageCallback | null,
    onFail?: MessageCallback | null,
  ): void;
  SAL_openShareMenu(
    title: string,
    imageUrl: string,
    onSuccess?: MessageCallback | null,
    onFail?: MessageCallback | null,
  ): void;
  /** Answers the request code that the later reply carries as `requestCode`. */
  SAL_showADVideo(onReward: MessageCallback, onFail: MessageCallback, mark?: unknown): number;
  /** Takes the JSON text of a record with `type` and `data`. */
  SAL_sendMessage(message: string, callback?: MessageCallback | null): void;

  // The reader's account and purse
  SAL_getUserData(): HostUser;
  SAL_getGameInfo(): HostGameInfo;
  /** Called when the login closes, also without a login: `SAL_getUserData` tells. */
  SAL_Login(callback?: (() => void) | null): void;
  /** Called with whether the goods are paid; for flowers without a value, when the top-up closes. */
  SAL_payMoney(
    kind: PaymentKind,
    goods: string | number,
    options?: { imgUrl: string } | null,
    name?: string | null,
    onDone?: ((paid?: boolean) => void) | null,
  ): void;
  /** Opens the top-up of flowers. */
  SAL_recharge(): void;
  SAL_updateUserInfoCoin(callback?: (() => void) | null): void;

  // The app's own screens
  SAL_openMenu(callback?: (() => void) | null): void;
  SAL_exitOrFullScreen(fullScreen: boolean): void;
  /** Whether the player fills the screen. */
  SAL_getScreenState(): boolean;
  /** Leaves the player for good. */
  SAL_exit(): void;
}
