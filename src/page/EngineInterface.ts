import { type StartData, WindowStatic } from '../engine/root/WindowStatic';
import { upper } from '../engine/upper';
import { createRunMode } from './runModes';

/** The engine as the layer around it sees it. */
export const EngineInterface = {
  /** Records what the run begins with and mounts the run mode that the page type names. */
  start(
    canvasWidth: number,
    canvasHeight: number,
    canvas: string,
    _evn: string,
    pageType: string,
    gameInfo: StartData,
  ): void {
    WindowStatic.SCREEN_WIDTH = canvasWidth;
    WindowStatic.SCREEN_HEIGHT = canvasHeight;
    WindowStatic.Canvas = canvas;
    WindowStatic.GameInfo = gameInfo;
    // The stage asks for the record mode when it is built.
    upper.loadWorkFile?.readStartSwitches();
    createRunMode(pageType).mounted();
  },

  /** Takes a new screen size in pixels; one without width or height is no size. */
  resetEngineWH(w: number, h: number): void {
    if (!w || !h) return;
    WindowStatic.resetWH(w, h);
    upper.halfCoreStatic.resetWH(w, h);
  },
};
