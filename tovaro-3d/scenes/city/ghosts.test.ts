import { Group, Mesh, MeshLambertMaterial } from 'three';
import { expect, test } from 'vitest';
import { box } from '../../core/shapes.ts';
import { tag } from '../../model/chunk-site.ts';
import type { Chunk } from './chunks/chunk.ts';
import { createGhosts } from './ghosts.ts';
import type { CityPet } from './pets/pet.ts';
import { testContext } from './test-context.ts';
import { smallTown } from './test-scene.ts';

test('what stands by itself lets the own pet through, and is solid again afterwards', () => {
  const ctx = testContext(smallTown(), 'low');
  const own = new MeshLambertMaterial();
  const house = new Mesh(box(), own);
  const ground = tag(new Mesh(box(), new MeshLambertMaterial()), { ground: true });
  for (const mesh of [house, ground]) mesh.scale.setScalar(4);
  const group = new Group().add(new Group().add(house), ground);
  group.updateMatrixWorld(true);
  ctx.chunks.set('0,0', { key: '0,0', group } as unknown as Chunk);
  const pet = new Group();
  pet.position.z = -8;
  ctx.pets.set('__me', { group: pet } as CityPet);
  const ghosts = createGhosts(ctx);
  const look = (x: number) => {
    ctx.camera.position.set(x, 1, 10);
    ghosts.update();
    return house.material;
  };
  expect(look(0)).toMatchObject({ transparent: true, opacity: 0.22 });
  expect(look(30)).toBe(own);
  look(0);
  ctx.cam.follow = false;
  expect(look(0)).toBe(own);

  // The chunk is built anew while its house is a ghost: nothing else knows of the house's material then.
  ctx.cam.follow = true;
  look(0);
  ctx.chunks.clear();
  let freed = 0;
  own.addEventListener('dispose', () => freed++);
  ghosts.dispose();
  expect(freed).toBe(1);
  expect(ground.material.transparent).toBe(false);
});
