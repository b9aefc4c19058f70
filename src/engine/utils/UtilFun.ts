import { base64Encode, baseDecode } from '../../../codec/base64';
import { MD5 } from '../../../codec/md5';
import { UserMgr } from '../corePack/data/UserMgr';
import { getQueryString } from './misc';
import { releashProp } from './releashProp';
import { asyncRequest, refreshURLConfig, request, requestInterface } from './request';
import { filterAllVTX } from './textCodes';

/** Requests, and the tools that go with them. */
export const UtilFun = {
  request,
  asyncRequest,
  requestInterface,
  refreshURLConfig,

  MD5,
  base64Encode,
  baseDecode,

  filterAllVTX,
  getQueryString,
  /** Stricter than the toolbox: the user id must be known as well. */
  isLogin: (): boolean => Boolean(UserMgr.token && UserMgr.userId),
  releashProp,
};
