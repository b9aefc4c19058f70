import { host } from './host';

/** The time of day in milliseconds since 1970, from the host's clock. */
export function wallTime(): number {
  return host.SAL_wallTime();
}
