import './navigator';
import { type Canvas, createCanvas, Image } from '@napi-rs/canvas';
import { DOMAdapter } from 'pixi.js';

/**
 * Gives PixiJS what it asks of a browser when it draws with its canvas renderer: a maker of canvases, and the
 * classes by which it knows a canvas and an image. Call it before the first host is made.
 */
export function preparePixi(): void {
  const scope = globalThis as unknown as Record<string, unknown>;
  scope.HTMLCanvasElement ??= createCanvas(1, 1).constructor;
  scope.HTMLImageElement ??= Image;
  // Asked whether a canvas is on the page.
  scope.document ??= { body: { contains: () => false } };
  DOMAdapter.set({
    ...DOMAdapter.get(),
    createCanvas: (width = 1, height = 1) => makeCanvas(width, height) as never,
    createImage: () => new Image() as never,
    getWebGLRenderingContext: () => undefined as never,
    getNavigator: () => ({ userAgent: 'Node', gpu: null }),
    getBaseUrl: () => '',
    getFontFaceSet: () => null,
  });
}

/** A canvas in memory; it stands where the host expects one of a page. */
export function makeCanvas(width: number, height: number): Canvas & HTMLCanvasElement {
  return createCanvas(Math.max(width, 1), Math.max(height, 1)) as Canvas & HTMLCanvasElement;
}
