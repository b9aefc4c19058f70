import { environment } from '../config/environment';
import { UserMgr } from '../corePack/data/UserMgr';
import { WindowStatic } from '../root/WindowStatic';
import { NqCommon } from '../sal/NqCommon';
import { SALInterface } from '../sal/SALInterface';
import { isOnWorkPage } from '../sal/workPage';
import { upper } from '../upper';

/** Picture pixels to design pixels, by the pictures' resolution. */
const PICTURE_SCALES: Record<number, number> = { 1080: 1, 720: 1000 / 700, 540: 1000 / 500 };

/** Whether files are packed, as the work's record tells it; 0 when it tells nothing. */
export type PackedStatus = number | string | boolean;

/** What is known of the work's pictures and files. */
export const material = {
  /** Width in pixels of the design that the pictures in use were made for. */
  resolution: 1080,
  /** 0 until first asked for. */
  scale: 0,
  compressedFiles: 0 as PackedStatus,
  compressedPictures: 0 as PackedStatus,
};

/** Follows a new resolution; one that no pictures are made for changes nothing. */
export function refreshScale(): void {
  material.scale = PICTURE_SCALES[material.resolution] ?? material.scale;
}

export function get_scale(): number {
  if (!material.scale) refreshScale();
  return material.scale;
}

/**
 * Whether the platform keeps the picture of an address at each resolution, so that this one, for the present resolution,
 * may be smaller than its author's numbers. Pictures from elsewhere have one size.
 */
export const isSized = (address: string): boolean => address.includes(`_${material.resolution}`);

/** How much larger than its pixels a picture is drawn. */
export const scaleOf = (address?: string | null): number => (address && isSized(address) ? get_scale() : 1);

export function isLogin(): boolean {
  return Boolean(UserMgr.token);
}

/** Asks a reader without a login for it on the work's own page; everywhere else anybody passes. */
export function checkLogin(): boolean {
  if (isLogin() || !isOnWorkPage()) return true;
  NqCommon.notifyLogin();
  return false;
}

/** Shows the alert dialog. */
export function alert(
  title: string,
  content: string,
  buttonText?: string,
  onConfirm?: (() => void) | null,
  onClose?: (() => void) | null,
  closeText?: string,
): void {
  upper.publicWatch.observe.notice('showAlert', title, content, buttonText, onConfirm, onClose, closeText);
}

/** A value that the story was started with. The page's own address is never looked at. */
export function getQueryString(name: string, _unused?: unknown): string | number | undefined {
  return WindowStatic.GameInfo?.[name];
}

const lineHeights = new Map<string, number>();

/** The height in pixels of one line in this font; its size where that can't be measured. */
export function getFontReHeight(fontSize: number, family = '黑体'): number {
  const key = family + fontSize;
  const height = lineHeights.get(key) ?? measureLine(fontSize, family);
  lineHeights.set(key, height);
  return height;
}

function measureLine(fontSize: number, family: string): number {
  try {
    const text = SALInterface.SALText('龘');
    SALInterface.SAL_setTextFont(text, family);
    SALInterface.SAL_setTextFontSize(text, fontSize);
    const [, height] = SALInterface.SAL_getTextSize(text);
    SALInterface.SAL_destroyElement(text);
    return height || fontSize;
  } catch {
    return fontSize;
  }
}

type Fields = Record<string, unknown>;

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && !Array.isArray(value);

/** Deletes absent values and empty records, in place and at any depth; absent when nothing is left. */
export function deleteEmptyValue<T extends object>(record: T): T | undefined {
  const fields = record as Fields;
  for (const [name, value] of Object.entries(fields)) {
    if (value == null || (isRecord(value) && Object.keys(value).length === 0)) delete fields[name];
    else if (Array.isArray(value)) value.filter(isFilledRecord).forEach(deleteEmptyValue);
    else if (isRecord(value)) deleteEmptyValue(value);
  }
  return Object.keys(fields).length > 0 ? record : undefined;
}

const isFilledRecord = (value: unknown): value is Fields => value != null && isRecord(value);

/** The address with the current host in place of a retired one. */
export function redirectRequestURL(address: string): string {
  const moved = environment.movedHosts.find(([retired]) => address?.includes(retired));
  return moved ? address.replace(...moved) : address;
}
