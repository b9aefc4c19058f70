import type {
  HostApi,
  HostAudio,
  HostElement,
  HostFont,
  MaybeElement,
  PreloadItem,
  ReplyCallback,
  ReplyType,
  TouchCallback,
} from '../../../host/HostApi';
import { host } from './host';
import { readText, removeText, writeText } from './hostStorage';
import { inertShape } from './InertShape';
import { PictureWish } from './PictureWish';

type Callback = (() => void) | null;

/**
 * Hands a call on to the host function of the same name, looked up at each call. It takes the arguments one by
 * one, since a list for each of thousands of calls a frame would cost more than the calls.
 */
function forward<K extends keyof HostApi>(name: K): HostApi[K] {
  const call = (a: unknown, b: unknown, c: unknown, d: unknown, e: unknown, f: unknown, g: unknown) =>
    (host[name] as (...args: unknown[]) => unknown)(a, b, c, d, e, f, g);
  return call as unknown as HostApi[K];
}

/** Answers that are the same for every host; nothing reaches the host. */
const answer =
  <T>(value: () => T) =>
  (..._ignored: unknown[]): T =>
    value();

const nothing = answer(() => undefined);
const yes = answer(() => true);

/**
 * The engine's one way to its host: an operation for each host function that it uses, of the same name. The
 * system package copies every member, so the operations are plain members of one object and use `this`.
 */
