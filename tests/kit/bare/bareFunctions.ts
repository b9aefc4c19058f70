import { createCanvas } from '@napi-rs/canvas';
import type { BareElement, Listener } from './BareElement';
import type { BareHost, BareRequest } from './BareHost';
import { runBareAction } from './bareActions';

type Maybe<T> = T | null | undefined;
type Callback = Maybe<() => void>;
type Reply = (status: number, data?: unknown) => void;
type Element = Maybe<BareElement>;

/** Milliseconds that every sound plays. */
const SOUND = 500;
const DONE = 200;
const UNREACHED = -1;
/** What a log tells of an error that was caught may stand right behind other words, or lack its name. */
const MISSING = /(Type|Reference)Error\b|is not (a function|defined)/;

const TOUCHES = {
  Click: 'click',
  TouchDown: 'down',
  TouchUp: 'up',
  TouchMove: 'move',
  TouchCancel: 'cancel',
  TouchEnter: 'enter',
};

/** Each function names the values that it hears; no player may count on more. */
export const bareFunctions = (host: BareHost) => ({
  // The canvas
  SAL_getCanvas(_id: string, _isFull: boolean, width: number, height: number) {
    const canvas = host.make('canvas', { width, height });
    host.canvases.push(canvas);
    return canvas;
  },
  SAL_setFPS(_canvas: Element, rate: number) {
    host.isResting = rate === 0;
  },
  SAL_globalUpdate(_canvas: Element, callback: Callback) {
    host.onFrame = callback ?? null;
  },

  // New elements and values
  SALContainer: (width: number, height: number) =>
    host.make('container', { width: width || 0, height: height || 0 }),
  SALShowContainer: (width: number, height: number) => host.make('fixed-area container', { width, height }),
  SALSprite(url: string, onLoaded: Callback, onFailed: Callback, _revert: boolean) {
    const picture = host.make('picture', {
      onLoaded: onLoaded ?? undefined,
      onFailed: onFailed ?? undefined,
    });
    show(host, picture, url);
    return picture;
  },
  SALButton(
    url: string,
    _pressed: string,
    caption: string,
    onLoaded: Callback,
    onFailed: Callback,
    _hasFont: boolean,
  ) {
    const button = host.make('button', { onLoaded: onLoaded ?? undefined, onFailed: onFailed ?? undefined });
    button.add(host.make('text', { content: caption }));
    show(host, button, url);
    return button;
  },
  SALText(text: string, onReady: Callback, _hasFont: boolean) {
    const element = host.make('text', { content: String(text ?? '') });
    host.reply(onReady);
    return element;
  },
  SALGraphic: (type: number, geometry: number[], _color: unknown) => shape(host, type, geometry),
  SALColor: (red: number, green: number, blue: number, alpha: number) =>
    Object.freeze([red, green, blue, alpha]),
  SALAnimation(frames: string, onLoaded: Callback, _onFailed: Callback) {
    const { width, height } = JSON.parse(frames);
    host.reply(onLoaded);
    return host.make('animation', { width, height });
  },
  SALWeather: (_url: string) => host.make('weather'),
  SAL_setBitmapFont(_canvas: Element, _letters: unknown, _urls: string[], onLoaded: Callback, _all: boolean) {
    host.reply(onLoaded);
    return Object.freeze({});
  },

  // The tree
  SAL_addElement(parent: Element, element: Element) {
    if (!parent?.holdsOthers || !element?.kind) return;
    if (element.parent && element.parent !== parent)
      host.refuse('SAL_addElement of what still lies elsewhere');
    parent.add(element);
  },
  SAL_removeElement(parent: Element, element: Element) {
    if (element?.kind) parent?.remove(element);
  },
  SAL_setElementIndex(parent: Element, element: Element, index: number) {
    if (parent && element?.parent === parent) parent.add(element, index);
  },
  SAL_getElementCount: (parent: Element) => parent?.children?.length ?? 0,
  SAL_destroyElement(element: Element) {
    if (element?.kind) element.destroy();
  },

  // Properties
  SAL_setPosition: (element: Element, x: number, y: number) => change(element, { x, y }),
  SAL_setContainerOffset: (element: Element, x: number, y: number) => change(element, { offset: { x, y } }),
  SAL_setElementSize: (element: Element, width: number, height: number) => change(element, { width, height }),
  SAL_setElementScale: (element: Element, x: number, y: number) => change(element, { scale: { x, y } }),
  SAL_setElementOpacity: (element: Element, opacity: number) => change(element, { opacity }),
  SAL_setRotate(_element: Element, _angle: number, _x: number, _y: number) {},
  SAL_setElementAnchor: (element: Element, x: number, y: number) => change(element, { anchor: { x, y } }),
  SAL_setElementVisible: (element: Element, isVisible: boolean) => change(element, { isVisible }),
  SAL_setElementMirrorType(_element: Element, _kind: number) {},
  SAL_setElementClip: (element: Element, width: number, height: number, _x: number, _y: number) =>
    change(element, { clip: { width, height } }),
  SAL_ninePartDivide: (element: Element, insets: Maybe<number[]>, width: number, height: number) =>
    change(element, { stretch: insets ? { width, height } : null }),
  SAL_setMask(_element: Element, _mask: unknown, _material: unknown, onDone: Callback) {
    host.reply(onDone);
  },
  SAL_setElementMouseEnable: (element: Element, takesTouch: boolean) => change(element, { takesTouch }),
  SAL_setElementBlockTouch: (element: Element, blocksTouch: boolean) => change(element, { blocksTouch }),
  SAL_resetElement(element: Element, content: unknown) {
    if (element?.kind === 'picture') show(host, element, content as string);
    if (element?.kind === 'text') element.content = String(content ?? '');
    if (element?.kind === 'button') {
      const [url, , caption] = content as string[];
      change(captionOf(element), { content: caption });
      show(host, element, url);
    }
  },
  SAL_setTransparencyFiltering(_element: Element, _option: unknown) {},
  SAL_setAnimationPlay(_element: Element, _isPlaying: boolean) {},

  // Questions
  SAL_getElementPosX: (element: Element) => element?.x ?? -1,
  SAL_getElementPosY: (element: Element) => element?.y ?? -1,
  SAL_getElementWidth: (element: Element) => element?.size?.width ?? -1,
  SAL_getElementHeight: (element: Element) => element?.size?.height ?? -1,
  SAL_getElementCurWidth: (element: Element) => (element?.size ? element.size.width * element.scale.x : -1),
  SAL_getElementCurHeight: (element: Element) => (element?.size ? element.size.height * element.scale.y : -1),

  // Text
  SAL_setTextColor(_element: Element, _color: unknown) {},
  SAL_setTextFont(_element: Element, _font: unknown) {},
  SAL_setTextFontSize(element: Element, size: number, lineHeight: number, _spacing: number) {
    change(captionOf(element), { font: { size, lineHeight: lineHeight || 0 } });
  },
  SAL_setTextStyle(_element: Element, _style: unknown) {},
  SAL_getTextSize(element: Element) {
    const text = captionOf(element);
    const { width, height } = text?.kind === 'text' ? text.textSize : { width: 0, height: 0 };
    return [width, height];
  },

  // Actions
  SALAction: (description: object) => Object.freeze({ ...description }),
  SAL_runAction(element: Element, action: never, onDone: Callback) {
    if (element?.kind) runBareAction(host, element, action, onDone);
  },
  SAL_stopElementAction: (element: Element) => change(element, { actions: [] }),

  // Touch
  ...Object.fromEntries(
    Object.entries(TOUCHES).flatMap(([name, kind]) => [
      [
        `SAL_add${name}`,
        (element: Element, callback: Listener['callback'], parameter: unknown, caller: unknown) => {
          element?.listeners?.push({ kind, callback, parameter, caller: caller ?? null });
        },
      ],
      [
        `SAL_remove${name}`,
        (element: Element, callback: Listener['callback'], caller: unknown) => {
          const isOther = (each: Listener) =>
            each.kind !== kind || each.callback !== callback || each.caller !== (caller ?? null);
          if (element?.kind) element.listeners = element.listeners.filter(isOther);
        },
      ],
    ]),
  ),

  // Timers
  SAL_setTimeout: (callback: Callback, delay: number) => host.clock.setTimeout(callback ?? (() => {}), delay),
  SAL_setInterval: (callback: Callback, period: number) =>
    host.clock.setInterval(callback ?? (() => {}), period),
  SAL_clearTimeout: (id: number) => host.clock.clear(id),
  SAL_clearInterval: (id: number) => host.clock.clear(id),

  // Storage
  SAL_setStorage(key: string, text: string, callback: Callback) {
    host.store.set(key, text);
    host.reply(callback);
  },
  SAL_getStorage(key: string, callback: (text?: string) => void) {
    host.reply(() => callback(host.store.get(key)));
  },
  SAL_removeStorage(key: string, callback: Callback) {
    host.store.delete(key);
    host.reply(callback);
  },
  SAL_clearStorage(callback: Callback) {
    host.store.clear();
    host.reply(callback);
  },
  SAL_getStorageInfo(callback: (keys: string[]) => void) {
    host.reply(() => callback([...host.store.keys()]));
  },

  // Requests; the form is the body, whatever the method
  SAL_request(
    url: string,
    method: string,
    type: string,
    callback: Maybe<Reply>,
    form: unknown,
    headers: Maybe<Record<string, string>>,
    _save: boolean,
  ) {
    exchange(host, { url, ...encoded(form, headers ?? {}), method }, type, callback);
  },
  SAL_uploadImage(url: string, form: object, image: string, callback: Maybe<Reply>) {
    const { headers, body } = encoded({ ...form, file: image }, {});
    exchange(host, { url, method: 'post', headers, body }, 'json', callback);
  },

  // Sound and video
  SALAudio: (_flag: boolean) => Object.freeze({}),
  SAL_playAudio(
    _channel: unknown,
    url: string,
    _volume: number,
    isLoop: boolean,
    onStart: Callback,
    onEnd: Callback,
  ) {
    if (!url) return;
    host.reply(onStart);
    if (!isLoop && onEnd) host.clock.setTimeout(onEnd, SOUND);
  },
  SAL_pauseAudio(_channel: unknown) {},
  SAL_resumeAudio(_channel: unknown) {},
  SAL_stopAudio(_channel: unknown) {},
  SAL_setAudioVolume(_channel: unknown, _volume: number) {},
  SALVideo: () => host.make('video'),
  SAL_playVideo(_video: Element, _url: string) {},
  SAL_VideoFinish: (_video: Element) => true,

  // Preloading
  SAL_preload(
    _canvas: Element,
    urls: string[],
    callback: Maybe<(part: number, item?: object) => void>,
    _remain: number,
  ) {
    host.preload(urls, callback);
  },
  SAL_manualGC(_canvas: Element, _channel: number) {},

  SAL_getCapture: (_elements: unknown, width: number, height: number, _id: number) =>
    width && height ? createCanvas(width, height).toDataURL() : '',

  // The app
  SAL_log(line: unknown) {
    const text = String(line);
    host.log.push(text);
    // The player has caught what this host, or its language, hasn't got.
    if (MISSING.test(text)) host.misuses.push(new Error(text));
  },
  SAL_alert(_text: string) {},
  SAL_setVisibleChangeListener(_callback: (isHidden: boolean) => void) {},
  SAL_openWebView(_style: unknown, _value: unknown, _callback: unknown) {},
  SAL_share(_title: string, _url: string, _onSuccess: unknown, _onFail: unknown) {},
  SAL_openShareMenu(_title: string, _url: string, _onSuccess: unknown, _onFail: unknown) {},
  SAL_showADVideo(onReward: Reply, _onFail: Reply, _mark: unknown) {
    const requestCode = host.clock.setTimeout(() => onReward(DONE, { requestCode }), SOUND);
    return requestCode;
  },
  SAL_sendMessage(_message: string, callback: Maybe<Reply>) {
    host.reply(callback && (() => callback(0)));
  },
});

