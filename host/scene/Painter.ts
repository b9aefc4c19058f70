// WebGL masks by picture with a filter.
import 'pixi.js/filters';
import {
  CanvasRenderer,
  CanvasSource,
  type Container,
  type Graphics,
  Matrix,
  type Renderer,
  type RenderPipe,
  RenderTexture,
  Sprite,
  Texture,
  Ticker,
  unpremultiplyAlpha,
  ViewContainer,
  WebGLRenderer,
} from 'pixi.js';
import type { Machine } from '../Machine';
import type { GlyphStore } from '../text/GlyphStore';
import { CanvasMaskPipe } from './CanvasMaskPipe';
import { CanvasNinePartPipe } from './CanvasNinePartPipe';

/** What PixiJS calls in a browser at its start; the host needs neither its events nor its accessibility. */
const PLAIN = { skipExtensionImports: true, backgroundAlpha: 0 } as const;

/** Of captures without transparent parts, which then take a tenth of the room in a save. */
const CAPTURE_QUALITY = 0.92;

/** Draws scene graphs on canvases and into captures, with WebGL or without. */
export class Painter {
  /** Draws on any canvas; it's there before the first canvas is asked for when the host was made by `create`. */
  private _flat: CanvasRenderer | null = null;
  /** WebGL belongs to a canvas, so each has a renderer of its own. */
  private readonly _webgl = new Map<HTMLCanvasElement, WebGLRenderer>();
  /** Canvases as PixiJS's canvas renderer knows them again; given bare, each picture would leave one behind. */
  private readonly _targets = new Map<HTMLCanvasElement, Texture>();
  /** Settles when drawing can begin. */
  readonly ready: Promise<void>;

  constructor(
    private readonly _machine: Machine,
    private readonly _glyphs: GlyphStore,
  ) {
    // PixiJS frees unused textures by a clock of its own, which would ask the browser for frames: ours feeds it.
    Ticker.system.autoStart = false;
    Ticker.system.stop();
    this.ready = _machine.webgl ? Promise.resolve() : this._startFlat();
  }

  /** Gets ready to draw on a canvas; pictures drawn before that are left out. */
  open(canvas: HTMLCanvasElement): void {
    const { density: resolution } = this._machine;
    this._targets.set(canvas, new Texture({ source: new CanvasSource({ resource: canvas, resolution }) }));
    if (this._machine.webgl) void this._startWebgl(canvas);
  }

  close(canvas: HTMLCanvasElement): void {
    this._webgl.get(canvas)?.destroy();
    this._webgl.delete(canvas);
    this._targets.get(canvas)?.destroy(true);
    this._targets.delete(canvas);
  }

  draw(root: Container, canvas: HTMLCanvasElement): void {
    const webgl = this._webgl.get(canvas);
    if (webgl) webgl.render({ container: root });
    else this._flat?.render({ container: root, target: this._targets.get(canvas), clear: true });
    Ticker.system.update(this._machine.clock.now());
  }

  /** Draws some parts of a canvas, one above the other, into a picture of another size: a data address. */
  capture(parts: readonly Container[], canvas: HTMLCanvasElement, width: number, height: number): string {
    const renderer: Renderer | null = this._webgl.get(canvas) ?? this._flat;
    if (!renderer) return '';
    // In full size first: shrunk while drawing, small letters would fall apart.
    const target = RenderTexture.create(this._sizeOf(canvas));
    for (const part of parts) drawPart(renderer, part, target);
    const picture = this._machine.createCanvas(width, height);
    const context = picture.getContext('2d')!;
    context.imageSmoothingQuality = 'high';
    this._shrink(renderer, target, context);
    target.destroy(true);
    return isOpaque(context) ? picture.toDataURL('image/jpeg', CAPTURE_QUALITY) : picture.toDataURL();
  }

  destroy(): void {
    for (const canvas of [...this._targets.keys()]) this.close(canvas);
    this._flat?.destroy();
    this._flat = null;
  }

  /** As PixiJS is told it: in the player's pixels, and how many of the canvas each has. */
  private _sizeOf({ width, height }: HTMLCanvasElement) {
    const { density: resolution } = this._machine;
    return { width: width / resolution, height: height / resolution, resolution };
  }

  /** Draws a target into its picture. WebGL halves it first: what comes back from the chip takes its time. */
  private _shrink(renderer: Renderer, whole: Texture, context: CanvasRenderingContext2D): void {
    const { width, height } = context.canvas;
    const { pixelWidth, pixelHeight } = whole.source;
    if (renderer === this._flat || pixelWidth < 2 * width || pixelHeight < 2 * height) {
      context.drawImage(this._read(renderer, whole), 0, 0, width, height);
      return;
    }
    const size = { width: pixelWidth / 2, height: pixelHeight / 2 };
    const half = RenderTexture.create({ width: Math.floor(size.width), height: Math.floor(size.height) });
    // Each pixel is the mean of four.
    const container = new Sprite({ texture: whole, ...size });
    renderer.render({ container, target: half });
    this._shrink(renderer, half, context);
    container.destroy();
    half.destroy(true);
  }

