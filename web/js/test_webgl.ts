/** Probes that the host calls by name. */

const KEPT: WebGLContextAttributes = { preserveDrawingBuffer: true };

/** Whether a canvas of the page can be drawn on with WebGL. */
function isWebGl(): boolean {
  try {
    const canvas = document.createElement('canvas');
    canvas.id = 'canvas';
    canvas.style.position = 'absolute';
    document.body.append(canvas);
    return Boolean(canvas.getContext('webgl', KEPT) ?? canvas.getContext('experimental-webgl', KEPT));
  } catch {
    console.log('load webgl error');
    return false;
  }
}

/** The drawing context of a canvas that no page shows. */
function isWebGl2(): RenderingContext | null | false {
  try {
    return document.createElement('canvas').getContext('webgl');
  } catch {
    console.log('test webgl error');
    return false;
  }
}

Object.assign(globalThis, { isWebGl, isWebGl2 });