/** What isn't an element is accepted and ignored, as shapes that players make up themselves are. */
function change(element: Element, values: Partial<BareElement>): void {
  if (element?.kind) Object.assign(element, values);
}

/** What stands on a button; anything else is its own text. */
const captionOf = (element: Element) => (element?.kind === 'button' ? element.children[0] : element);

/** A picture that's lost leaves the element empty. */
function show(host: BareHost, element: BareElement, url: Maybe<string>): void {
  element.content = url ?? '';
  if (!url) {
    element.own = { width: 0, height: 0 };
    return;
  }
  const size = host.measure(url);
  host.reply(() => {
    if (element.isDestroyed) return;
    if (element.content === url) element.own = size ?? { width: 0, height: 0 };
    if (size) element.onLoaded?.();
    else element.onFailed?.();
  });
}

/** A shape covers what its numbers span. */
function shape(host: BareHost, type: number, geometry: number[]): BareElement | undefined {
  const [x, y, width, height] = geometry;
  const count = geometry.length;
  const isWhole = [count >= 4, count === 6, count >= 3, count % 2 === 0, count >= 4][type];
  if (!isWhole) return undefined;
  if (type === 0 || type === 4) return host.make('shape', { own: { width: x + width, height: y + height } });
  if (type === 2) return host.make('shape', { own: { width: x + width, height: y + width } });
  const along = (at: number) => Math.max(...geometry.filter((_, place) => place % 2 === at));
  return host.make('shape', { own: { width: along(0), height: along(1) } });
}

/** The fields of a form as its content type says. */
export function encoded(form: unknown, headers: Record<string, string>) {
  if (!form) return { headers: { ...headers } };
  const type = headers['Content-Type'] ?? 'application/x-www-form-urlencoded';
  const body =
    typeof form === 'string'
      ? form
      : type.includes('json')
        ? JSON.stringify(form)
        : new URLSearchParams(form as Record<string, string>).toString();
  return { headers: { ...headers, 'Content-Type': type }, body };
}

export function exchange(host: BareHost, request: BareRequest, type: string, callback: Maybe<Reply>): void {
  const answer = host.ask(request);
  host.reply(() => {
    if (answer === 0) callback?.(UNREACHED);
    else if (typeof answer === 'number') callback?.(answer);
    else callback?.(DONE, decoded(host, answer, type));
  });
}

/** Records and bytes are the script's own, as every value that it gets from an app. */
function decoded({ scope }: BareHost, answer: string | Uint8Array, type: string): unknown {
  const bytes = Buffer.from(answer);
  if (type !== 'arraybuffer') return type === 'json' ? scope.JSON.parse(String(bytes)) : String(bytes);
  const own = new scope.Uint8Array(bytes.length);
  own.set(bytes);
  return own.buffer;
}
