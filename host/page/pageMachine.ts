import type { Device, Machine, PictureSource } from '../Machine';
import { HowlerOutput } from './HowlerOutput';
import { PageClock } from './PageClock';
import { PageNetwork } from './PageNetwork';
import { PageStore } from './PageStore';
import { PageSurface } from './PageSurface';

export interface PageOptions {
  /** Where new canvases go; the page's body when absent. */
  parent?: HTMLElement;
  /** What the app around the player answers. */
  device?: Device;
  /** Draws with the canvas renderer even where WebGL works. */
  withoutWebgl?: boolean;
}

/** The machine of a browser page. */
export function pageMachine({ parent, device = {}, withoutWebgl = false }: PageOptions = {}): Machine {
  // The engine puts its own console in place, which writes to the host's log: keep the browser's.
  const browserConsole = console;
  return {
    clock: new PageClock(),
    network: new PageNetwork(),
    store: new PageStore(),
    sound: new HowlerOutput(),
    device,
    webgl: !withoutWebgl && hasWebgl(),
    createSurface: (id, fullScreen, width, height) =>
      new PageSurface(findCanvas(id, parent ?? document.body, fullScreen, width, height)),
    decodePicture,
    createCanvas,
    onVisibility: listener =>
      document.addEventListener('visibilitychange', () => listener(document.visibilityState === 'hidden')),
    log: line => browserConsole.log(line),
  };
}

/** Takes the page's canvas of this id, or makes one; a full-screen one fills its parent. */
function findCanvas(
  id: string,
  parent: HTMLElement,
  fullScreen: boolean,
  width: number,
  height: number,
): HTMLCanvasElement {
  const found = document.getElementById(id);
  const canvas = found instanceof HTMLCanvasElement ? found : createCanvas(width, height);
  canvas.id = id;
  canvas.width = width;
  canvas.height = height;
  if (fullScreen) Object.assign(canvas.style, { display: 'block', width: '100%', height: '100%' });
  if (canvas !== found) parent.append(canvas);
  return canvas;
}

function createCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

/** Vector pictures can't become bitmaps directly: an image element draws them, once and not at each frame. */
async function decodePicture(bytes: Uint8Array, contentType?: string): Promise<PictureSource> {
  const file = new Blob([bytes as BlobPart], { type: contentType });
  if (!contentType?.includes('svg')) return createImageBitmap(file);
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    return await createImageBitmap(image);
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

/** Names of drawing programs that do the work of a graphics chip. */
const EMULATED = /swiftshader|llvmpipe|softpipe|software|basic render/i;

/** WebGL counts only where a graphics chip does the work: emulated, it's many times slower than the canvas renderer. */
function hasWebgl(): boolean {
  const options = { failIfMajorPerformanceCaveat: true };
  const canvas = createCanvas(1, 1);
  const context = (canvas.getContext('webgl2', options) ??
    canvas.getContext('webgl', options)) as WebGLRenderingContext | null;
  if (!context) return false;
  // Not every browser sees the emulation for one itself.
  const names = context.getExtension('WEBGL_debug_renderer_info');
  const chip = String(context.getParameter(names?.UNMASKED_RENDERER_WEBGL ?? context.RENDERER));
  context.getExtension('WEBGL_lose_context')?.loseContext();
  return !EMULATED.test(chip);
}
