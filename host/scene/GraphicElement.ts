import { Graphics } from 'pixi.js';
import type { HostColor } from '../HostApi';
import { LeafElement } from './LeafElement';

const DEGREES = Math.PI / 180;

/** Pixels; players can't choose it. */
const LINE_WIDTH = 2;

/** How a list of numbers becomes a shape. */
interface Shape {
  /** Whether the list holds the right amount of numbers. */
  fits(count: number): boolean;
  draw(graphics: Graphics, numbers: readonly number[]): void;
  /** A line instead of an area. */
  readonly open?: boolean;
}

/** By type, as players name it. */
const SHAPES: readonly Shape[] = [
  { fits: count => count >= 4, draw: rectangle },
  { fits: count => count === 6, draw: (graphics, numbers) => graphics.poly([...numbers]) },
  { fits: count => count >= 3, draw: sector },
  {
    fits: count => count >= 4 && count % 2 === 0,
    draw: (graphics, numbers) => graphics.poly([...numbers], false),
    open: true,
  },
  {
    fits: count => count >= 4,
    draw: (graphics, [x, y, width, height, radius = 0]) => graphics.roundRect(x, y, width, height, radius),
  },
];

/** A shape in one colour: rectangle, triangle, disc or sector, line, or rounded rectangle. */
export class GraphicElement extends LeafElement<Graphics> {
  override readonly kind = 'graphic';
  private _width = 0;
  private _height = 0;

  /** Nothing when the type is unknown or the list doesn't fit it. */
  static make(type: number, numbers: readonly number[], color: HostColor): GraphicElement | undefined {
    const shape = SHAPES[type];
    if (!shape || !Array.isArray(numbers) || !shape.fits(numbers.length)) return undefined;
    return new GraphicElement(shape, numbers, color);
  }

  private constructor(
    private readonly _shape: Shape,
    private readonly _numbers: readonly number[],
    color: HostColor,
  ) {
    super(new Graphics());
    this._paint(color);
  }

  /** To the farthest edges, counted from the origin: a shape carries its place within its own numbers. */
  get width(): number {
    return this._width;
  }

  get height(): number {
    return this._height;
  }

  /** Shapes keep the size they were made with. */
  setSize(_width: number, _height: number): void {}

  /** Takes another colour; anything else is passed by. */
  override reset(content: unknown): void {
    if (isColor(content)) this._paint(content);
  }

  // Boxes may keep a picture of their shapes.

  override setOpacity(opacity: number): void {
    super.setOpacity(opacity);
    this.parent?.forgetPicture();
  }

  override setVisible(visible: boolean): void {
    super.setVisible(visible);
    this.parent?.forgetPicture();
  }

  override setTint(tint: number): void {
    super.setTint(tint);
    this.parent?.forgetPicture();
  }

  private _paint({ red, green, blue, alpha }: HostColor): void {
    const graphics = this._leaf.clear();
    const style = { color: (red << 16) | (green << 8) | blue, alpha: alpha / 255 };
    this._shape.draw(graphics, this._numbers);
    if (this._shape.open) graphics.stroke({ ...style, width: LINE_WIDTH });
    else graphics.fill(style);
    const { maxX, maxY } = graphics.context.bounds;
    this._width = Math.max(maxX, 0);
    this._height = Math.max(maxY, 0);
    this._place();
  }
}

function isColor(content: unknown): content is HostColor {
  return typeof (content as Partial<HostColor> | null)?.red === 'number';
}

/** Turned about its centre by an optional fifth number, in degrees. */
function rectangle(graphics: Graphics, [x, y, width, height, angle = 0]: readonly number[]): void {
  if (angle === 0) {
    graphics.rect(x, y, width, height);
    return;
  }
  const cos = Math.cos(angle * DEGREES) / 2;
  const sin = Math.sin(angle * DEGREES) / 2;
  const corner = (right: number, down: number) => [
    x + width / 2 + right * width * cos - down * height * sin,
    y + height / 2 + right * width * sin + down * height * cos,
  ];
  graphics.poly([...corner(-1, -1), ...corner(1, -1), ...corner(1, 1), ...corner(-1, 1)]);
}

/** Angles count as on paper, 90 degrees at the top; the sector runs from the first to the second, either way. */
function sector(graphics: Graphics, [x, y, radius, start = 0, end = 360]: readonly number[]): void {
  if (Math.abs(end - start) >= 360) {
    graphics.circle(x, y, radius);
    return;
  }
  graphics
    .moveTo(x, y)
    .arc(x, y, radius, -start * DEGREES, -end * DEGREES, end > start)
    .closePath();
}
