import { readFileSync, statSync } from 'node:fs';
import type { IncomingHttpHeaders } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import { readMultipart } from './multipart';
import type { Call, Route } from './Route';
import type { StateFile } from './StateFile';
import { typeOf } from './typeOf';
import { reasonToRefuse } from './whoAsks';

export interface PlatformRequest {
  method: string;
  /** Path and query, as they stand in the request. */
  url: string;
  /** Name and port by which the platform was asked. */
  host?: string;
  /** The name that the platform has given the browser. */
  browser?: string;
  contentType?: string;
  body?: string | Uint8Array;
}

export interface PlatformReply {
  status: number;
  type: string;
  body: string | Uint8Array;
  /** The name by which the browser is to be known from now on. */
  browser?: string;
  /** Where the body lies; another version is another content. */
  file?: { path: string; version: string };
  /** It's no part of the platform's own pages: browsers may show it, and run nothing that it holds. */
  isShownOnly?: boolean;
}

/** What belongs to works lies below it. Their authors take drawings from wherever they find them. */
const WORKS = '/resource/';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.xml': 'text/xml; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
};

export const plainText = (status: number, body: string): PlatformReply => ({
  status,
  type: 'text/plain; charset=utf-8',
  body,
});

/** A small stand-in for the platform's servers: services first, then files. */
export class Platform {
  constructor(
    private readonly _routes: readonly Route[],
    private readonly _folders: Readonly<Record<string, string>>,
    private readonly _memory: StateFile,
    private readonly _now = Date.now,
  ) {}

  /** Why a request isn't answered; to be asked before its body is read. */
  refusal(method: string, url: string, headers: IncomingHttpHeaders): string | undefined {
    return reasonToRefuse(headers, this._service(method, url.split('?', 1)[0]));
  }

  answer(request: PlatformRequest): PlatformReply {
    const [path, query = ''] = request.url.split(/\?(.*)/s);
    let file: string;
    let call: Call;
    try {
      file = decodeURIComponent(path);
      call = {
        path,
        host: request.host ?? '',
        time: this._now(),
        browser: request.browser,
        query: Object.fromEntries(new URLSearchParams(query)),
        form: readForm(request),
      };
    } catch {
      return plainText(400, 'The request is malformed.');
    }
    const service = this._service(request.method, path);
    if (!service) return this._file(file) ?? plainText(404, `There is nothing at ${file}`);
    const answer = this._memory.step(() => service.answer(call, this._memory));
    return { ...reply(answer, service, call.query.jsonCallBack), browser: call.browser };
  }

  /** Services compare the path as it was sent: a decoded name may hold a "/" of its own. */
  private _service(method: string, path: string): Route | undefined {
    return this._routes.find(each => {
      if (each.method !== method) return false;
      return each.path.endsWith('/') ? path.startsWith(each.path) : path === each.path;
    });
  }

  private _file(path: string): PlatformReply | undefined {
    const mounts = Object.keys(this._folders).filter(mount => path.startsWith(mount));
    if (mounts.length === 0 || path.includes('\0')) return undefined;
    const mount = mounts.reduce((longest, other) => (other.length > longest.length ? other : longest));
    const folder = resolve(this._folders[mount]);
    let file = resolve(join(folder, path.slice(mount.length)));
    if (file !== folder && !file.startsWith(folder + sep)) return undefined;
    if (path.endsWith('/')) file = join(file, 'index.html');
    const state = statSync(file, { throwIfNoEntry: false });
    if (!state?.isFile()) return undefined;
    const body = readFileSync(file);
    return {
      status: 200,
      // Some pictures have their width, or more of what they are, behind the whole name.
      type: TYPES[extname(file).replace(/_.*$/, '')] ?? typeOf(body),
      body,
      file: { path: file, version: `${state.mtimeMs} ${state.size}` },
      isShownOnly: mount === WORKS,
    };
  }
}

function readForm({ contentType = '', body }: PlatformRequest): Record<string, unknown> {
  if (!body?.length) return {};
  if (contentType.includes('multipart')) return readMultipart(contentType, Buffer.from(body));
  const text = Buffer.from(body).toString();
  return contentType.includes('json') ? JSON.parse(text) : Object.fromEntries(new URLSearchParams(text));
}

/**
 * What readers have sent goes out as data, text or a photograph, whatever it is. An answer that a page asked for by a
 * callback name comes wrapped in a call of it, for scripts that read it.
 */
function reply(answer: unknown, { shownAs }: Route, callback?: string): PlatformReply {
  if (answer === undefined) return plainText(404, 'There is no such record.');
  if (answer instanceof Uint8Array) return { status: 200, type: TYPES['.jpg'], body: answer };
  if (typeof answer === 'string') {
    const text = plainText(200, answer);
    return shownAs === 'image' ? { ...text, type: TYPES['.svg'] } : text;
  }
  const json = JSON.stringify(answer);
  if (callback && /^[\w$.]+$/.test(callback)) return plainText(200, `${callback}(${json})`);
  return { status: 200, type: TYPES['.json'], body: json };
}
