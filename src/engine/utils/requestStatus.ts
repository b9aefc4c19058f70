/** The status of a request that found no connection. */
export const UNREACHED = -1;

/** Whether a request has brought what was asked for: some hosts say 0 for it. */
export const isDone = (status: number): boolean => status === 200 || status === 0;
