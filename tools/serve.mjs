// The project's pages on a free port of this machine.
import { root } from './setup.mjs';

// Browsers ask for an icon by themselves; without an answer every page would report a missing file.
const noIcon = {
  name: 'no-icon',
  configureServer(server) {
    server.middlewares.use('/favicon.ico', (_, response) => response.writeHead(204).end());
  },
};

// In the built town the sounds lie beside its page; here they are at home in the project.
const sounds = {
  name: 'sounds',
  configureServer(server) {
    server.middlewares.use((request, _, next) => {
      request.url = request.url.replace(/^\/tovaro-3d\/audio\//, '/audio/');
      next();
    });
  },
};

/** Named at the start: a library that Vite discovers later reloads the page under its user. */
export const libraries = [
  'three',
  'three/addons/environments/RoomEnvironment.js',
  'three/addons/geometries/RoundedBoxGeometry.js',
  'three/addons/utils/BufferGeometryUtils.js',
];

export async function serve(port = 0, options = {}) {
  const { createServer } = await import('vite');
  const server = await createServer({
    root,
    configFile: false,
    logLevel: 'warn',
    plugins: [noIcon, sounds],
    server: { host: '127.0.0.1', port: port || 20000 + Math.floor(Math.random() * 20000), ...options },
    optimizeDeps: { include: libraries },
  });
  await server.listen();
  return { url: `http://127.0.0.1:${server.httpServer.address().port}`, close: () => server.close() };
}
