import type { Network, NetworkReply, NetworkRequest } from '../Machine';

export class PageNetwork implements Network {
  async send({ url, method, headers, body }: NetworkRequest): Promise<NetworkReply> {
    const reply = await fetch(url, { method, headers, body: body as BodyInit | undefined });
    return {
      status: reply.status,
      bytes: new Uint8Array(await reply.arrayBuffer()),
      contentType: reply.headers.get('content-type') ?? undefined,
    };
  }
}
