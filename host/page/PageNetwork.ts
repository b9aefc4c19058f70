import type { Network, NetworkReply, NetworkRequest } from '../Machine';

/** Milliseconds after which a request that only reads is sent once more. */
const PAUSE = 500;
/** Codes from here on speak of the server's troubles, not of the request. */
const SERVER_FAILED = 500;

export class PageNetwork implements Network {
  /** Phones lose their connection for moments: a lost picture or chapter would be missed for the whole story. */
  async send(request: NetworkRequest): Promise<NetworkReply> {
    if (request.once || request.method.toLowerCase() !== 'get') return sendOnce(request);
    const reply = await sendOnce(request).catch(() => null);
    if (reply && reply.status < SERVER_FAILED) return reply;
    await new Promise(resolve => setTimeout(resolve, PAUSE));
    return sendOnce(request);
  }
}

async function sendOnce({ url, method, headers, body, anonymous }: NetworkRequest): Promise<NetworkReply> {
  const credentials = anonymous ? 'omit' : 'same-origin';
  const reply = await fetch(url, { method, headers, body: body as BodyInit | undefined, credentials });
  return {
    status: reply.status,
    bytes: new Uint8Array(await reply.arrayBuffer()),
    contentType: reply.headers.get('content-type') ?? undefined,
  };
}
