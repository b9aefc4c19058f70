import { HTTPURL } from '../../../config/HTTPURL';
import { AxiosProxy } from '../../../utils/AxiosProxy';
import { ProjectMgr } from '../../data/ProjectMgr';
import { UserMgr } from '../../data/UserMgr';

/** An ending that the reader has reached. */
export interface ReachedEnding {
  /** The ending's chapter. */
  game_node: string | number;
  /** When he first reached it: milliseconds, or a date's text. */
  create_time: number | string;
  /** How many readers have reached it. */
  count: number;
}

interface Reply<Data> {
  isOk: boolean;
  data?: Data | null;
}

const login = () => ({ uid: UserMgr.userId, token: UserMgr.token });
const work = () => ({ gindex: ProjectMgr.wIndex });

/**
 * What the community knows of a work's endings and of who has reached them: all that its service offers, also what no
 * page shows.
 */
export class EndingNet {
  /** Sends a form; rejects with the answer's message on any status but 200. */
  request<Data = unknown>(url: string, method: string, params?: object): Promise<Reply<Data>> {
    return AxiosProxy.syncRequest2({ url, method, params });
  }

  getEndingInfo(): Promise<Reply<{ result?: ReachedEnding[] }>> {
    return this.request(HTTPURL.GET_END_INFO, 'post', { ...login(), opusId: ProjectMgr.wIndex });
  }

  /** The reader's own page, with his portrait. */
  getUserHeader(): Promise<Reply<{ avatar?: string }>> {
    return this.request(HTTPURL.GET_USER_HEAD, 'post', login());
  }

  getHotDescantInfo(): Promise<Reply<unknown>> {
    const params = { page: 1, pageSize: 4, ...work(), ...login() };
    return this.request(HTTPURL.GET_DESCANT_DATA, 'post', params);
  }

  getEndingCommonInfo(): Promise<Reply<unknown>> {
    return this.request(HTTPURL.GET_END_COMMON, 'post', { page: 1, pageSize: 3, ...work() });
  }

  supportCommon(commentUid: string, commentId: string): Promise<Reply<unknown>> {
    const params = { ...login(), ...work(), commentUid, commentId };
    return this.request(HTTPURL.SUPPORT_COMMON, 'post', params);
  }

  cancelSupportCommon(commentUid: string, commentId: string): Promise<Reply<unknown>> {
    const params = { ...login(), ...work(), commentUid, commentId };
    return this.request(HTTPURL.CANCEL_SUPPORT_COMMON, 'post', params);
  }

  /** Whether works may offer the way back to a choice. */
  getRestoreStatus(): Promise<Reply<unknown>> {
    return this.request(HTTPURL.RESTORE_SWITCH_URL, 'get');
  }
}
