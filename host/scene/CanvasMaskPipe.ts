import {
  type CanvasRenderer,
  type Container,
  type Effect,
  type InstructionPipe,
  type InstructionSet,
  Matrix,
  type Sprite,
} from 'pixi.js';
import { drawFrame } from '../text/drawFrame';

/** What PixiJS plays back in drawing order: the begin and the end of what lies under a mask. */
interface MaskInstruction {
  readonly renderPipeId: 'alphaMask';
  readonly mask: Effect & { mask?: unknown };
  readonly begins: boolean;
  readonly canBundle: false;
}

type Context = CanvasRenderingContext2D & CanvasRenderer['canvasContext']['activeContext'];

/** A canvas of its own for what lies under a mask, just as large as the mask's picture. */
interface Layer {
  readonly context: Context;
  /** Where it lies on the canvas below. */
  x: number;
  y: number;
  /** Takes what is drawn there to its own corner. */
  readonly shift: Matrix;
}

/** What is drawn on again when a mask ends. */
interface Below {
  context: Context;
  shift: Matrix;
}

/**
 * Masks by picture for PixiJS's canvas renderer, which passes them by: what is masked goes to a canvas of its own
 * first, is cut out there, and then joins the rest.
 */
export class CanvasMaskPipe implements InstructionPipe<MaskInstruction> {
  private readonly _below: Below[] = [];
  private _layers = new WeakMap<Effect, Layer>();

  constructor(
    private readonly _renderer: CanvasRenderer,
    private readonly _createCanvas: (width: number, height: number) => HTMLCanvasElement,
  ) {}

  push(mask: Effect, _masked: Container, instructions: InstructionSet): void {
    this._note(mask, true, instructions);
  }

  pop(mask: Effect, _masked: Container, instructions: InstructionSet): void {
    this._note(mask, false, instructions);
  }

  execute({ mask, begins }: MaskInstruction): void {
    if (begins) this._begin(mask);
    else this._end(mask);
  }

  destroy(): void {
    this._layers = new WeakMap();
  }

  private _note(mask: Effect, begins: boolean, instructions: InstructionSet): void {
    this._renderer.renderPipes.batch.break(instructions);
    instructions.add({ renderPipeId: 'alphaMask', mask, begins, canBundle: false } as MaskInstruction);
  }

  private _begin(mask: MaskInstruction['mask']): void {
    const { canvasContext } = this._renderer;
    const context = canvasContext.activeContext as Context;
    const below = { context, shift: canvasContext._projTransform };
    this._below.push(below);
    canvasContext.setContextTransform((mask.mask as Sprite).groupTransform);
    const layer = this._layerFor(mask, context);
    const { x, y, shift } = layer;
    if (below.shift) shift.copyFrom(below.shift);
    else shift.identity();
    // PixiJS counts in the player's pixels, of which the canvas may have several.
    const { activeResolution: density } = canvasContext;
    shift.translate(-x / density, -y / density);
    canvasContext.activeContext = layer.context;
    canvasContext._projTransform = shift;
  }

  private _end(mask: MaskInstruction['mask']): void {
    const { canvasContext } = this._renderer;
    const { context: below, shift } = this._below.pop()!;
    const { context, x, y } = this._layers.get(mask)!;
    const { texture, groupTransform } = mask.mask as Sprite;
    const { frame, source, orig, trim } = texture;
    canvasContext.setContextTransform(groupTransform);
    context.globalAlpha = 1;
    context.globalCompositeOperation = 'destination-in';
    // A picture that still loads has none, and lets nothing through.
    if (source.resource) {
      const { width, height } = trim ?? orig;
      const [left, top] = trim ? [trim.x, trim.y] : [0, 0];
      drawFrame(context, source, frame, left, top, width, height);
    } else clear(context);
    canvasContext.activeContext = below;
    canvasContext._projTransform = shift;
    below.setTransform(1, 0, 0, 1, 0, 0);
    below.globalAlpha = 1;
    below.drawImage(context.canvas, x, y);
  }

  /** An empty canvas that covers what the mask lets through; the one of the last frame, if it fits. */
  private _layerFor(mask: MaskInstruction['mask'], below: Context): Layer {
    const { x, y, width, height } = areaOf(mask.mask as Sprite, below);
    let layer = this._layers.get(mask);
    const canvas = layer?.context.canvas;
    if (!layer || canvas?.width !== width || canvas.height !== height) {
      const context = this._createCanvas(width, height).getContext('2d') as Context;
      layer = { context, x, y, shift: new Matrix() };
      this._layers.set(mask, layer);
    }
    layer.x = x;
    layer.y = y;
    clear(layer.context);
    return layer;
  }
}

function clear(context: Context): void {
  context.globalCompositeOperation = 'source-over';
  context.globalAlpha = 1;
  context.setTransform(1, 0, 0, 1, 0, 0);
  context.clearRect(0, 0, context.canvas.width, context.canvas.height);
}

/** The whole pixels of a canvas on which the mask's picture lies; the canvas has the picture's transform. */
function areaOf({ texture: { orig } }: Sprite, context: Context) {
  const { a, b, c, d, e, f } = context.getTransform();
  const { width: w, height: h } = orig;
  const range = (start: number, first: number, second: number, end: number) => {
    const from = Math.max(Math.floor(start + Math.min(0, first) + Math.min(0, second)), 0);
    const to = Math.min(Math.ceil(start + Math.max(0, first) + Math.max(0, second)), end);
    // A canvas has at least one pixel.
    return [from, Math.max(to - from, 1)];
  };
  const [x, width] = range(e, a * w, c * h, context.canvas.width);
  const [y, height] = range(f, b * w, d * h, context.canvas.height);
  return { x, y, width, height };
}
