import { OByteReader } from '../data/OByteReader';
import type { fileData1 } from '../loading/fileData';
import { rt, type WorkFile } from './globals';
import { type HostElement, host } from './host';

/** Failed reads of a run that are tried again. */
const RETRIES = 5;
const RETRY_DELAY_MS = 2500;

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

/** Reads a file; the reader stays on `rt`, too. Null when there's no such file or the retries are used up. */
export function ORead(address: string, callback: (reader: OByteReader | null) => void): void {
  const answer = (reader: OByteReader | null) => {
    rt.read = reader;
    callback(reader);
  };
  if (!address) {
    answer(null);
    return;
  }
  host.SAL_request(address, 'get', 'arraybuffer', (status: number, data?: ArrayBuffer) => {
    if (status === 200 && data) answer(new OByteReader(data));
    else if (++rt.errortimes <= RETRIES) readAgain(address, callback);
    else {
      host.SAL_log(`资源载入失败:${address}`);
      answer(null);
    }
  });
}

function readAgain(address: string, callback: (reader: OByteReader | null) => void): void {
  const { errortimes: times, tv } = rt;
  host.SAL_setTimeout(() => {
    if (rt.tv !== tv) return; // the player has been left
    host.SAL_alert(`资源载入失败,尝试重新加载，第${times}次`);
    ORead(address, callback);
  }, RETRY_DELAY_MS);
}

let measured: { text: HostElement; canvas: HostElement } | undefined;

/** The size of a text in the work's bitmap font. */
export function measureText(text: string): [width: number, height: number] {
  if (measured?.canvas !== rt.g) {
    // The text of an earlier start went with its canvas.
    measured = { text: host.SALText(text, null, true), canvas: rt.g };
    host.SAL_setElementVisible(measured.text, false);
    host.SAL_setElementIndex(rt.g, measured.text, 0);
  } else {
    host.SAL_resetElement(measured.text, text);
  }
  return host.SAL_getTextSize(measured.text);
}
