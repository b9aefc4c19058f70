import { OByteReader } from '../data/OByteReader';
import type { fileData1 } from '../loading/fileData';
import { rt, type WorkFile } from './globals';
import { type HostElement, host } from './host';
import { Wanted } from './Wanted';

const RETRIES_TOLD = 5;

/** A page that plays a work from a folder tells which files are there. */
declare global {
  var isLocalFileExist: ((path: string) => boolean) | undefined;
}

/** What is asked of an entry: its address, and the full size of a compressed picture. */
export type FileEntry = Pick<fileData1, 'url'> & Partial<Pick<fileData1, 'obj'>>;

/** The address of one of the work's files, or an empty text. */
export function fileListFato(path: string | undefined): string {
  const file = fileListFatoObj(path);
  return file ? file.url() : '';
}

/** The entry of one of the work's files, or an empty text; asking for it counts as traffic until it's loaded. */
export function fileListFatoObj(path: string | undefined): FileEntry | '' {
  const name = normalised(path);
  if (rt.localProjectPath) {
    const local = localFile(name);
    return local ? { url: () => local } : '';
  }
  const file = rt.fileList.get(name);
  if (!file) return '';
  upTrafficFileNum(file);
  return file;
}

export function hasFileItem(path: string | undefined): boolean {
  const name = normalised(path);
  return rt.localProjectPath ? localFile(name) !== '' : rt.fileList.has(name);
}

/** Works write the path of a file in several ways. */
export function isSameFile(one: string, other: string): boolean {
  return normalised(one) === normalised(other);
}

function normalised(path: string | undefined): string {
  return (path ?? '').toLowerCase().replaceAll('\\', '/').replaceAll('//', '/');
}

/** A work names files of its own folder alone. */
function localFile(name: string): string {
  if (!name || name.split('/').includes('..')) return '';
  const path = `${rt.localProjectPath}/${name}`;
  return globalThis.isLocalFileExist?.(path) ? path : '';
}

function upTrafficFileNum(file: WorkFile): void {
  const isLoaded = host.SAL_checkSRCPreloaded(rt.g, file.url());
  if (!isLoaded || file.fileName === 'data/game.bin') rt.countServer.submitAllFlow(file.fileSize, 1);
}

/** Reads a file, and asks for it until it comes. Nothing is read where the work has no such file. */
export function ORead(address: string, callback: (reader: OByteReader | null) => void): void {
  if (!address) {
    callback(null);
    return;
  }
  let hasAsked = false;
  new Wanted<OByteReader>((come, lost) => {
    if (hasAsked) tellOfRetry(address);
    hasAsked = true;
    host.SAL_request(address, 'get', 'arraybuffer', (status: number, data?: ArrayBuffer) => {
      if (status === 200 && data) come(new OByteReader(data));
      else lost();
    });
  }, callback);
}

/** The reader hears of the first ones of a run. */
function tellOfRetry(address: string): void {
  const times = ++rt.errortimes;
  if (times <= RETRIES_TOLD) host.SAL_alert(`资源载入失败,尝试重新加载，第${times}次`);
  else host.SAL_log(`资源载入失败:${address}`);
}

let measured: { text: HostElement; canvas: HostElement } | undefined;

/** The size of a text in the work's font; in a work without one, in the host's own and so many pixels. */
export function measureText(
  text: string,
  size: number = rt.tv.data.System.FontSize,
): [width: number, height: number] {
  if (measured?.canvas !== rt.g) {
    // The text of an earlier start went with its canvas.
    measured = { text: host.SALText(text, null, true), canvas: rt.g };
    host.SAL_setElementVisible(measured.text, false);
    host.SAL_setElementIndex(rt.g, measured.text, 0);
  } else {
    host.SAL_resetElement(measured.text, text);
  }
  host.SAL_setTextFontSize(measured.text, size);
  return host.SAL_getTextSize(measured.text);
}
