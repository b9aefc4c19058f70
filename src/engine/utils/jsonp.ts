import { SALInterface } from '../sal/SALInterface';
import { wallTime } from '../sal/wallTime';
import type { RequestCallback } from './ErrorRequest';
import { isDone } from './requestStatus';

/** The field in which the services take the call's name. */
const CALL_NAME = 'jsonCallBack';

const DONE = 200;
/** A reply without a record counts as the failure of a server in between. */
const UNREADABLE = 502;

/**
 * Asks a service that wraps its record in a call, whose name it takes from the address. The answer is read and
 * never run. Done gets 200 and the record, or the status of a failure: -1 when the service wasn't reached.
 */
export function jsonp(url: string, done?: RequestCallback | null, fields?: unknown): void {
  // A name of its own for each call keeps old answers from coming back out of a cache.
  const address = `${url}${url.includes('?') ? '&' : '?'}${CALL_NAME}=reply${wallTime()}`;
  const answered = (status: number, text?: unknown) => {
    const record = isDone(status) ? unwrap(text) : undefined;
    if (record !== undefined) done?.(DONE, record);
    else done?.(isDone(status) ? UNREADABLE : status);
  };
  SALInterface.SAL_request(address, 'get', 'text', answered, fields);
}

function unwrap(call: unknown): unknown {
  const [, record = ''] = /^[^(]*\((.*)\)[^)]*$/s.exec(String(call)) ?? [];
  try {
    return JSON.parse(record);
  } catch {
    return undefined;
  }
}
