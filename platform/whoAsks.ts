import type { IncomingHttpHeaders } from 'node:http';
import type { Route } from './Route';

/** The names of this machine. Any other may lead here too, for a page that wants to be taken for the platform's own. */
const THIS_MACHINE = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/** What browsers say of the platform's own pages, and of an address that the reader has opened himself. */
const NO_OTHER_SITE = ['same-origin', 'none'];

/**
 * Tells by the headers of a request why it isn't answered. Services are for the scripts of the platform's own pages, and
 * for programs that aren't browsers and send none of these headers.
 */
export function reasonToRefuse(headers: IncomingHttpHeaders, service?: Route): string | undefined {
  const { host, origin, 'sec-fetch-site': site = 'none' } = headers;
  if (host !== undefined && !THIS_MACHINE.test(host)) return `${host} isn't this machine`;
  if (!service) return undefined;
  if (origin !== undefined && origin !== `http://${host}`) return `it comes from ${origin}`;
  if (!NO_OTHER_SITE.includes(String(site))) return 'it comes from another site';
  // An order may hide behind a link, or the address of a picture.
  const use = useOf(headers);
  return use && use !== service.shownAs ? `it has no ${use}` : undefined;
}

/** As what a browser wants to show the answer; nothing when a script wants data. */
function useOf({ 'sec-fetch-dest': use = 'empty', accept = '' }: IncomingHttpHeaders): string | undefined {
  return use === 'empty' ? /^(image|audio|video)\//.exec(accept)?.[1] : String(use);
}
