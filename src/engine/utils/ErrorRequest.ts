import type { ReplyType } from '../../../host/HostApi';
import { WHILE_SEEN, Wish } from '../sal/Wish';
import type { NetworkMgr } from './NetworkMgr';
import { isDone, UNREACHED } from './requestStatus';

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
  /**
   * Milliseconds after which the caller goes on without an answer. He is told of it, and of a lost connection, with -1,
   * and hears once more should the answer come later. Without patience he waits for as long as it takes.
   */
  patience?: number;
  needSave: boolean;
  /** The login token of that moment; an answer about an expired login speaks of this one. */
  token: string;
}

/** Milliseconds after which a request that somebody waits for counts as lost. Its answer may still come. */
export const LATE = 10_000;

/** A request that somebody waits for and that has found no answer yet. It's sent again until it has one. */
export class ErrorRequest {
  private _isOpen = true;
  private _patience = LATE;
  private readonly _wish = new Wish(() => this._manager.send(this.request), WHILE_SEEN);

  constructor(
    private readonly _manager: NetworkMgr,
    readonly request: SentRequest,
  ) {}

  /** Whether its caller still waits. */
  get isOpen(): boolean {
    return this._isOpen;
  }

  /** Milliseconds until the next sending counts as lost: slow answers aren't made slower by many repeats. */
  get patience(): number {
    return this._patience;
  }

  lose(): void {
    this._patience *= 2;
    this._wish.lose();
  }

  /** Its answer is there, whichever of its sendings it belongs to. */
  end(status: number): void {
    this._isOpen = false;
    if (status === UNREACHED) this._wish.end();
    else this._wish.come();
    if (isDone(status)) this._manager.observe.notice('successequest', this);
  }

  /** Sends the same request again at once; its answer goes to the first caller. */
  reStart(): void {
    if (this._isOpen) this._wish.askAgain();
  }
}
