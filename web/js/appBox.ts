import { presetFile } from '../../src/engine/corePack/core/cmdEvent/presetFiles';
import type { WindowInfo } from '../../src/windowInfo';
import { deviceId } from '../pageDevice';

/** What the Android app's object offers for tests by hand, beside what the player calls. */
export interface AppBox {
  getDeviceId(): string;
  /** Takes a path with its leading "/". A JSON file comes as its text, any other as the source of a picture or sound. */
  readRes(path: string): string;
  /** Takes the path without the leading "/". */
  writeRes(path: string, text: string): void;
  /** Takes the JSON text of one analytics record. */
  reportData(text: string): void;
}

/** Files of the app that stands in, in the page's storage. */
const WRITTEN = 'app-file:';

/** What an app holds before anything is written. */
const HELD: Record<string, (() => string) | undefined> = {
  '/aa/bb/测试文件': () => paintNight('image/png'),
  '/0a/test1.jpg': () => paintNight('image/jpeg'),
  '/0a/vedio_test': () => presetFile('crowCall'),
};

const standIn: AppBox = {
  getDeviceId: deviceId,
  readRes: path => localStorage.getItem(WRITTEN + path) ?? HELD[path]?.() ?? '',
  writeRes: (path, text) => localStorage.setItem(`${WRITTEN}/${path}`, text),
  reportData: text => console.log(`reported: ${text}`),
};

/** The object of the app around the page; in a plain browser one that stands in for it. */
export function appBox(): AppBox {
  const { pel_box, windowInfo } = globalThis as { pel_box?: AppBox; windowInfo?: WindowInfo };
  return (windowInfo?.pel_box as AppBox | undefined) ?? pel_box ?? standIn;
}

/** A small picture of this kind, as a data address. */
function paintNight(type: string): string {
  const canvas = document.createElement('canvas');
  canvas.width = 320;
  canvas.height = 200;
  const pen = canvas.getContext('2d')!;
  const sky = pen.createLinearGradient(0, 0, 0, canvas.height);
  sky.addColorStop(0, '#1b2650');
  sky.addColorStop(1, '#6a5a8c');
  pen.fillStyle = sky;
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.fillStyle = '#ffe3a8';
  pen.arc(230, 70, 32, 0, 2 * Math.PI);
  pen.fill();
  pen.font = '24px sans-serif';
  pen.fillText(type, 20, 170);
  return canvas.toDataURL(type);
}
