import { ImageSource, Sprite, Texture } from 'pixi.js';
import type { Host } from '../Host';
import type { PlayingVideo } from '../Machine';
import { Element } from './Element';

/** A video that plays once, with its sound. It shows nothing before its first picture, and at its end the last one. */
export class VideoElement extends Element {
  override readonly kind = 'video';

  private _playing: PlayingVideo | null = null;
  private _finished = true;
  private _sprite: Sprite | null = null;
  /** Pixels; 0 for the video's own. */
  private _width = 0;
  private _height = 0;

  constructor(private readonly _host: Pick<Host, 'machine'>) {
    super();
  }

  /** Ended or failed, or never played. */
  get finished(): boolean {
    return this._finished;
  }

  get width(): number {
    return this._width || (this._sprite?.texture.width ?? 0);
  }

  get height(): number {
    return this._height || (this._sprite?.texture.height ?? 0);
  }

  setSize(width: number, height: number): void {
    this._width = width || 0;
    this._height = height || 0;
    this._fit();
  }

  /** Plays from the beginning, in place of what played before. */
  play(url: string): void {
    this._stop();
    this._finished = false;
    this._playing = this._host.machine.playVideo({
      url,
      onPicture: source => this._show(source),
      onEnd: failure => {
        if (failure) this._host.machine.log(`video ${url} can't be played: ${failure}`);
        this._finished = true;
        if (!this._sprite) return;
        // The last picture stays on show.
        this._sprite.texture.source.update();
        this._sprite.onRender = null;
      },
    });
  }

  protected override _free(): void {
    this._stop();
  }

  private _show(resource: HTMLVideoElement): void {
    this._clear();
    const { videoWidth: width, videoHeight: height } = resource;
    const source = new ImageSource({ resource, width, height });
    this._sprite = this.view.addChild(new Sprite(new Texture({ source })));
    let isNew = true;
    const hear = () => {
      isNew = true;
      if (!source.destroyed) resource.requestVideoFrameCallback?.(hear);
    };
    hear();
    this._sprite.onRender = () => {
      if (isNew) source.update();
      // Not every browser tells of new pictures: each frame may have one then.
      isNew = !resource.requestVideoFrameCallback;
    };
    this._fit();
  }

  private _fit(): void {
    this._sprite?.setSize(this.width, this.height);
    this._place();
  }

  private _stop(): void {
    this._playing?.stop();
    this._playing = null;
    this._finished = true;
    this._clear();
  }

  private _clear(): void {
    this._sprite?.destroy({ texture: true, textureSource: true });
    this._sprite = null;
  }
}
