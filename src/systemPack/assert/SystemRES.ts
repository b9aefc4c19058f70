import type { MaybeElement } from '../../../host/HostApi';
import { environment } from '../../engine/config/environment';
import { SceneData } from '../SceneData';
import { SALInterface } from '../sal/SALInterface';
import { AuthorLog } from '../tool/error/AuthorLog';
import { SystemViewStatic } from '../tool/SystemViewStatic';
import { upper } from '../upper';

type ResolveKey = (key: string, size?: unknown, mood?: unknown) => string;
type CheckAddress = (address: string) => boolean;

const always = () => true;

const NOT_HELD = -1;
/** The host keeps what it preloads for as long as there is room. */
const KEEP = 1;

/** The package's way to the work's pictures and sounds: addresses by key, checked, and fetched ahead. */
export class SystemRES {
  private static _instance?: SystemRES;
  private _resolveKey?: ResolveKey;
  private _isSized: CheckAddress = always;
  /** By the addresses of the work's own pictures; see `pixelSizeOf`. */
  private readonly _pixelSizes = new Map<string, number>();
  private _checkAddress?: CheckAddress;
  private _canvas: MaybeElement;

  static get instance(): SystemRES {
    SystemRES._instance ??= new SystemRES();
    return SystemRES._instance;
  }

  /** Of the pictures that it finds those that are `isSized` come in the resolution that the reader has chosen. */
  setGetResourcePathHandler(handler: ResolveKey, isSized: CheckAddress = always): void {
    this._resolveKey = handler;
    this._isSized = isSized;
  }

  setCheckUrlLegalHandler(handler: CheckAddress): void {
    this._checkAddress = handler;
  }

  /** The address of a resource key, empty for one that the work doesn't have. Size and mood are a role picture's. */
  getResoucePath(key: string, size?: unknown, mood?: unknown): string {
    const address = this._resolveKey?.(key, size, mood) ?? '';
    if (address) {
      this._pixelSizes.set(address, this._isSized(address) ? SystemViewStatic.USE_PIX_SCALE : 1);
    }
    return address;
  }

  /**
   * The design pixels that each pixel of a picture fills: authors' numbers are for its full size, whatever resolution
   * the reader has chosen.
   */
  pixelSizeOf(address: string): number {
    return this._pixelSizes.get(address) ?? 1;
  }

  /** Tells the author of a key that the work doesn't have. Addresses are none. */
  tellMissing(key: string): void {
    if (this._resolveKey && !key.includes(':')) AuthorLog.tell(`the work has no picture "${key}"`);
  }

  /**
   * The address, or the empty text when a scene may not load it, of which the preview page tells the author. The
   * package's own pictures aren't asked about: the message itself is made of them.
   */
  checkURLLegal(address: string | null | undefined): string {
    if (!address) return '';
    const isOwn = address.startsWith(environment.pictures);
    if (isOwn || !this._checkAddress || this._checkAddress(address)) return address;
    if (SceneData.isPreview && upper.normalAlert) {
      upper.mainManager?.errAlert(upper.normalAlert, { title: '非法路径', tipText: address });
    }
    return '';
  }

  init(canvas: MaybeElement): void {
    this._canvas = canvas;
  }

  /** How often the host uses a picture; -1 when it doesn't hold it. */
  isLoaded(address: string): number {
    return SALInterface.SAL_getTextureUseage(this._canvas, address) ?? NOT_HELD;
  }

  /** Whether the host can show a picture at once, as far as it knows. */
  isFetched(address: string): boolean {
    return SALInterface.SAL_checkSRCPreloaded(this._canvas, address);
  }

  /** Fetches pictures ahead. Those that the host holds already are taken out of the list; it frees them by itself. */
  loadRES(addresses: string[], callback?: () => void): void {
    const missing = addresses.filter(address => address && this.isLoaded(address) === NOT_HELD);
    addresses.splice(0, addresses.length, ...missing);
    if (addresses.length === 0) {
      callback?.();
      return;
    }
    const onProgress = (progress: number) => {
      if (progress === 1) callback?.();
    };
    SALInterface.SAL_preload(this._canvas, addresses, onProgress, KEEP);
  }
}
