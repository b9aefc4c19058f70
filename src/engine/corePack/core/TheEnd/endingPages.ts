import type { LDisplayObject } from '../../../root/LDisplayObject';

/** The classes of the ending pages by `EndingStatic.ViewType`; filled at bring-up. */
// biome-ignore lint/suspicious/noExplicitAny: each page has data of its own
export const endingPages = new Map<number, new (data: any) => LDisplayObject>();

/** Fetches what a page can't be made without; by the same types. Most pages need nothing. */
export const endingNeeds = new Map<number, () => Promise<void>>();
