import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Compressor } from './Compressor';
import { Platform, type PlatformReply } from './Platform';
import { allRoutes } from './routes/all';
import { StateFile } from './StateFile';
import { settings } from './settings';

/** Only this machine reaches the platform: it knows no accounts. */
const HOST = 'localhost';

export interface RunningPlatform {
  /** The address to open, without a closing "/". */
  url: string;
  close(): void;
}

/** Starts the platform at the wanted port or the next free one; port 0 takes any. */
export async function serve(port = settings.port, stateFile = settings.stateFile): Promise<RunningPlatform> {
  const platform = new Platform(allRoutes, settings.folders, new StateFile(stateFile));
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
  let reply: PlatformReply;
  try {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk);
    reply = platform.answer({
      method: request.method ?? 'GET',
      url: request.url ?? '/',
      host: request.headers.host,
      contentType: request.headers['content-type'],
      body: Buffer.concat(chunks),
    });
  } catch (error) {
    // Without the query, which may carry a login.
    console.error(`${request.method} ${request.url?.split('?', 1)[0]} failed:`, error);
    reply = { status: 500, type: 'text/plain', body: 'The platform failed; its console says why.' };
  }
  const [body, coding] = await compressor.pack(reply, request.headers['accept-encoding']);
  response.writeHead(reply.status, {
    'Content-Type': reply.type,
    'Cache-Control': 'no-cache',
    Vary: 'Accept-Encoding',
    ...(coding && { 'Content-Encoding': coding }),
  });
  response.end(body);
}
