/*
 * Times how long army rooms take to build and counts their visible meshes and sprites, in high and
 * low detail. Each room is built, finished, animated once, counted and disposed of, three times
 * over; the figures are printed and nothing is asserted.
 */
import { Scene } from 'three';
import { test } from 'vitest';
import { troopAtlas } from '../../../../art/war/atlas.ts';
import { disposeTree } from '../../../../core/dispose.ts';
import { createRoomKit } from '../../kit/room-kit.ts';
import { builderFor } from '../builders.ts';

test('measure', () => {
  const t0 = performance.now();
  // Reading the atlas here keeps the cost of its first use out of the first room's time.
  troopAtlas().map;
  const t1 = performance.now();
  troopAtlas().normal;
  const out: string[] = [`atlas ${Math.round(t1 - t0)} normal ${Math.round(performance.now() - t1)}`];
  for (const kind of [
    'hall',
    'barracks',
    'horse_stable',
    'elephant_shed',
    'legion_hall',
    'legion_barracks',
    'legion_workshop',
    'legion_warehouse',
    'legion_training',
  ])
    for (const low of [false, true]) {
      const times = [];
      let calls = 0;
      for (let i = 0; i < 3; i++) {
        const scene = new Scene();
        const start = performance.now();
        // The colour differs from run to run, so a later run cannot reuse what was made for an
        // earlier team colour.
        const spec = {
          kind,
          level: 5,
          stable: { adults: 9, foals: 4 },
          legion: { color: 0x2a5a9a + i, emblem: 'lotus' },
        };
        const built = createRoomKit(scene, spec, low);
        const size = builderFor(spec)!(built.kit);
        const mid = performance.now();
        built.finish(size);
        times.push(`${Math.round(mid - start)}+${Math.round(performance.now() - mid)}`);
        built.animate(1);
        calls = 0;
        scene.traverseVisible((o) => {
          if ((o as any).isMesh || (o as any).isSprite) calls++;
        });
        disposeTree(scene);
        built.dispose();
      }
      out.push(`${kind} ${low ? 'low' : 'high'} ${times.join(' ')} ms, ${calls} objects`);
    }
  console.log(out.join('\n'));
}, 60000);