  /** WebGL keeps colours multiplied by their opacity, and PixiJS reads them out as they are. */
  private _read(renderer: Renderer, target: Texture): HTMLCanvasElement {
    if (renderer === this._flat) return renderer.extract.canvas({ target }) as HTMLCanvasElement;
    const { pixels, width, height } = renderer.extract.pixels({ target });
    unpremultiplyAlpha(pixels);
    const canvas = this._machine.createCanvas(width, height);
    canvas.getContext('2d')!.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
    return canvas;
  }

  private async _startFlat(): Promise<void> {
    const renderer = new CanvasRenderer();
    const { _machine: machine } = this;
    await renderer.init({ ...PLAIN, canvas: machine.createCanvas(1, 1), width: 1, height: 1 });
    const pipes = renderer.renderPipes as unknown as Record<string, unknown>;
    forgetDestroyedShapes(renderer);
    const createCanvas = (width: number, height: number) => machine.createCanvas(width, height);
    pipes.alphaMask = new CanvasMaskPipe(renderer, createCanvas);
    pipes.nineSliceSprite = new CanvasNinePartPipe(renderer, createCanvas);
    renderer.runners.prerender.add(this._glyphs);
    this._flat = renderer;
  }

  private async _startWebgl(canvas: HTMLCanvasElement): Promise<void> {
    const renderer = new WebGLRenderer();
    try {
      await renderer.init({ ...PLAIN, canvas, ...this._sizeOf(canvas) });
      passByNothing(renderer);
      renderer.runners.prerender.add(this._glyphs);
      this._webgl.set(canvas, renderer);
    } catch (error) {
      this._machine.log(`WebGL doesn't start, drawing goes on without: ${error}`);
      if (!this._flat) await this._startFlat();
    }
  }
}

/**
 * PixiJS's canvas renderer keeps a list of the shapes it has drawn, and takes only those off it that hold data for
 * this renderer. They hold none: an empty record lets destroyed ones go.
 */
function forgetDestroyedShapes(renderer: CanvasRenderer): void {
  const { graphics: pipe } = renderer.renderPipes as unknown as { graphics: RenderPipe<Graphics> };
  const add = pipe.addRenderable;
  pipe.addRenderable = (shape, instructions) => {
    (shape._gpuData as Record<number, unknown>)[renderer.uid] ??= { destroy() {} };
    add.call(pipe, shape, instructions);
  };
}

/** Told to draw a shape without an area, such as a gauge at 0, PixiJS would draw all that's in its buffer. */
function passByNothing({ geometry }: WebGLRenderer): void {
  const { draw } = geometry;
  geometry.draw = (topology, size, ...rest) =>
    size === 0 ? geometry : draw.call(geometry, topology, size, ...rest);
}

/** Draws one part of a scene where and as it stands in the whole, over what the target shows already. */
function drawPart(renderer: Renderer, part: Container, target: RenderTexture): void {
  const transform = new Matrix();
  let alpha = 1;
  for (let at: Container | null = part; at; at = at.parent) {
    at.updateLocalTransform();
    transform.prepend(at.localTransform);
    alpha *= at.alpha;
    if (!at.visible) return;
  }
  const wasGroup = part.isRenderGroup;
  const ownAlpha = part.alpha;
  part.alpha = alpha;
  forgetPlace(part);
  renderer.render({ container: part, target, transform, clear: false });
  forgetPlace(part);
  // PixiJS makes a group of its own of whatever it's told to draw: one for each part would slow the frames.
  if (!wasGroup) part.disableRenderGroup();
  // What is in it was drawn without its opacity, and takes it up again only when it changes.
  part.alpha = ownAlpha === 0 ? 1 : 0;
  part.alpha = ownAlpha;
}

/**
 * What PixiJS draws by itself it draws at its own corner, and keeps that place from the first drawing on: a picture would
 * be out of place in the capture, or on the scene ever after.
 */
function forgetPlace(part: Container): void {
  if (part instanceof ViewContainer) part.unload();
}

function isOpaque(context: CanvasRenderingContext2D): boolean {
  const { data } = context.getImageData(0, 0, context.canvas.width, context.canvas.height);
  for (let i = 3; i < data.length; i += 4) if (data[i] !== 255) return false;
  return true;
}
