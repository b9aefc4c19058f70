import { NineSliceSprite, Rectangle, Sprite, Texture } from 'pixi.js';
import type { Host } from '../Host';
import { LeafElement } from './LeafElement';

type Callback = (() => void) | null | undefined;

/** A picture drawn in another size than its own. */
interface Stretch {
  /** The corners and edges that keep their thickness, in the picture's pixels. */
  readonly top: number;
  readonly bottom: number;
  readonly left: number;
  readonly right: number;
  /** 0 for the picture's own. */
  readonly width: number;
  readonly height: number;
  /** A size that was set alone holds for one address; insets hold until they're taken away. */
  readonly once: boolean;
}

/** A picture by address, or one rectangle of it, stretched if need be. */
export class SpriteElement extends LeafElement<Sprite | NineSliceSprite> {
  override readonly kind = 'picture';
  /** Touches on transparent pixels go through to what lies below. */
  onlyOpaque = false;

  /** The address asked for last, and the one that is shown. */
  private _wanted = '';
  private _shown = '';
  private _picture: Texture | null = null;
  /** What is drawn: the picture itself, or a part of it that is this element's own. */
  private _texture = Texture.EMPTY;
  private _isCut = false;
  private _clip: Rectangle | null = null;
  private _stretch: Stretch | null = null;
  /** A box in one colour, cut out by the picture in place of which it's drawn. */
  private _ink: Sprite | null = null;

  constructor(
    private readonly _host: Pick<Host, 'pictures' | 'machine'>,
    private readonly _onLoaded?: Callback,
    private readonly _onFailed?: Callback,
  ) {
    super(new Sprite());
  }

  /** The address of the picture on show; empty while there is none. */
  get url(): string {
    return this._shown;
  }

  /** Nothing measures 0 by 0, whatever size it's to be stretched to. */
  get width(): number {
    return this._picture ? this._stretch?.width || this._ownWidth : 0;
  }

  get height(): number {
    return this._picture ? this._stretch?.height || this._ownHeight : 0;
  }

  /**
   * Shows the picture of an address. The former one stays until the new one is there; a held one is shown at once.
   * Each address is answered by one callback, after this call has returned, also when another one followed it.
   */
  override reset(content: unknown): void {
    const url = typeof content === 'string' ? content : '';
    this._wanted = url;
    if (this._stretch?.once) this._stretch = null;
    const { pictures, machine } = this._host;
    if (!url || pictures.peek(url)) this.show(url);
    if (!url) return;
    pictures.load(url).then(
      () => {
        if (this.destroyed) return;
        if (this._wanted === url) this.show(url);
        this._onLoaded?.();
      },
      error => {
        machine.log(
          `picture ${url.slice(0, 200)} can't be shown: ${error instanceof Error ? error.message : error}`,
        );
        if (this.destroyed) return;
        if (this._wanted === url) this.show('');
        this._onFailed?.();
      },
    );
  }

  /** Shows only a rectangle of the picture, in the picture's own pixels. */
  clip(x: number, y: number, width: number, height: number): void {
    this._clip = new Rectangle(x, y, Math.max(width, 0), Math.max(height, 0));
    this._renew();
  }

  /** Stretches the picture to a size, its corners as they are; without insets it has its own size again. */
  divide(insets: readonly number[] | null | undefined, width = 0, height = 0): void {
    if (insets) {
      const [top = 0, bottom = 0, left = 0, right = 0] = insets;
      this._stretch = { top, bottom, left, right, width, height, once: false };
    } else {
      this._stretch = null;
    }
    this._draw();
  }

  setSize(width: number, height: number): void {
    const { top = 0, bottom = 0, left = 0, right = 0, once = true } = this._stretch ?? {};
    this._stretch = { top, bottom, left, right, width: width || 0, height: height || 0, once };
    this._draw();
  }

