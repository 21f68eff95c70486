// npm run build: finished pages in dist/.
import { cpSync, existsSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { bundle } from './bundle.mjs';
import { fail, installPackages, root, runTool } from './setup.mjs';

// Has to run before vite is imported below, since vite is itself an installed package.
installPackages();
const { hostTypes } = await import('./types.mjs');
for (const page of ['tovaro-3d', 'zezoduded-web']) {
  if (!existsSync(join(root, page, 'index.html'))) continue;
  await bundle(page, `dist/${page}`);
  console.log(`dist/${page}/index.html`);
}
// Copied only after bundling, as bundle() empties dist/tovaro-3d first and would delete the
// sounds.
cpSync(join(root, 'audio'), join(root, 'dist/tovaro-3d/audio'), { recursive: true });
cpSync(join(root, 'world/countries.json'), join(root, 'dist/world/countries.json'));

// What the view says, by its source text, for hosts that bring other words.
const { runnerImport } = await import('vite');
const words = {};
const texts = join(root, 'tovaro-3d/services/text');
const { LANGUAGES } = (await runnerImport(join(texts, 'text.ts'), { logLevel: 'warn' })).module;
/**
 * A language whose column is null gets no entries; column 0 would stay.
 */
const columns = Object.entries(LANGUAGES).filter(([, { column }]) => column !== null);
for (const file of readdirSync(texts).filter((name) => name.endsWith('words.ts'))) {
  const { module } = await runnerImport(join(texts, file), { logLevel: 'warn' });
  // Each exported table maps a source text to its row. If "de" has column 1, the row ['x', 'y']
  // under 'Walk' gives words.Walk = { de: 'y' }. Empty cells are skipped, and a source text met
  // again replaces the earlier entry.
  for (const [source, row] of Object.values(module).flatMap(Object.entries))
    if (Array.isArray(row))
      words[source] = Object.fromEntries(
        columns.flatMap(([lang, { column }]) => (row[column] ? [[lang, row[column]]] : [])),
      );
}
writeFileSync(join(root, 'dist/tovaro-3d/words.json'), `${JSON.stringify(words, null, 2)}\n`);

const types = join(root, 'dist/tovaro-3d/quil.d.ts');
writeFileSync(types, hostTypes());
// Compiled by itself, so a type that is used but not declared in it fails here.
if (!runTool('typescript', 'tsc', ['--noEmit', '--strict', '--ignoreConfig', types]))
  fail('The types for hosts do not stand alone.');
