import { Scene } from 'three';
import { test } from 'vitest';
import { createRoomKit } from './kit/room-kit.ts';
import { builderFor } from './rooms/builders.ts';
test('t', () => {
  for (let round = 0; round < 3; round++)
  for (const spec of [{ kind: 'hall' }, { kind: 'shop' }, { kind: 'teahouse' }, { kind: 'school' }, { kind: 'clinic' }, { kind: 'post_office' }, ...['smelter','carpentry','weaving','kiln','kitchen'].map((workshop) => ({ kind: 'workshop', workshop }))]) {
    const scene = new Scene();
    const a = performance.now();
    const built = createRoomKit(scene, spec, false);
    const size = builderFor(spec)!(built.kit);
    const b = performance.now();
    built.finish(size);
    const c = performance.now();
    let n = 0, tri = 0, calls = 0;
    scene.traverse((o: any) => { if (o.isMesh && o.visible) { calls++; n += o.geometry.getAttribute('position').count; tri += (o.geometry.index?.count ?? 0) / 3; } });
    if (round === 2) console.log(JSON.stringify(spec), 'build', (b - a).toFixed(0), 'finish', (c - b).toFixed(0), 'vertices', n, 'tri', tri, 'meshes', calls);
  }
});
