import type { Host } from '../Host';
import type { AnimationPart } from '../HostApi';
import { ParentElement } from './Element';
import { SpriteElement } from './SpriteElement';

interface AnimationDescription {
  width: number;
  height: number;
  /** 0 plays once, 1 repeats. */
  loop: number;
  /** One entry for each drawn frame; an empty one shows nothing. */
  frames?: (AnimationPart[] | null)[];
}

const ONCE = 0;

/** Plays a list of frames, each put together from pictures. */
export class AnimationElement extends ParentElement {
  override readonly kind = 'animation';
  playing = true;
  private readonly _width: number;
  private readonly _height: number;
  private readonly _frames: (AnimationPart[] | null)[];
  private readonly _urls: string[];
  private readonly _kept: string[] = [];
  private _playType: number;
  private _at = 0;

  /** The description comes as JSON text; the callbacks when all pictures are there, or one failed. */
  constructor(
    private readonly _host: Host,
    description: string,
    onLoaded?: (() => void) | null,
    onFailed?: (() => void) | null,
  ) {
    super();
    const { width = 0, height = 0, loop = ONCE, frames } = parse(description, _host);
    this._width = width;
    this._height = height;
    this._playType = loop;
    this._frames = frames ?? [];
    for (const parts of this._frames) parts?.sort((a, b) => (a.depth ?? 0) - (b.depth ?? 0));
    const urls = this._frames.flatMap(parts => parts ?? []).map(part => part.picPath);
    this._urls = [...new Set(urls)].filter(url => url);
    _host.moving.add(this);
    this._load(onLoaded, onFailed);
    this._show();
  }

  override get width(): number {
    return this._width;
  }

  override get height(): number {
    return this._height;
  }

  setSize(_width: number, _height: number): void {}

  /** A record with the new play type; an animation that has ended begins again when it's to repeat. */
  override reset(content: unknown): void {
    const { playType } = (content ?? {}) as { playType?: number };
    if (typeof playType === 'number') this._playType = playType;
  }

  /** Goes on by one frame. */
  step(): void {
    if (!this.playing || this._frames.length === 0) return;
    if (this._at + 1 < this._frames.length) this._at++;
    else if (this._playType === ONCE) return;
    else this._at = 0;
    this._show();
  }

  protected override _free(): void {
    this._host.moving.delete(this);
    super._free();
    for (const url of this._kept) this._host.pictures.release(url);
  }

  private async _load(onLoaded?: (() => void) | null, onFailed?: (() => void) | null): Promise<void> {
    const { pictures, machine } = this._host;
    const results = await Promise.allSettled(
      this._urls.map(url =>
        pictures.load(url).then(() => {
          if (this.destroyed) return;
          pictures.keep(url);
          this._kept.push(url);
        }),
      ),
    );
    if (this.destroyed) return;
    const failure = results.find(result => result.status === 'rejected');
    if (failure) machine.log(`an animation lacks a picture: ${failure.reason}`);
    this._show();
    if (failure) onFailed?.();
    else onLoaded?.();
  }

  private _show(): void {
    const parts = this._frames[this._at] ?? [];
    for (const [place, part] of parts.entries()) this._showPart(place, part);
    for (let place = parts.length; place < this.children.length; place++)
      this.children[place].setVisible(false);
  }

  private _showPart(place: number, part: AnimationPart): void {
    if (place === this.children.length) this.add(new SpriteElement(this._host));
    const sprite = this.children[place] as SpriteElement;
    sprite.show(part.picPath);
    sprite.divide(part.width > 0 && part.height > 0 ? [0, 0, 0, 0] : null, part.width, part.height);
    sprite.setVisible(true);
    sprite.setOpacity(part.opacity);
    sprite.setMirror(part.mirrorType);
    sprite.setScale(part.zoomX, part.zoomY);
    sprite.setRotation(part.rotate, 0, 0);
    sprite.setPosition(part.posX, part.posY);
  }
}

function parse(description: string, { machine }: Host): Partial<AnimationDescription> {
  try {
    return JSON.parse(description) ?? {};
  } catch (error) {
    machine.log(`an animation can't be read: ${error}`);
    return {};
  }
}
