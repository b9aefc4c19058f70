import type { HostApi, HostAudio, MaybeElement } from '../../host/HostApi';

export type {
  ActionDescription,
  AnimationPart,
  HostAction,
  HostAudio,
  HostColor,
  HostElement,
  HostFont,
  HostGameInfo,
  HostTouch,
  HostUser,
  MaybeElement,
  PreloadItem,
  ReplyCallback,
  TextStyle,
  TouchCallback,
} from '../../host/HostApi';

/** Texts by key that outlive the run. */
interface KeyedStorage {
  /** Absent texts are "" or nothing. */
  getItem(key: string, callback: (text?: string | null) => void): void;
  /** Throws when the store is full. */
  setItem(key: string, text: string): void;
}

/** Where this player speaks in its own way: some functions say it otherwise, some an app's host may lack. */
interface OwnWay {
  /** Insets come as left, right, top, bottom, as works have them. */
  SAL_ninePartDivide(
    element: MaybeElement,
    insets?: readonly number[] | null,
    width?: number,
    height?: number,
  ): void;
  SAL_openWebView(address: string): void;
  /** The listener set last is the only one; null ends it. */
  SAL_setVisibleChangeListener(listener: ((hidden: boolean) => void) | null): void;
  SAL_wallTime(): number;
  /** What can't be read is absent, and stays as it is: whoever wants to keep something in its place hears that it fails. */
  SAL_getStorage: HostApi['SAL_getStorage'];
  SAL_setStorage: HostApi['SAL_setStorage'];
  SAL_addWheel: Required<HostApi>['SAL_addWheel'];
  SAL_removeWheel: Required<HostApi>['SAL_removeWheel'];
  SAL_addTouchHover: Required<HostApi>['SAL_addTouchHover'];
  SAL_removeTouchHover: Required<HostApi>['SAL_removeTouchHover'];
  readonly SALlocalStorage: KeyedStorage;
}

/** Frees what other screens have preloaded: the host trims idle pictures by itself. */
type Harmful = 'SAL_manualGC';

/** The host as this player sees it. */
interface GameHost extends Omit<HostApi, keyof OwnWay | Harmful | 'SALAudio'>, OwnWay {
  /** 0 music, 1 effects, 2 voices, 3 ambience. */
  SALAudio(kind: number): HostAudio;
}

/** The functions on the global object, as the app has put them there. */
const app = globalThis as unknown as HostApi & { SALlocalStorage?: KeyedStorage };

const plainStorage: KeyedStorage = {
  getItem: (key, callback) => host.SAL_getStorage(key, callback),
  setItem: (key, text) => host.SAL_setStorage(key, text),
};

/** Keys whose texts couldn't be read. */
const unread = new Set<string>();

let visibilityListener: ((hidden: boolean) => void) | null = null;
/** The host that tells of visibility: it adds a listener for good, so it gets one that asks for the present one. */
let listeningThrough: HostApi['SAL_setVisibleChangeListener'] | null = null;

const ownWay: OwnWay = {
  SAL_ninePartDivide(element, insets, width, height) {
    const [left, right, top, bottom] = insets ?? [];
    app.SAL_ninePartDivide(element, insets && [top, bottom, left, right], width, height);
  },
  // Hosts of both players hear a style first; those of this one alone nothing but the address.
  SAL_openWebView: address => app.SAL_openWebView(address, address),
  SAL_setVisibleChangeListener(listener) {
    visibilityListener = listener;
    if (listeningThrough === app.SAL_setVisibleChangeListener) return;
    listeningThrough = app.SAL_setVisibleChangeListener;
    listeningThrough(hidden => visibilityListener?.(hidden));
  },
  SAL_getStorage(key, callback) {
    let isAnswered = false;
    try {
      app.SAL_getStorage(key, text => {
        isAnswered = true;
        unread.delete(key);
        callback(text);
      });
    } catch (error) {
      if (isAnswered) throw error;
      unread.add(key);
      app.SAL_log(`can't read ${key}: ${error}`);
      callback('');
    }
  },
  SAL_setStorage(key, ...text) {
    if (unread.has(key)) throw new Error('what is there could not be read');
    app.SAL_setStorage(key, ...text);
  },
  SAL_wallTime: () => app.SAL_wallTime?.() ?? Date.now(),
  SAL_addWheel: (canvas, callback) => app.SAL_addWheel?.(canvas, callback),
  SAL_removeWheel: (canvas, callback) => app.SAL_removeWheel?.(canvas, callback),
  SAL_addTouchHover: (...listener) => app.SAL_addTouchHover?.(...listener),
  SAL_removeTouchHover: (...listener) => app.SAL_removeTouchHover?.(...listener),
  get SALlocalStorage() {
    return app.SALlocalStorage ?? plainStorage;
  },
};

/**
 * This player's one way to its host: what isn't said in its own way is found on the global object, at each call.
 */
export const host: GameHost = Object.setPrototypeOf(ownWay, globalThis);
