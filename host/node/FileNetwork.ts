import type { Network, NetworkReply, NetworkRequest } from '../Machine';
import { decodeDataUrl } from '../net/dataUrl';

/** What a request gets: a text, bytes, or a record that goes out as JSON; a number is a bare HTTP status. */
export type Answer = string | Uint8Array | object | number;

/** Answers a request, or leaves it to the files with undefined. Throwing means that the request never went out. */
export type AnswerRequest = (request: NetworkRequest) => Answer | undefined | Promise<Answer | undefined>;

const NOT_FOUND = 404;

/** Answers requests from a list of files and a function, and knows whether any is under way. */
export class FileNetwork implements Network {
  /** Every request so far. */
  readonly requests: NetworkRequest[] = [];
  underWay = 0;

  /** Files are found by whole address, or by the end of its path. */
  constructor(
    private readonly _files: Record<string, Answer> = {},
    private readonly _answer: AnswerRequest = () => undefined,
  ) {}

  async send(request: NetworkRequest): Promise<NetworkReply> {
    const data = decodeDataUrl(request.url);
    if (data) return { status: 200, bytes: data.bytes, contentType: data.type };
    this.requests.push(request);
    this.underWay++;
    try {
      return toReply((await this._answer(request)) ?? this._find(request.url) ?? NOT_FOUND);
    } finally {
      this.underWay--;
    }
  }

  private _find(url: string): Answer | undefined {
    if (url in this._files) return this._files[url];
    const path = `/${url.split(/[?#]/, 1)[0]}`;
    const name = Object.keys(this._files).find(each => path.endsWith(`/${each}`));
    return name === undefined ? undefined : this._files[name];
  }
}

function toReply(answer: Answer): NetworkReply {
  if (typeof answer === 'number') return { status: answer, bytes: new Uint8Array() };
  if (answer instanceof Uint8Array) return { status: 200, bytes: answer };
  if (typeof answer === 'string') return { status: 200, bytes: new TextEncoder().encode(answer) };
  return {
    status: 200,
    bytes: new TextEncoder().encode(JSON.stringify(answer)),
    contentType: 'application/json',
  };
}
