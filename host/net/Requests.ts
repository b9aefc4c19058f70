import type { ReplyCallback, ReplyType } from '../HostApi';
import type { Machine, NetworkReply, NetworkRequest } from '../Machine';
import { decodeDataUrl } from './dataUrl';
import { encodeForm, fieldText } from './form';

const DONE = 200;
/** The request never went out, or its reply never arrived. */
const UNREACHED = -1;
/** A reply that isn't what was asked for counts as the failure of a server in between. */
const UNREADABLE = 502;

/** An address as the log may show it: queries carry logins. */
const readable = (url: string): string => url.split('?', 1)[0];

/** Sends the players' requests; each is answered once, by a status and, when it's done, the data. */
export class Requests {
  constructor(private readonly _machine: Machine) {}

  send(
    url: string,
    method: string,
    replyType: ReplyType,
    callback: ReplyCallback | null | undefined,
    form?: unknown,
    headers?: Record<string, string>,
  ): void {
    const verb = method.toUpperCase();
    const request: NetworkRequest = { method: verb, ...encodeForm(url, verb, form, headers) };
    // Whoever only reads says what in the address; a record may be an order.
    if (verb === 'GET' && typeof form === 'object' && form !== null) request.once = true;
    this._exchange(request, replyType, callback);
  }

  /** Posts fields and a picture, given as a data address, as a file named "file". */
  upload(
    url: string,
    fields: Record<string, unknown>,
    dataUrl: string,
    callback: ReplyCallback | null | undefined,
  ): void {
    const picture = decodeDataUrl(dataUrl);
    if (!picture) {
      this._machine.log(`upload to ${readable(url)}: the picture isn't a Base64 data address`);
      callback?.(UNREACHED);
      return;
    }
    const body = new FormData();
    for (const [name, value] of Object.entries(fields ?? {})) body.append(name, fieldText(value));
    body.append('file', new Blob([picture.bytes], { type: picture.type }), 'file');
    this._exchange({ url, method: 'POST', headers: {}, body }, 'json', callback);
  }

  /** The callback runs outside the guard: an error of its own must not look like a failed request. */
  private async _exchange(
    request: NetworkRequest,
    replyType: ReplyType,
    callback: ReplyCallback | null | undefined,
  ): Promise<void> {
    const answer = await this._answer(request, replyType);
    callback?.(...answer);
  }

  private async _answer(
    request: NetworkRequest,
    replyType: ReplyType,
  ): Promise<[status: number, data?: unknown]> {
    let reply: NetworkReply;
    try {
      reply = await this._machine.network.send(request);
    } catch (error) {
      this._machine.log(`${request.method} ${readable(request.url)} failed: ${error}`);
      return [UNREACHED];
    }
    if (reply.status < 200 || reply.status > 299) return [reply.status];
    try {
      return [DONE, decodeReply(reply.bytes, replyType)];
    } catch {
      this._machine.log(`${request.method} ${readable(request.url)}: the reply isn't JSON`);
      return [UNREADABLE];
    }
  }
}

function decodeReply(bytes: Uint8Array, replyType: ReplyType): unknown {
  if (replyType === 'arraybuffer') {
    return bytes.buffer.slice(bytes.byteOffset, bytes.byteOffset + bytes.byteLength);
  }
  const text = new TextDecoder().decode(bytes);
  return replyType === 'json' ? JSON.parse(text) : text;
}
