import { bringUp } from './runtime/bringUp';
import { rt } from './runtime/globals';
import {
  clientRefreshFlower,
  refreshFlower,
  setExitGameCallback,
  setUserInfo,
  setWindowLine,
  showPaySendUI,
  WebAudioControl,
  WebFontSpeedControl,
  WebUserChangeData,
  WebUserLoginIn,
  WebUserLoginOut,
} from './runtime/hostCallbacks';
import { stopSpeedRead } from './runtime/input';
import { exitGame, OnKeyDown, OnKeyUp, SCUIExternalGoBack, startEngine } from './runtime/start';

/** Plays a work. Two arguments are of older players: the path of the story file, and a mod. */
function start(
  index: string,
  q: string,
  _gameBinPath: string,
  canvasWidth: number | string,
  canvasHeight: number | string,
  canvas: string,
  aGuid = '',
  aVer = '',
  _mod = '',
  gid = '',
  gver = '',
): void {
  bringUp();
  startEngine({ index, q, aVer, aGuid, canvasWidth, canvasHeight, gid, gver }, canvas, '');
}

/** The functions that pages and apps call, by the names that they know. */
const entries = {
  start,
  exitGame,
  stopSpeedRead,
  OnKeyDown,
  OnKeyUp,
  SCUIExternalGoBack,
  clientRefreshFlower,
  refreshFlower,
  setExitGameCallback,
  setUserInfo,
  setWindowLine,
  showPaySendUI,
  WebAudioControl,
  WebFontSpeedControl,
  WebUserChangeData,
  WebUserLoginIn,
  WebUserLoginOut,
};

export type PlayerEntries = typeof entries;

Object.assign(globalThis, entries);
Object.defineProperty(globalThis, 'gLoadAssets', { get: () => rt.gLoadAssets, configurable: true });
