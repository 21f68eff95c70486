// npm run build: finished pages in dist/. Host apps open them from inside their package, straight from
// the file system, so each page gets one classic deferred script, relative addresses and older syntax.
import { cpSync, existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fail, installPackages, root, runTool } from './setup.mjs';

installPackages();
const { build } = await import('vite');
const { bundleTypes } = await import('./types.mjs');

const classicScript = {
  name: 'classic-script',
  enforce: 'post',
  transformIndexHtml: {
    order: 'post',
    handler: (html) => html.replace(/<script type="module" crossorigin/g, '<script defer'),
  },
};

for (const page of ['tovaro-3d', 'zezoduded-web']) {
  if (!existsSync(join(root, page, 'index.html'))) continue;
  await build({
    root: join(root, page),
    configFile: false,
    base: './',
    logLevel: 'warn',
    plugins: [classicScript],
    build: {
      outDir: join(root, 'dist', page),
      emptyOutDir: true,
      target: 'chrome80',
      modulePreload: false,
      assetsInlineLimit: 0,
      chunkSizeWarningLimit: 4000,
      rollupOptions: {
        output: { format: 'iife', entryFileNames: 'main.js', assetFileNames: '[name][extname]' },
      },
    },
  });
  console.log(`dist/${page}/index.html`);
}
cpSync(join(root, 'audio'), join(root, 'dist/tovaro-3d/audio'), { recursive: true });
cpSync(join(root, 'world/countries.json'), join(root, 'dist/world/countries.json'));

const types = join(root, 'dist/tovaro-3d/quil.d.ts');
writeFileSync(types, bundleTypes(join(root, 'tovaro-3d/messages.ts')));
if (!runTool('typescript', 'tsc', ['--noEmit', '--strict', '--ignoreConfig', types]))
  fail('The types for hosts do not stand alone.');
