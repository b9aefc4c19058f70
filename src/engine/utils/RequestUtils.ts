/*
 * Passes requests on to the shared NetworkMgr with their arguments unchanged, and offers
 * `asyncRequest` beside them. The manager is fetched at each use, so this class holds no reference
 * to it.
 */
import type { ReplyType } from '../../../host/HostApi';
import type { RequestCallback } from './ErrorRequest';
import { NetworkMgr } from './NetworkMgr';
import { asyncRequest } from './request';

/** Requests that the host need not keep. */
export class RequestUtils {
  static get networkMgr(): NetworkMgr {
    return NetworkMgr.instance;
  }

  static request(
    url: string,
    requestType: string,
    responseType: ReplyType,
    callback?: RequestCallback | null,
    formData?: unknown,
    contentType?: string | null,
  ): void {
    NetworkMgr.instance.request(url, requestType, responseType, callback, formData, contentType);
  }

  static readonly asyncRequest = asyncRequest;
}
