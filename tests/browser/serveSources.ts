import { fileURLToPath } from 'node:url';
import { createServer, type ViteDevServer } from 'vite';

/** Serves the repository's own modules to test pages; `packages` are those that the pages import. */
export async function serveSources(...packages: string[]): Promise<ViteDevServer> {
  const server = await createServer({
    configFile: false,
    root: fileURLToPath(new URL('../..', import.meta.url)),
    logLevel: 'error',
    server: { port: 0, hmr: false },
    optimizeDeps: { include: packages, noDiscovery: true },
  });
  return server.listen();
}
