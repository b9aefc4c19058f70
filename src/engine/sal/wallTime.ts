import { host } from './host';

/** The time of day in milliseconds since 1970: the host's, where it has a clock that can be stopped. */
export function wallTime(): number {
  return host.SAL_wallTime?.() ?? Date.now();
}
