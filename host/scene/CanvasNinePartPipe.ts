import {
  bgr2rgb,
  CanvasNineSliceSpritePipe,
  type CanvasRenderer,
  canvasUtils,
  multiplyHexColors,
  type NineSliceSprite,
  type Renderer,
} from 'pixi.js';

const WHITE = 0xffffff;
const OPAQUE = 0xff;
/** What rounding leaves of a right angle's cosine. */
const NEARLY_NONE = 1e-6;
/** Pixels along a side in which a turned picture is put together; a larger one is drawn less finely. */
const LARGEST_PIECE = 2048;

/** The three columns or rows of a stretched picture: where they lie in it, and between which edges they're drawn. */
class Strips {
  readonly starts = [0, 0, 0];
  readonly lengths = [0, 0, 0];
  readonly edges = [0, 0, 0, 0];
  private _shrink = 1;

  /** `first` and `last` keep their lengths, times `shrink`; what lies between them fills the rest of `drawn`. */
  place(start: number, length: number, first: number, last: number, drawn: number, shrink: number): void {
    const { starts, lengths, edges } = this;
    const middle = length - first - last;
    this._shrink = shrink;
    starts[0] = start;
    // Without pixels of its own the middle has the one at which the ends meet.
    starts[1] = start + (middle > 0 ? first : Math.min(first, length - 1));
    starts[2] = start + length - last;
    lengths[0] = first;
    lengths[1] = Math.max(middle, 1);
    lengths[2] = last;
    edges[1] = first * shrink;
    edges[2] = drawn - last * shrink;
    edges[3] = drawn;
  }

  /**
   * Moves the joints to the nearest edge of a canvas's pixels; one at an end of the picture is none. What a strip shows
   * grows or shrinks with it, so that nothing else moves.
   */
  join(scale: number, offset: number): void {
    const { starts, lengths, edges, _shrink: shrink } = this;
    const [, first, last, drawn] = edges;
    const [start, middle] = starts;
    const end = starts[2] + lengths[2];
    const stretch = (last - first) / lengths[1];
    const nearest = (edge: number) =>
      Math.min(Math.max((Math.round(edge * scale + offset) - offset) / scale, 0), drawn);
    if (lengths[0]) edges[1] = nearest(first);
    if (lengths[2]) edges[2] = nearest(last);
    if (stretch > 0) {
      starts[1] = Math.max(middle + (edges[1] - first) / stretch, start);
      lengths[1] = Math.min(middle + lengths[1] + (edges[2] - last) / stretch, end) - starts[1];
    }
    lengths[0] = Math.min(edges[1] / shrink, end - start);
    lengths[2] = Math.min((drawn - edges[2]) / shrink, end - start);
    starts[2] = end - lengths[2];
  }
}

/**
 * Stretched pictures for PixiJS's canvas renderer. It lets their parts meet within a pixel, where many browsers draw
 * both edges half transparent: fine lines would run through every box.
 */
export class CanvasNinePartPipe extends CanvasNineSliceSpritePipe {
  private readonly _columns = new Strips();
  private readonly _rows = new Strips();
  /** Pixels of the picture for each of the player's. */
  private _resolution = 1;
  /** Where a turned picture is put together before it's turned. */
  private _piece: CanvasRenderingContext2D | null = null;

  constructor(
    private readonly _flat: CanvasRenderer,
    private readonly _createCanvas: (width: number, height: number) => HTMLCanvasElement,
  ) {
    super(_flat as Renderer);
  }

