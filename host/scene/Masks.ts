import { ImageSource, Sprite, Texture } from 'pixi.js';
import type { Host } from '../Host';
import type { ColorAdjustment, ParaMask, PathMask } from '../HostApi';
import { drawPath } from './drawPath';
import type { Element } from './Element';
import { SpriteElement } from './SpriteElement';

const COLOR_ADJUSTMENT = 19;
const UNCHANGED = 0xffffff;
const DEGREES = Math.PI / 180;

type Material = ColorAdjustment | Record<string, unknown> | null | undefined;

/** Masks and colour adjustments of elements; each one takes the place of the one before. */
export class Masks {
  /** What an element was last told to have, so that a mask that comes late is dropped. */
  private readonly _latest = new WeakMap<Element, object>();

  constructor(private readonly _host: Host) {}

  apply(
    element: Element,
    mask: string | ParaMask | PathMask | null | undefined,
    material: Material,
    onDone?: (() => void) | null,
  ): void {
    const order = {};
    this._latest.set(element, order);
    element.setTint(isAdjustment(material) ? toTint(material) : UNCHANGED);
    if (element instanceof SpriteElement) element.setInk(inkOf(material));
    if (mask && typeof mask === 'string') {
      this._load(element, mask, order, onDone);
      return;
    }
    element.setMask(mask && typeof mask === 'object' ? this._draw(mask) : null);
    if (onDone) queueMicrotask(onDone);
  }

  private _load(element: Element, url: string, order: object, onDone?: (() => void) | null): void {
    const { pictures, machine } = this._host;
    pictures.load(url).then(
      texture => {
        if (element.destroyed || this._latest.get(element) !== order) return;
        const sprite = new Sprite(texture);
        pictures.keep(url);
        sprite.once('destroyed', () => pictures.release(url));
        element.setMask(sprite, true);
        onDone?.();
      },
      error => machine.log(`mask ${url.slice(0, 200)} can't be used: ${error}`),
    );
  }

  /** A mask in the element's own pixels. */
  private _draw(mask: ParaMask | PathMask): Sprite | null {
    const { machine } = this._host;
    const createCanvas = (width: number, height: number) => machine.createCanvas(width, height);
    const canvas =
      mask.type === 'para'
        ? drawPara(mask, createCanvas)
        : mask.type === 'path'
          ? drawPath(mask, createCanvas)
          : null;
    if (!canvas) return null;
    const texture = new Texture({ source: new ImageSource({ resource: canvas }) });
    const sprite = new Sprite(texture);
    if (mask.type === 'para') {
      sprite.position.set(mask.x, mask.y);
      if (!mask.angle) sprite.setSize(mask.width, mask.height);
    }
    sprite.once('destroyed', () => texture.destroy(true));
    return sprite;
  }
}

/** A box whose sides lean by the angle, to the right at the top. An upright one is a single pixel, to be stretched. */
function drawPara(
  { width, height, angle }: ParaMask,
  createCanvas: (width: number, height: number) => HTMLCanvasElement,
): HTMLCanvasElement {
  if (!angle) return onePixel(createCanvas(1, 1));
  const canvas = createCanvas(Math.ceil(width) || 1, Math.ceil(height) || 1);
  const context = canvas.getContext('2d')!;
  const lean = Math.min(Math.abs(Math.tan(angle * DEGREES)) * height, width);
  const [top, bottom] = angle < 0 ? [0, lean] : [lean, 0];
  context.moveTo(top, 0);
  context.lineTo(width - bottom, 0);
  context.lineTo(width - top, height);
  context.lineTo(bottom, height);
  context.fill();
  return canvas;
}

function onePixel(canvas: HTMLCanvasElement): HTMLCanvasElement {
  canvas.getContext('2d')!.fillRect(0, 0, 1, 1);
  return canvas;
}

/** The colour in which only the outline of a picture is shown, as a list of red, green, blue and opacity. */
function inkOf(material: Material): number | null {
  const color = (material as { maskColor?: unknown } | null | undefined)?.maskColor;
  return Array.isArray(color) ? (color[0] << 16) | (color[1] << 8) | color[2] : null;
}

function isAdjustment(material: Material): material is ColorAdjustment {
  return material?.type === COLOR_ADJUSTMENT;
}

/** Each channel is taken away by its share: -1 or less leaves nothing of it, 0 all. */
function toTint({ r, g, b }: ColorAdjustment): number {
  const channel = (share: number) => Math.round(255 * Math.min(Math.max(1 + (share || 0), 0), 1));
  return (channel(r) << 16) | (channel(g) << 8) | channel(b);
}
