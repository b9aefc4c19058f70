import { HTTPURL } from '../../../config/HTTPURL';
import { ProjectMgr } from '../../data/ProjectMgr';
import { UserMgr } from '../../data/UserMgr';
import { OperandSource } from './operations';

/** A value that the platform's server knows. */
export interface RemoteOperand {
  url: string;
  method: string;
  /** The way to the value in the reply, its steps joined by points. */
  valueKey: string;
  params: Record<string, unknown>;
}

const ENDPOINTS = {
  [OperandSource.TIPPED_CRYSTALS]: ['GET_REWARD_CRYSTAL', 'data.count'],
  [OperandSource.IS_FAVOURITE]: ['IS_COLLECTION', 'data.is_collection'],
  [OperandSource.IS_SHARED]: ['IS_SHARE', 'data.is_share'],
  [OperandSource.NETWORK_TIME]: ['GET_NETWORK_TIME', 'data.network_time'],
  [OperandSource.ENDINGS_REACHED]: ['GET_OPUS_NODE', 'data.count'],
  [OperandSource.IS_ENDING_REACHED]: ['CHECK_OPUS_NODE', 'data.check'],
} as const;

export type RemoteSource = keyof typeof ENDPOINTS;

export class UrlConfig {
  static has(source: number): source is RemoteSource {
    return source in ENDPOINTS;
  }

  /** Made anew for each request: the login and the service addresses may have changed. */
  static of(source: RemoteSource): RemoteOperand {
    const [endpoint, valueKey] = ENDPOINTS[source];
    const params = { token: UserMgr.token, opusId: ProjectMgr.wIndex };
    return { url: HTTPURL[endpoint], method: 'post', valueKey, params };
  }
}
