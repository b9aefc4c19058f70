import { HTTPURL } from '../../../config/HTTPURL';
import { AxiosProxy } from '../../../utils/AxiosProxy';
import { ProjectMgr } from '../../data/ProjectMgr';
import { UserMgr } from '../../data/UserMgr';

/** An ending that the reader has reached. */
export interface ReachedEnding {
  /** The ending's chapter. */
  game_node: string;
  /** When he first reached it: milliseconds, or a date's text. */
  create_time: number | string;
  /** How many readers have reached it. */
  count: number;
}

interface EndingReply {
  isOk: boolean;
  data?: { result?: ReachedEnding[] } | null;
}

/** What the community knows of a work's endings. */
export class EndingNet {
  getEndingInfo(): Promise<EndingReply> {
    const { userId: uid, token } = UserMgr;
    const params = { uid, token, opusId: ProjectMgr.wIndex };
    return AxiosProxy.syncRequest2({ url: HTTPURL.GET_END_INFO, method: 'post', params });
  }
}
