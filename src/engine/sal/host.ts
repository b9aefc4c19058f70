import type { HostApi } from '../../../host/HostApi';

/** The host's functions on the global object. Only the facade and a few display nodes name them. */
export const host = globalThis as unknown as HostApi;
