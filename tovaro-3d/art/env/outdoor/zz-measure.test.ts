import { test } from 'vitest';
import type { Mesh } from 'three';
import { buildTown } from '../../../../shell/town/town.ts';
import { chunksIn, summary } from '../../../../shell/town/wire.ts';
import { parseCity, mergeChunks } from '../../../model/city.ts';
import { testContext } from '../../../scenes/city/test-context.ts';
import { buildChunk, openScratch } from '../../../scenes/city/chunks/builder.ts';
test('m', () => {
  const town = buildTown('small');
  const now = Date.now();
  const city0 = parseCity(summary(town, now));
  const all = chunksIn(town, { x0: 0, y0: 0, x1: 191, y1: 191 }, true, now) as any;
  const city = mergeChunks(city0, all.chunks, new Map());
  const ctx = testContext(city, 'high');
  ctx.now = now;
  const scratch = openScratch();
  const env = ctx.layers.env;
  const regions = env.regions;
  for (const on of [true, false, true]) {
    (env as any).regions = on ? regions : function* () {};
    for (const [cx, cy] of [[5, 1], [5, 3], [1, 0], [2, 0], [5, 0], [3, 5], [3, 3]] as const) {
      const job = buildChunk(ctx, cx, cy, '', scratch);
      let longest = 0, total = 0, n = 0, at = 0;
      for (;;) {
        const t = performance.now();
        const r = job.next();
        const ms = performance.now() - t;
        total += ms; n++;
        if (ms > longest) { longest = ms; at = n; }
        if (r.done) {
          const out: string[] = [];
          for (const child of r.value.group.children) {
            const mesh = child as Mesh;
            if (!mesh.isMesh || !mesh.userData.merged) continue;
            out.push(`${(mesh.material as any).name || (mesh.material as any).type}:${Math.round(mesh.geometry.index!.count / 300) / 10}k/${Math.round(mesh.geometry.getAttribute('position').count / 100) / 10}kv`);
          }
          console.log(`${on} ${cx},${cy} total ${total.toFixed(1)} longest ${longest.toFixed(1)} at ${at} slices ${n} ${out.join(' ')}`);
          break;
        }
      }
    }
  }
}, 100000);
