import type { Device, Machine, PictureSource, TextStore } from '../Machine';
import { HowlerOutput } from './HowlerOutput';
import { PageClock } from './PageClock';
import { PageNetwork } from './PageNetwork';
import { PageStore } from './PageStore';
import { PageSurface } from './PageSurface';
import { PageVideo } from './PageVideo';
import { PreparedVideos } from './PreparedVideos';

export interface PageOptions {
  /** Where new canvases go; the page's body when absent. */
  parent?: HTMLElement;
  /** What the app around the player answers. */
  device?: Device;
  /** What outlives the page; its own storage when absent. */
  store?: TextStore;
  /** Draws with the canvas renderer even where WebGL works. */
  withoutWebgl?: boolean;
  /** Turns of the wheel become drags, for players that don't listen to it. */
  dragsByWheel?: boolean;
  /** Canvas pixels for each of the player's, along a side. */
  density?: number;
}

/** The machine of a browser page. */
export function pageMachine(options: PageOptions = {}): Machine {
  const { parent, device = {}, withoutWebgl = false, dragsByWheel = false, density = 1 } = options;
  const webgl = !withoutWebgl && hasWebgl();
  // The engine puts its own console in place, which writes to the host's log: keep the browser's.
  const browserConsole = console;
  const videos = new PreparedVideos();
  return {
    clock: new PageClock(),
    network: new PageNetwork(),
    store: options.store ?? new PageStore(),
    sound: new HowlerOutput(),
    device,
    protocol: location.protocol,
    webgl,
    dragsByWheel,
    density,
    createSurface(id, fullScreen, width, height) {
      const { density } = this;
      const canvas = findCanvas(id, parent ?? document.body);
      canvas.width = width * density;
      canvas.height = height * density;
      // A full-screen one fills its parent; others have their size from the page, or that in pixels.
      if (fullScreen) Object.assign(canvas.style, { display: 'block', width: '100%', height: '100%' });
      else if (density !== 1) canvas.style.width = `${width}px`;
      return new PageSurface(canvas, density);
    },
    playVideo: request => new PageVideo(request, videos),
    decodePicture,
    createCanvas,
    onVisibility: listener =>
      document.addEventListener('visibilitychange', () => listener(document.visibilityState === 'hidden')),
    onOnline: listener => {
      window.addEventListener('online', listener);
      return () => window.removeEventListener('online', listener);
    },
    log: line => browserConsole.log(line),
  };
}

/** Takes the page's canvas of this id, or makes one. */
function findCanvas(id: string, parent: HTMLElement): HTMLCanvasElement {
  const found = document.getElementById(id);
  if (found instanceof HTMLCanvasElement) return found;
  const canvas = document.createElement('canvas');
  canvas.id = id;
  parent.append(canvas);
  return canvas;
}

function createCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  // It stands nowhere on the page: in Firefox the dots of "……" would lie on the ground, as in Latin texts.
  canvas.lang = document.documentElement.lang;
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
