import { SALInterface } from '../sal/SALInterface';
import { wallTime } from '../sal/wallTime';
import type { RequestCallback } from './ErrorRequest';

/** The field in which the services take the call's name. */
const CALL_NAME = 'jsonCallBack';

/**
 * Asks a service that wraps its record in a call, whose name it takes from the address. The answer is read and
 * never run. Done gets 200 and the record, or -1 when there is none. Whatever changes something goes as `fields`: such
 * a request is sent once.
 */
export function jsonp(url: string, done?: RequestCallback | null, fields?: unknown): void {
  // A name of its own for each call keeps old answers from coming back out of a cache.
  const address = `${url}${url.includes('?') ? '&' : '?'}${CALL_NAME}=reply${wallTime()}`;
  const answered = (status: number, text?: unknown) => {
    const record = status === 200 || status === 0 ? unwrap(text) : undefined;
    if (record === undefined) done?.(-1);
    else done?.(200, record);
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