  /** Whether the picture has any colour at a point, given in the element's own pixels. */
  isOpaqueAt(x: number, y: number): boolean {
    const { source, frame, orig, trim } = this._texture;
    if (!this._picture) return false;
    const pixel = this._host.machine.createCanvas(1, 1).getContext('2d')!;
    const left = frame.x + (x / this.width) * orig.width - (trim?.x ?? 0);
    const top = frame.y + (y / this.height) * orig.height - (trim?.y ?? 0);
    const [column, row] = [left, top].map(at => Math.floor(at * source.resolution));
    pixel.drawImage(source.resource, column, row, 1, 1, 0, 0, 1, 1);
    return pixel.getImageData(0, 0, 1, 1).data[3] > 0;
  }

  /** Fills the shape of the picture with one colour; 0xffffff is white. Without one it has its own colours again. */
  setInk(color: number | null): void {
    if (color === null && !this._ink) return;
    this._ink?.destroy();
    this._ink = null;
    this._leaf.renderable = true;
    if (color !== null) {
      this._ink = this._mount().addChild(new Sprite({ texture: Texture.WHITE, tint: color }));
    }
    this._draw();
  }

  protected override _place(): void {
    super._place();
    this._ink?.setSize(this.width, this.height);
  }

  protected override _free(): void {
    this._ink?.destroy();
    this._wanted = '';
    super._free();
    if (this._isCut) this._texture.destroy();
    this._host.pictures.release(this._shown);
  }

  private get _ownWidth(): number {
    return this._clip ? this._clip.width : this._picture!.width;
  }

  private get _ownHeight(): number {
    return this._clip ? this._clip.height : this._picture!.height;
  }

  /** Shows a held picture at once, or nothing; no callback comes. */
  show(url: string): void {
    const picture = this._host.pictures.peek(url) ?? null;
    if (picture === this._picture && url === this._shown) {
      this._draw();
      return;
    }
    const former = this._shown;
    // What isn't held can't be released later, either.
    this._shown = picture ? url : '';
    this._picture = picture;
    this._host.pictures.keep(url);
    this._renew();
    this._host.pictures.release(former);
  }

  /** Takes the texture anew, after the picture or its rectangle has changed. */
  private _renew(): void {
    const former = this._texture;
    const wasCut = this._isCut;
    this._texture = this._cut();
    this._draw();
    if (wasCut) former.destroy();
  }

  /** Brings what PixiJS draws in line with texture and stretching. */
  private _draw(): void {
    const texture = this._texture;
    const stretch = texture === Texture.EMPTY ? null : this._stretch;
    if (!stretch === this._leaf instanceof NineSliceSprite) {
      this._exchange(stretch ? new NineSliceSprite({ texture }) : new Sprite(texture));
    }
    const leaf = this._leaf;
    leaf.texture = texture;
    if (stretch && leaf instanceof NineSliceSprite) {
      leaf.leftWidth = stretch.left;
      leaf.rightWidth = stretch.right;
      leaf.topHeight = stretch.top;
      leaf.bottomHeight = stretch.bottom;
      leaf.setSize(this.width, this.height);
    }
    if (this._ink) this._ink.setMask({ mask: leaf, channel: 'alpha' });
    this._place();
  }

  /** The texture to draw: the picture, or as much of the rectangle as the picture covers. */
  private _cut(): Texture {
    const picture = this._picture;
    const clip = this._clip;
    this._isCut = false;
    if (!picture) return Texture.EMPTY;
    if (!clip) return picture;
    const frame = clip.clone().fit(picture.frame);
    if (frame.width <= 0 || frame.height <= 0) return Texture.EMPTY;
    this._isCut = true;
    const whole = frame.width === clip.width && frame.height === clip.height;
    return new Texture({
      source: picture.source,
      frame,
      orig: new Rectangle(0, 0, clip.width, clip.height),
      trim: whole ? undefined : new Rectangle(frame.x - clip.x, frame.y - clip.y, frame.width, frame.height),
    });
  }
}
