// npm run statue: bakes the temple's statue into the data that the page ships.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { deflateSync } from 'node:zlib';
import { withModule } from './load.mjs';
import { root, runTool } from './setup.mjs';

/**
 * Begins with a slash because the module loader gets it as a path from the project's root. The
 * write below needs `join`: `resolve` would take the slash for the disk's root and drop `root`.
 */
const folder = '/tovaro-3d/scenes/temple/statue';
await withModule(`${folder}/bake.ts`, async ({ bakeStatue }) => {
  const { meta, bytes } = await bakeStatue();
  const data = deflateSync(bytes, { level: 9 }).toString('base64');
  const file = join(root, folder, 'baked-data.ts');
  writeFileSync(
    file,
    `/** Written by "npm run statue". */\n\nimport type { BakedMeta } from './baked-meta.ts';\n\n` +
      `export const META: readonly BakedMeta[] = ${JSON.stringify(meta)};\n\nexport const DATA =\n  '${data}';\n`,
  );
  // Brings the generated text into the layout that the linter asks for when `npm test` checks the
  // whole project.
  runTool('@biomejs/biome', 'biome', ['check', '--write', file]);
  for (const { name, vertices, triangles } of meta) console.log(`${name}: ${vertices} corners, ${triangles} faces`);
  // Counts base64 characters, four for every three deflated bytes.
  console.log(`${(data.length / 1024).toFixed(0)} kB of text`);
});
