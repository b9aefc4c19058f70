import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname, join } from 'node:path';
import { browserIn, cookieOf } from './browserCookie';
import { Compressor } from './Compressor';
import { Platform, type PlatformReply, plainText } from './Platform';
import { partOf } from './partOf';
import { allRoutes } from './routes/all';
import { keptRoutes } from './routes/kept';
import { StateFile } from './StateFile';
import { settings } from './settings';

/** Only this machine reaches the platform: it knows no accounts. */
const HOST = 'localhost';

/**
 * Bytes. Ten bookmarks of a work that takes an hour have some hundred thousand, the picture of a save less; but browsers
 * keep five million letters, and may send them as one text.
 */
const BODY_LIMIT = 8 * 1024 * 1024;

const FORBIDDEN = 403;
const TOO_LARGE = 413;
const FAILED = 500;

export interface RunningPlatform {
  /** The address to open, without a closing "/". */
  url: string;
  close(): void;
}

/** Starts the platform at the wanted port or the next free one; port 0 takes any. */
export async function serve(port = settings.port, stateFile = settings.stateFile): Promise<RunningPlatform> {
  const routes = [...allRoutes, ...keptRoutes(join(dirname(stateFile), 'browsers'))];
  const platform = new Platform(routes, settings.folders, new StateFile(stateFile));
  const compressor = new Compressor();
  const server = createServer((request, response) => respond(platform, compressor, request, response));
  let wanted = port;
  while (!(await listen(server, wanted))) wanted++;
  return {
    url: `http://${HOST}:${(server.address() as AddressInfo).port}`,
    close: () => {
      server.close();
      server.closeAllConnections();
    },
  };
}

/** False when the port is taken. */
function listen(server: Server, port: number): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const onError = (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolve(false);
      else reject(error);
    };
    server.once('error', onError);
    server.listen(port, HOST, () => {
      server.off('error', onError);
      resolve(true);
    });
  });
}

async function respond(
  platform: Platform,
  compressor: Compressor,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const reply = await answer(platform, request);
  const { range, 'accept-encoding': accepted } = request.headers;
  const [body, coding] = await compressor.pack(reply, accepted);
  const hasParts = reply.file && !coding && typeof body !== 'string';
  const part = hasParts ? partOf(body, range) : undefined;
  response.writeHead(part?.status ?? reply.status, {
    'Content-Type': reply.type,
    ...(hasParts && { 'Accept-Ranges': 'bytes' }),
    ...(part && { 'Content-Range': part.place }),
    'Cache-Control': 'no-cache',
    Vary: 'Accept-Encoding',
    // What readers have sent is what the platform says that it is.
    ...(!reply.file && { 'X-Content-Type-Options': 'nosniff' }),
    ...(reply.isShownOnly && { 'Content-Security-Policy': 'sandbox' }),
    ...(reply.browser && { 'Set-Cookie': cookieOf(reply.browser) }),
    ...(coding && { 'Content-Encoding': coding }),
  });
  response.end(part?.body ?? body);
}

async function answer(platform: Platform, request: IncomingMessage): Promise<PlatformReply> {
  const { method = 'GET', url = '/', headers } = request;
  // Without the query, which may carry a login.
  const name = `${method} ${url.split('?', 1)[0]}`;
  const refuse = (status: number, reason: string) => {
    console.error(`${name} refused: ${reason}`);
    return plainText(status, reason);
  };
  try {
    const reason = platform.refusal(method, url, headers);
    if (reason) return refuse(FORBIDDEN, reason);
    const body = await readBody(request);
    if (!body) return refuse(TOO_LARGE, `it has more than ${BODY_LIMIT} bytes`);
    const browser = browserIn(headers.cookie);
    return platform.answer({
      method,
      url,
      host: headers.host,
      browser,
      contentType: headers['content-type'],
      body,
    });
  } catch (error) {
    console.error(`${name} failed:`, error);
    return plainText(FAILED, 'The platform failed; its console says why.');
  }
}

/** Nothing when there is too much. The rest still goes by: browsers look at an answer when they have sent all. */
async function readBody(request: IncomingMessage): Promise<Buffer | undefined> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > BODY_LIMIT) chunks.length = 0;
    else chunks.push(chunk);
  }
  return size > BODY_LIMIT ? undefined : Buffer.concat(chunks);
}
