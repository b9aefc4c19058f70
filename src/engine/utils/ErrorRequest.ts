import type { ReplyType } from '../../../host/HostApi';
import type { NetworkMgr } from './NetworkMgr';

/** Gets what the host answers: status, data and whatever the host adds. */
// biome-ignore lint/suspicious/noExplicitAny: the reader of each reply knows its shape
export type RequestCallback = (status: number, data?: any, ...more: unknown[]) => void;

/** A request as it went out. */
export interface SentRequest {
  url: string;
  requestType: string;
  responseType: ReplyType;
  callBack?: RequestCallback | null;
  formData?: unknown;
  contentType?: string | null;
  /** Whether the caller wants the answer also when it says that the login has expired. */
  isNoLogin: boolean;
  /** Whether the caller wants the answer also when there was no connection: nobody else sends it again then. */
  hearsOfLoss?: boolean;
  needSave: boolean;
  /** The login token of that moment; an answer about an expired login speaks of this one. */
  token: string;
}

/** A request that found no network. Whoever watches for it decides when it is sent again. */
export class ErrorRequest {
  constructor(
    private readonly _manager: NetworkMgr,
    readonly request: SentRequest,
  ) {}

  /** Sends the same request again; its answer goes to the first caller. */
  reStart(): void {
    this._manager.send({
      ...this.request,
      callBack: (status, ...answer) => {
        if (status === 200 || status === 0) this._manager.observe.notice('successequest', this);
        this.request.callBack?.(status, ...answer);
      },
    });
  }
}
