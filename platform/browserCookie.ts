import { COPY } from '../web/keptText';

const NAME = 'story-browser';
/** Nothing else needs it. */
const PATH = new URL(COPY).pathname;
/** The longest that browsers allow, in seconds; each use begins it anew. */
const LASTING = 400 * 86_400;

/** The name that the platform has given a browser. Cookies don't know ports: it's the same at each of them. */
export const browserIn = (cookies = '') =>
  new RegExp(`(?:^|; )${NAME}=([\\da-f-]{36})(?:;|$)`).exec(cookies)?.[1];

export const cookieOf = (browser: string) =>
  `${NAME}=${browser}; Path=${PATH}; Max-Age=${LASTING}; HttpOnly; SameSite=Strict`;