export const SALInterface = {
  /** Canvas size in pixels, from the moment the canvas exists; 0 before. */
  canvasWidth: 0,
  canvasHeight: 0,

  SAL_getCanvas(id: string, fullScreen: boolean, width: number, height: number): HostElement {
    if (width && height) {
      this.canvasWidth = width;
      this.canvasHeight = height;
    }
    return host.SAL_getCanvas(id, fullScreen, width, height);
  },
  SAL_setCanvas: forward('SAL_setCanvas'),
  SAL_openDebugger: forward('SAL_openDebugger'),
  SAL_setFPS: forward('SAL_setFPS'),
  SAL_globalUpdate: forward('SAL_globalUpdate'),
  SAL_getGlobalZoomRatio: forward('SAL_getGlobalZoomRatio'),
  SAL_resize: yes,

  SALContainer: forward('SALContainer'),
  SALShowContainer: forward('SALShowContainer'),
  SALSprite(url: string, onLoaded?: Callback, onFailed?: Callback, revert = false): HostElement {
    return PictureWish.make(url, onLoaded, onFailed, revert);
  },
  SALButton(
    normalUrl: string,
    pressedUrl: string,
    caption: string,
    onLoaded?: Callback,
    onFailed?: Callback,
    bitmapFont = false,
  ): HostElement {
    return host.SALButton(normalUrl, pressedUrl, caption, onLoaded, onFailed, bitmapFont);
  },
  SALText(text?: string | null, onReady?: Callback, bitmapFont = false): HostElement {
    return host.SALText(text, onReady, bitmapFont);
  },
  SALGraphic: forward('SALGraphic'),
  SALColor: forward('SALColor'),
  SALAnimation: forward('SALAnimation'),
  SALWeather: forward('SALWeather'),
  SALShape: answer(inertShape),
  SAL_setBitmapFont(
    canvas: MaybeElement,
    characters: unknown,
    urls: readonly string[],
    onLoaded?: Callback,
    global = true,
  ): HostFont {
    return host.SAL_setBitmapFont(canvas, characters, urls, onLoaded, global);
  },

  SAL_addElement: forward('SAL_addElement'),
  SAL_removeElement: forward('SAL_removeElement'),
  SAL_setElementIndex: forward('SAL_setElementIndex'),
  SAL_getElementCount: forward('SAL_getElementCount'),
  SAL_destroyElement(element: MaybeElement): void {
    PictureWish.end(element);
    host.SAL_destroyElement(element);
  },

  /** Takes fractions of the canvas once the canvas exists. */
  SAL_setPosition(element: MaybeElement, x: number, y: number): void {
    if (this.canvasWidth && this.canvasHeight) {
      host.SAL_setPosition(element, x * this.canvasWidth, y * this.canvasHeight);
    } else {
      host.SAL_setPosition(element, x, y);
    }
  },
  /** Takes fractions of the canvas once the canvas exists. */
  SAL_setContainerOffset(container: MaybeElement, x: number, y: number): void {
    if (this.canvasWidth && this.canvasHeight) {
      host.SAL_setContainerOffset(container, x * this.canvasWidth, y * this.canvasHeight);
    } else {
      host.SAL_setContainerOffset(container, x, y);
    }
  },
  SAL_setElementSize: forward('SAL_setElementSize'),
  SAL_setElementScale: forward('SAL_setElementScale'),
  SAL_setElementOpacity: forward('SAL_setElementOpacity'),
  /** Turns about the middle unless told otherwise. */
  SAL_setRotate(element: MaybeElement, angle: number, centerX = 0.5, centerY = 0.5): void {
    host.SAL_setRotate(element, angle, centerX, centerY);
  },
  SAL_setElementAnchor: forward('SAL_setElementAnchor'),
  SAL_setElementVisible: forward('SAL_setElementVisible'),
  SAL_setElementMirrorType: forward('SAL_setElementMirrorType'),
  SAL_setElementClip(element: MaybeElement, width: number, height: number, x = 0, y = 0): void {
    host.SAL_setElementClip(element, width, height, x, y);
  },
  SAL_ninePartDivide(element: MaybeElement, insets?: readonly number[] | null, width = 0, height = 0): void {
    host.SAL_ninePartDivide(element, insets, width, height);
  },
  SAL_setMask: forward('SAL_setMask'),
  SAL_setElementMouseEnable: forward('SAL_setElementMouseEnable'),
  SAL_setElementBlockTouch: forward('SAL_setElementBlockTouch'),
  SAL_resetElement: PictureWish.change,
  SAL_setTransparencyFiltering: forward('SAL_setTransparencyFiltering'),
  SAL_setAnimationPlay: forward('SAL_setAnimationPlay'),

  SAL_getElementPosX: forward('SAL_getElementPosX'),
  SAL_getElementPosY: forward('SAL_getElementPosY'),
  SAL_getElementWidth: forward('SAL_getElementWidth'),
  SAL_getElementHeight: forward('SAL_getElementHeight'),
  SAL_getElementCurWidth: forward('SAL_getElementCurWidth'),
  SAL_getElementCurHeight: forward('SAL_getElementCurHeight'),

  SAL_setTextColor: forward('SAL_setTextColor'),
  SAL_setTextFont: forward('SAL_setTextFont'),
  SAL_setTextFontSize: forward('SAL_setTextFontSize'),
  SAL_setTextStyle: forward('SAL_setTextStyle'),
  /** Bold adds to the text's styles; nothing takes it away again. */
  SAL_setTextFontWeight(element: MaybeElement, weight: string): void {
    if (weight === 'bold') this.SAL_setTextStyle(element, { style: 3 });
  },
  /** Italic is never drawn. */
  SAL_setTextFontStyle: nothing,
  SAL_getTextSize: forward('SAL_getTextSize'),

  SALAction: forward('SALAction'),
  SAL_runAction: forward('SAL_runAction'),
  SAL_stopElementAction: forward('SAL_stopElementAction'),

  SAL_drawShape: nothing,
  SAL_resetClip: nothing,
  SAL_getMaskFilledPercentage: answer(() => 100),
  SAL_getGlobalPosition: answer(() => ({ x: 0, y: 0 })),
  SAL_CanvasSpriteReload: nothing,
  SAL_setLoadCompleteCallback: nothing,
  SAL_enablePercentCoordinate: nothing,
  SAL_fillMode: yes,
  SAL_setShadowMode: yes,

  SAL_addClick: forward('SAL_addClick'),
  SAL_addTouchDown: forward('SAL_addTouchDown'),
  SAL_addTouchUp: forward('SAL_addTouchUp'),
  SAL_addTouchMove: forward('SAL_addTouchMove'),
  SAL_addTouchCancel: forward('SAL_addTouchCancel'),
  SAL_addTouchEnter: forward('SAL_addTouchEnter'),
  SAL_removeClick: forward('SAL_removeClick'),
  SAL_removeTouchDown: forward('SAL_removeTouchDown'),
  SAL_removeTouchUp: forward('SAL_removeTouchUp'),
  SAL_removeTouchMove: forward('SAL_removeTouchMove'),
  SAL_removeTouchCancel: forward('SAL_removeTouchCancel'),
  SAL_removeTouchEnter: forward('SAL_removeTouchEnter'),
  SAL_removeAllTouchEvent: forward('SAL_removeAllTouchEvent'),
  SAL_setFingerScale: yes as (
    canvas: MaybeElement,
    x: number,
    y: number,
    width: number,
    height: number,
    callback?: TouchCallback,
  ) => boolean,

  SAL_setTimeout: forward('SAL_setTimeout'),
  SAL_setInterval: forward('SAL_setInterval'),
  SAL_clearTimeout: forward('SAL_clearTimeout'),
  SAL_clearInterval: forward('SAL_clearInterval'),

  // Texts; the host keeps them as Base64
  SAL_setStorage: writeText,
  SAL_getStorage: readText,
  SAL_removeStorage: removeText,
  SAL_clearStorage: forward('SAL_clearStorage'),
  SAL_getStorageInfo: forward('SAL_getStorageInfo'),

  SAL_request(
    url: string,
    method: string,
    replyType: ReplyType,
    callback: ReplyCallback,
    form?: unknown,
    headers?: Record<string, string>,
    save = false,
  ): void {
    host.SAL_request(url, method, replyType, callback, form, headers, save);
  },
  SAL_uploadImage: forward('SAL_uploadImage'),

  SALAudio: forward('SALAudio'),
  SAL_playAudio(
    channel: HostAudio | null | undefined,
    url: string,
    volume = 1,
    loop = false,
    onStart?: Callback,
    onEnd?: Callback,
    patience?: number,
  ): void {
    host.SAL_playAudio(channel, url, volume, loop, onStart, onEnd, patience);
  },
  SAL_pauseAudio: forward('SAL_pauseAudio'),
  SAL_resumeAudio: forward('SAL_resumeAudio'),
  SAL_stopAudio: forward('SAL_stopAudio'),
  SAL_setAudioVolume: forward('SAL_setAudioVolume'),
  SAL_preloadAudio: yes,
  SAL_deleteAudio: yes,
  SALVideo: forward('SALVideo'),
  SAL_playVideo: forward('SAL_playVideo'),
  SAL_VideoFinish: forward('SAL_VideoFinish'),

  SAL_preload(
    canvas: MaybeElement,
    urls: readonly string[],
    callback?: ((progress: number, item?: PreloadItem) => void) | null,
    forceRemain = 2,
    areSounds?: boolean,
  ): void {
    host.SAL_preload(canvas, urls, callback, forceRemain, areSounds);
  },
  /** Hosts needn't know it: where they don't, every file counts as fetched. */
  SAL_checkSRCPreloaded(canvas: MaybeElement, url: string): boolean {
    return 'SAL_checkSRCPreloaded' in host ? host.SAL_checkSRCPreloaded(canvas, url) : true;
  },
  SAL_stopPreload: yes,
  SAL_manualGC: forward('SAL_manualGC'),
  SAL_releaseTexture: yes,
  SAL_getTextureUseage: answer(() => 0),
  SAL_getTextureList: answer((): string[] => []),

  SAL_getCapture(
    elements: HostElement | readonly MaybeElement[] | null | undefined,
    width: number,
    height: number,
    captureId = -2,
  ): string {
    return host.SAL_getCapture(elements, Math.floor(width), Math.floor(height), captureId);
  },
  /** Captures like `SAL_getCapture`, with the answer handed over before this returns. */
  SAL_screenShotGL(
    elements: HostElement | readonly MaybeElement[] | null | undefined,
    width: number,
    height: number,
    callback: (image: string) => void,
    captureId?: number,
  ): void {
    callback(host.SAL_getCapture(elements, Math.floor(width), Math.floor(height), captureId));
  },

  SAL_isIOS: (): boolean => windowInfo.plat === 'ios',
  SAL_isAndroid: (): boolean => windowInfo.plat === 'android',
  SAL_isMobile: (): boolean => windowInfo.plat !== 'h5',
  SAL_getSystemInfo: answer(() => ({})),
  SAL_getResourceSize: answer(() => ({})),
  SAL_needGetResourceSize: answer(() => false),
  /** The host gets all values as one list. */
  SAL_log: (...values: unknown[]): void => host.SAL_log(values),
  SAL_alert: forward('SAL_alert'),
  SAL_setVisibleChangeListener: forward('SAL_setVisibleChangeListener'),

  SAL_openWebView: forward('SAL_openWebView'),
  SAL_share: forward('SAL_share'),
  SAL_openShareMenu: forward('SAL_openShareMenu'),
  SAL_showADVideo: forward('SAL_showADVideo'),
  SAL_sendMessage: forward('SAL_sendMessage'),
};
