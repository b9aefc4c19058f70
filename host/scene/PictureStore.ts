import { ImageSource, Rectangle, Texture } from 'pixi.js';
import type { Machine, PictureSource } from '../Machine';
import { decodeDataUrl } from '../net/dataUrl';

/** Bytes of decoded pictures that may lie ready without being shown. */
const IDLE_LIMIT = 192 * 1024 * 1024;

interface Picture {
  readonly texture: Texture;
  readonly bytes: number;
  /** How many elements show it. */
  uses: number;
}

/**
 * The pictures that the host holds, by address: each is fetched and decoded once. Those that nobody shows stay
 * ready up to a limit, the latest ones longest.
 */
export class PictureStore {
  /** In the order of their last use. */
  private readonly _pictures = new Map<string, Picture>();
  private readonly _loading = new Map<string, Promise<Texture>>();
  private _idleBytes = 0;

  constructor(
    private readonly _machine: Pick<
      Machine,
      'network' | 'decodePicture' | 'createCanvas' | 'webgl' | 'density'
    >,
  ) {}

  /** The picture when it's held already. */
  peek(url: string): Texture | undefined {
    return this._pictures.get(url)?.texture;
  }

  /**
   * Fetches and decodes a picture; rejects with a readable reason. A sheet of many small ones stays as it was made: else
   * each would have a trace of its neighbours.
   */
  load(url: string, isSheet = false): Promise<Texture> {
    const held = this._pictures.get(url);
    if (held) {
      this._pictures.delete(url);
      this._pictures.set(url, held);
      return Promise.resolve(held.texture);
    }
    let loading = this._loading.get(url);
    if (!loading) {
      loading = this._fetch(url, isSheet).finally(() => this._loading.delete(url));
      this._loading.set(url, loading);
      // Those who wait for the picture are about to show it: until they have been told, it isn't idle.
      const told = () => queueMicrotask(() => this.release(url));
      loading.then(told, () => {});
    }
    return loading;
  }

  /** Keeps a held picture for as long as it's shown; every call wants a `release`. */
  keep(url: string): void {
    const picture = this._pictures.get(url);
    if (picture && picture.uses++ === 0) this._idleBytes -= picture.bytes;
  }

  release(url: string): void {
    const picture = this._pictures.get(url);
    if (!picture || picture.uses === 0) return;
    if (--picture.uses > 0) return;
    this._idleBytes += picture.bytes;
    this._pictures.delete(url);
    this._pictures.set(url, picture);
    this.free(IDLE_LIMIT);
  }

  /** Frees pictures that nobody shows, the oldest first, until no more than this many bytes of them are left. */
  free(limit = 0): void {
    if (this._idleBytes <= limit) return;
    for (const [url, picture] of this._pictures) {
      if (picture.uses > 0) continue;
      this._pictures.delete(url);
      this._idleBytes -= picture.bytes;
      const { resource } = picture.texture.source;
      picture.texture.destroy(true);
      (resource as Partial<ImageBitmap>).close?.();
      if (this._idleBytes <= limit) return;
    }
  }

  private async _fetch(url: string, isSheet: boolean): Promise<Texture> {
    const { bytes, type } = decodeDataUrl(url) ?? (await this._download(url));
    const texture = this._textureOf(await this._machine.decodePicture(bytes, type), isSheet);
    const { pixelWidth, pixelHeight } = texture.source;
    this._pictures.set(url, { texture, bytes: pixelWidth * pixelHeight * 4, uses: 1 });
    return texture;
  }

  /** Without a graphics chip a picture that is stretched costs far more than one that has all pixels of the canvas. */
  private _textureOf(picture: PictureSource, isSheet: boolean): Texture {
    const { webgl, density: resolution } = this._machine;
    if (webgl || resolution === 1 || isSheet)
      return new Texture({ source: new ImageSource({ resource: picture }) });
    const { width, height } = picture;
    const fine = this._machine.createCanvas(Math.ceil(width * resolution), Math.ceil(height * resolution));
    const context = fine.getContext('2d')!;
    context.imageSmoothingQuality = 'high';
    context.drawImage(picture, 0, 0, width * resolution, height * resolution);
    (picture as Partial<ImageBitmap>).close?.();
    const source = new ImageSource({ resource: fine, resolution });
    return new Texture({ source, frame: new Rectangle(0, 0, width, height) });
  }

  private async _download(url: string): Promise<{ bytes: Uint8Array; type?: string }> {
    const headers = { Accept: 'image/*' };
    const reply = await this._machine.network.send({ url, method: 'get', headers, anonymous: true });
    // Pages loaded from files answer with 0.
    if (reply.status !== 0 && (reply.status < 200 || reply.status > 299)) {
      throw new Error(`the server answered ${reply.status}`);
    }
    return { bytes: reply.bytes, type: reply.contentType };
  }
}
