import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { int } from '../runtime/int';

/** A part of a time by the number that stories name it by: year, month, day, weekday, hour, minute, second, Unix time. */
type TimePart = number;

const SUNDAY = 7;

/** No number while the server's time isn't known. */
export function getServerTimeByType(part: TimePart): number {
  if (rt.localProjectPath) return getLocalTimeByType(part);
  const time = rt.serverTime;
  if (!time || time === -1) return isPart(part) ? Number.NaN : 0;
  const { year, month, day, week, hour, minute, second, timestramp } = time;
  const parts = [year, month, day, week, hour, minute, second, timestramp];
  return partOf(parts.map(int), part);
}

export function getLocalTimeByType(part: TimePart): number {
  const milliseconds = host.SAL_wallTime();
  const now = new Date(milliseconds);
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getDay()];
  const time = [now.getHours(), now.getMinutes(), now.getSeconds(), Math.floor(milliseconds / 1000)];
  return partOf([...date, ...time], part);
}

const WEEKDAY = 3;

function partOf(parts: readonly number[], part: TimePart): number {
  if (part === WEEKDAY) return parts[part] || SUNDAY;
  return parts[part] ?? 0;
}

const isPart = (part: TimePart) => part >= 0 && part <= 7;
