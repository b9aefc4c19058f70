/*
 * Gathers functions of the neighbouring modules under the names that callers use. The picture and
 * file settings are accessors over `misc.material`, so that Utils and the functions in misc work
 * on the same values; plain properties would copy them once, when this module loads, and then go
 * stale.
 */
import { base64Encode, baseDecode } from '../../../codec/base64';
import { MD5 } from '../../../codec/md5';
import { _utf8_decode, createId } from './codec';
import { get16To10Color } from './colour';
import * as misc from './misc';
import { NetworkMgr } from './NetworkMgr';
import { releashProp } from './releashProp';
import { sendLogData } from './request';
import * as textCodes from './textCodes';

/** The engine's toolbox, which hosts reach too. Each group of tools has a file of its own. */
export const Utils = {
  // Digests, codes and ids
  MD5,
  base64Encode,
  baseDecode,
  _utf8_decode,
  createId,

  // Requests
  get networkMgr(): NetworkMgr {
    // Fetched on access, so that loading this module doesn't already ask for the instance.
    return NetworkMgr.instance;
  },
  sendLogData,

  // Reader and dialogs
  isLogin: misc.isLogin,
  checkLogin: misc.checkLogin,
  alert: misc.alert,
  getHashString: misc.getQueryString,

  // Pictures and files of the work
  get USE_PIXS(): number {
    return misc.material.resolution;
  },
  // Run `refreshScale` after a change, or `get_scale` may still give the scale of the resolution
  // before.
  set USE_PIXS(resolution: number) {
    misc.material.resolution = resolution;
  },
  get scale(): number {
    return misc.material.scale;
  },
  // 0 may be written here; `get_scale` then answers 1.
  set scale(scale: number) {
    misc.material.scale = scale;
  },
  get isCompressData(): misc.PackedStatus {
    return misc.material.compressedFiles;
  },
  // Null, undefined and '' all become 0, so that those who read the status don't meet an absent
  // one.
  set isCompressData(status: misc.PackedStatus | null | undefined) {
    misc.material.compressedFiles = status || 0;
  },
  getIsCompressImage: (): misc.PackedStatus => misc.material.compressedPictures,
  setIsCompressImage(status?: misc.PackedStatus | null): void {
    misc.material.compressedPictures = status || 0;
  },
  // The same value as USE_PIXS, read at each call; the argument is accepted and ignored.
  get_use_pix: (_unused?: unknown): number => misc.material.resolution,
  get_scale: misc.get_scale,
  refreshScale: misc.refreshScale,
  redirectRequestURL: misc.redirectRequestURL,

  // Codes in story texts
  replaceVTX: textCodes.replaceVTX,
  fetchCurculate: textCodes.fetchCurculate,
  replaceCurculate: textCodes.replaceCurculate,
  filterVTX: textCodes.filterVTX,
  filterAllVTX: textCodes.filterAllVTX,
  filterTerm: textCodes.filterTerm,
  replaceEffectText: textCodes.replaceEffectText,
  getStrRealLength: textCodes.getStrRealLength,

  // Colours, fonts and records
  get16To10Color,
  getFontReHeight: misc.getFontReHeight,
  deleteEmptyValue: misc.deleteEmptyValue,
  releashProp,
};
