// The project's pages on a free port of this machine.
import { root } from './setup.mjs';

export async function serve(port = 0, options = {}) {
  const { createServer } = await import('vite');
  const server = await createServer({
    root,
    configFile: false,
    logLevel: 'warn',
    server: { host: '127.0.0.1', port: port || 20000 + Math.floor(Math.random() * 20000), ...options },
    optimizeDeps: { include: ['three'] },
  });
  await server.listen();
  return { url: `http://127.0.0.1:${server.httpServer.address().port}`, close: () => server.close() };
}
