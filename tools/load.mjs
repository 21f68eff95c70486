// Runs a TypeScript module of the project on this machine, for tools that make its data.
import { root } from './setup.mjs';

/** `use` gets what the module at `path` exports. */
export async function withModule(path, use) {
  const { createServer } = await import('vite');
  const server = await createServer({
    root,
    configFile: false,
    logLevel: 'warn',
    appType: 'custom',
    server: { middlewareMode: true, hmr: false, watch: null, ws: false },
    optimizeDeps: { noDiscovery: true },
  });
  try {
    return await use(await server.ssrLoadModule(path));
  } finally {
    await server.close();
  }
}
