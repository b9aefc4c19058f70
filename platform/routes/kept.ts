import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { COMPARE, KEEP, type KeptText } from '../../web/keptText';
import { KeptTexts } from '../KeptTexts';
import { post, type Route } from '../Route';

const isTime = (value: unknown) => typeof value === 'number' && Number.isFinite(value);

/** Copies of what browsers keep, which hold for all ports; each browser has a folder of its own below this one. */
export const keptRoutes = (folder: string): Route[] => [
  post(COMPARE, call => {
    const { times } = call.form;
    if (typeof times !== 'object' || !times || !Object.values(times).every(isTime)) return undefined;
    // A browser that comes for the first time is given a name here.
    call.browser ??= randomUUID();
    return new KeptTexts(join(folder, call.browser)).compare(times as Record<string, number>);
  }),
  post(KEEP, ({ form, browser }) => {
    const { key, time, text } = form;
    if (!browser || typeof key !== 'string' || !isTime(time)) return undefined;
    if (text !== undefined && typeof text !== 'string') return undefined;
    new KeptTexts(join(folder, browser)).keep({ key, time, text } as KeptText);
    return {};
  }),
];
