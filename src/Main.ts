import { bringUp } from './engine/bringUp';
import { host } from './engine/sal/host';
import { packageSettings } from './packageSettings';
import { EngineInterface } from './page/EngineInterface';
import { registerRunModes } from './page/registerRunModes';
import type { WindowInfo } from './windowInfo';

declare global {
  /** Starts the packaged work on a canvas of this size, in pixels. Returns before the engine is up. */
  var startRun: (width: number, height: number, plat?: string) => void;
}

/** The host's log takes one value a line, and knows no levels. */
const log = (value?: unknown): void => host.SAL_log(value);

function report(label: string, failure: unknown): void {
  try {
    host.SAL_log(`${label}${failure}`);
  } catch (error) {
    host.SAL_log(`error 3${error}`);
  }
}

function run(width: number, height: number): void {
  try {
    bringUp();
    registerRunModes();
  } catch (error) {
    report('error 2', error);
    return;
  }
  const { canvasId, environment, pageType, startData } = packageSettings;
  try {
    EngineInterface.start(width, height, canvasId, environment, pageType, startData);
  } catch (error) {
    report('error 1', error);
  }
}

const start: typeof startRun = (width, height, plat) => {
  windowInfo.width = width;
  windowInfo.height = height;
  windowInfo.plat = plat || 'android';
  // A microtask: the engine is up before any timer, frame or other call of the host.
  Promise.resolve().then(() => run(width, height));
};

// The host fills in its objects from here on; what it kept under this name before is gone.
globalThis.windowInfo = {} as WindowInfo;
globalThis.console = { log, warn: log, error: log, info: log } as Console;
globalThis.startRun = start;
