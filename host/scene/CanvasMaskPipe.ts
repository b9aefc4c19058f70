import type { CanvasRenderer, Container, Effect, InstructionPipe, InstructionSet, Sprite } from 'pixi.js';

/** What PixiJS plays back in drawing order: the begin and the end of what lies under a mask. */
interface MaskInstruction {
  readonly renderPipeId: 'alphaMask';
  readonly mask: Effect & { mask?: unknown };
  readonly begins: boolean;
  readonly canBundle: false;
}

type Context = CanvasRenderingContext2D & CanvasRenderer['canvasContext']['activeContext'];

/**
 * Masks by picture for PixiJS's canvas renderer, which passes them by: what is masked goes to a canvas of its own
 * first, is cut out there, and then joins the rest.
 */
export class CanvasMaskPipe implements InstructionPipe<MaskInstruction> {
  /** The contexts that are drawn on again when their masks end. */
  private readonly _below: Context[] = [];
  /** One more canvas for each mask within a mask, and the one where the cutting is done. */
  private readonly _layers: Context[] = [];
  private _cut: Context | null = null;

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
    if (begins) this._begin();
    else this._end(mask.mask as Sprite);
  }

  destroy(): void {
    this._layers.length = 0;
    this._cut = null;
  }

  private _note(mask: Effect, begins: boolean, instructions: InstructionSet): void {
    this._renderer.renderPipes.batch.break(instructions);
    instructions.add({ renderPipeId: 'alphaMask', mask, begins, canBundle: false } as MaskInstruction);
  }

  private _begin(): void {
    const { canvasContext } = this._renderer;
    const below = canvasContext.activeContext as Context;
    const depth = this._below.push(below) - 1;
    this._layers[depth] = this._blank(this._layers[depth], below);
    canvasContext.activeContext = this._layers[depth];
  }

  private _end(mask: Sprite): void {
    const { canvasContext } = this._renderer;
    const below = this._below.pop()!;
    const layer = this._layers[this._below.length];
    const cut = this._blank(this._cut, below);
    this._cut = cut;
    canvasContext.activeContext = cut;
    canvasContext.setContextTransform(mask.groupTransform);
    const { frame, source, orig, trim } = mask.texture;
    const { x, y, width, height } = trim ?? orig;
    // A picture that still loads has none, and lets nothing through.
    if (source.resource) {
      const [left, top] = trim ? [x, y] : [0, 0];
      cut.drawImage(source.resource, frame.x, frame.y, frame.width, frame.height, left, top, width, height);
    }
    cut.setTransform(1, 0, 0, 1, 0, 0);
    cut.globalCompositeOperation = 'source-in';
    cut.drawImage(layer.canvas, 0, 0);
    canvasContext.activeContext = below;
    below.setTransform(1, 0, 0, 1, 0, 0);
    below.globalAlpha = 1;
    below.drawImage(cut.canvas, 0, 0);
  }

  /** An empty canvas of the same size, the former one if it fits. */
  private _blank(former: Context | null | undefined, { canvas: { width, height } }: Context): Context {
    const fits = former && former.canvas.width === width && former.canvas.height === height;
    const context = fits ? former : (this._createCanvas(width, height).getContext('2d') as Context);
    context.globalCompositeOperation = 'source-over';
    context.globalAlpha = 1;
    context.setTransform(1, 0, 0, 1, 0, 0);
    context.clearRect(0, 0, width, height);
    return context;
  }
}