  override execute(sprite: NineSliceSprite): void {
    const { canvasContext, globalUniforms } = this._flat;
    const { groupColorAlpha: color, texture, width, height } = sprite;
    const { worldColor } = globalUniforms.globalUniformData;
    const tint = bgr2rgb(multiplyHexColors(color & WHITE, worldColor & WHITE));
    const isTinted = tint !== WHITE;
    const picture = (
      isTinted ? canvasUtils.getTintedCanvas({ texture }, tint) : canvasUtils.getCanvasSource(texture)
    ) as CanvasImageSource | null;
    if (!picture || width <= 0 || height <= 0) return;
    this._place(sprite, isTinted);
    this._resolution = texture.source.resolution;

    const context = canvasContext.activeContext as unknown as CanvasRenderingContext2D;
    canvasContext.setContextTransform(sprite.groupTransform);
    canvasContext.setBlendMode(sprite.groupBlendMode);
    context.globalAlpha = ((color >>> 24) / OPAQUE) * ((worldColor >>> 24) / OPAQUE);
    const { a, b, c, d, e, f } = context.getTransform();
    if (isNone(b, c) && a && d) this._draw(picture, context, a, e, d, f);
    else if (isNone(a, d) && b && c) this._draw(picture, context, b, f, c, e);
    else this._drawTurned(picture, context, sprite, Math.hypot(a, b), Math.hypot(c, d));
  }

  private _place(sprite: NineSliceSprite, isTinted: boolean): void {
    const { leftWidth, rightWidth, topHeight, bottomHeight, width, height } = sprite;
    const { frame } = sprite.texture;
    const shrink = Math.min(width / (leftWidth + rightWidth), height / (topHeight + bottomHeight), 1);
    // A tinted picture is a copy of what is shown of it.
    const [x, y] = isTinted ? [0, 0] : [frame.x, frame.y];
    this._columns.place(x, frame.width, leftWidth, rightWidth, width, shrink);
    this._rows.place(y, frame.height, topHeight, bottomHeight, height, shrink);
  }

  /** Scale and offset are those of the canvas along the picture's columns and rows. */
  private _draw(
    picture: CanvasImageSource,
    context: CanvasRenderingContext2D,
    scaleX: number,
    offsetX: number,
    scaleY: number,
    offsetY: number,
  ): void {
    const { _columns: columns, _rows: rows, _resolution: resolution } = this;
    columns.join(scaleX, offsetX);
    rows.join(scaleY, offsetY);
    for (let column = 0; column < 3; column++) {
      const x = columns.edges[column];
      const width = columns.edges[column + 1] - x;
      if (width <= 0) continue;
      for (let row = 0; row < 3; row++) {
        const y = rows.edges[row];
        const height = rows.edges[row + 1] - y;
        if (height <= 0) continue;
        context.drawImage(
          picture,
          columns.starts[column] * resolution,
          rows.starts[row] * resolution,
          columns.lengths[column] * resolution,
          rows.lengths[row] * resolution,
          x,
          y,
          width,
          height,
        );
      }
    }
  }

  /** No joint of a turned picture lies between pixels: it's put together upright, and turned as one. */
  private _drawTurned(
    picture: CanvasImageSource,
    context: CanvasRenderingContext2D,
    { width, height }: NineSliceSprite,
    scaleX: number,
    scaleY: number,
  ): void {
    const across = Math.min(Math.ceil(width * scaleX), LARGEST_PIECE);
    const down = Math.min(Math.ceil(height * scaleY), LARGEST_PIECE);
    if (!across || !down) return;
    const piece = this._emptyPiece(across, down);
    piece.setTransform(across / width, 0, 0, down / height, 0, 0);
    this._draw(picture, piece, across / width, 0, down / height, 0);
    context.drawImage(piece.canvas, 0, 0, across, down, 0, 0, width, height);
  }

  private _emptyPiece(width: number, height: number): CanvasRenderingContext2D {
    const { width: roomX = 0, height: roomY = 0 } = this._piece?.canvas ?? {};
    if (!this._piece || width > roomX || height > roomY) {
      this._piece = this._createCanvas(Math.max(width, roomX), Math.max(height, roomY)).getContext('2d')!;
    }
    this._piece.setTransform(1, 0, 0, 1, 0, 0);
    this._piece.clearRect(0, 0, width, height);
    return this._piece;
  }
}

const isNone = (one: number, other: number) => Math.abs(one) < NEARLY_NONE && Math.abs(other) < NEARLY_NONE;
