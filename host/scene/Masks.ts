import { ImageSource, Sprite, Texture } from 'pixi.js';
import type { Host } from '../Host';
import type { ColorAdjustment, ParaMask } from '../HostApi';
import type { Element } from './Element';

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
    mask: string | ParaMask | null | undefined,
    material: Material,
    onDone?: (() => void) | null,
  ): void {
    const order = {};
    this._latest.set(element, order);
    element.setTint(isAdjustment(material) ? toTint(material) : UNCHANGED);
    if (mask && typeof mask === 'string') {
      this._load(element, mask, order, onDone);
      return;
    }
    const drawn =
      mask && typeof mask === 'object' && mask.type === 'para' ? this._drawPara(element, mask) : null;
    element.setMask(drawn);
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
        element.setMask(sprite);
        onDone?.();
      },
      error => machine.log(`mask ${url.slice(0, 200)} can't be used: ${error}`),
    );
  }

  /** A box whose sides lean by the angle, within the element's pixels. */
  private _drawPara(element: Element, { x, y, width, height, angle }: ParaMask): Sprite {
    const canvas = this._host.machine.createCanvas(
      Math.ceil(element.width) || 1,
      Math.ceil(element.height) || 1,
    );
    const context = canvas.getContext('2d')!;
    const lean = Math.min(Math.abs(Math.tan(angle * DEGREES)) * height, width);
    const [top, bottom] = angle < 0 ? [0, lean] : [lean, 0];
    context.beginPath();
    context.moveTo(x + top, y);
    context.lineTo(x + width - bottom, y);
    context.lineTo(x + width - top, y + height);
    context.lineTo(x + bottom, y + height);
    context.fillStyle = '#fff';
    context.fill();
    const texture = new Texture({ source: new ImageSource({ resource: canvas }) });
    const sprite = new Sprite(texture);
    sprite.once('destroyed', () => texture.destroy(true));
    return sprite;
  }
}

function isAdjustment(material: Material): material is ColorAdjustment {
  return material?.type === COLOR_ADJUSTMENT;
}

/** Each channel is taken away by its share: -1 or less leaves nothing of it, 0 all. */
function toTint({ r, g, b }: ColorAdjustment): number {
  const channel = (share: number) => Math.round(255 * Math.min(Math.max(1 + (share || 0), 0), 1));
  return (channel(r) << 16) | (channel(g) << 8) | channel(b);
}
