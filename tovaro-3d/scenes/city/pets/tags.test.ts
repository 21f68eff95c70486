import { Group, InstancedMesh } from 'three';
import { expect, test } from 'vitest';
import type { Rect } from '../../../core/label.ts';
import { testContext } from '../test-context.ts';
import { pet as recordOf, smallTown } from '../test-scene.ts';
import type { CityPet, PetEntry } from './pet.ts';
import { createTags, petTags, tagRects, tagTop } from './tags.ts';

const LEGION = { id: 'l1', name: 'กองช้างเผือก', role: 'leader' };

/** Pets with their tags, seen from ten tiles away. */
function crowd(...places: [key: string, name: string, x: number, z: number, legion?: object][]) {
  const ctx = testContext(smallTown(), 'low');
  // On a picture as high as a phone, names need not grow to be read.
  ctx.size.height = 800;
  ctx.camera.position.set(32, 5, 42);
  ctx.camera.lookAt(32, 1, 32);
  ctx.camera.updateMatrixWorld();
  const layer = createTags(ctx);
  for (const [key, name, x, z, legion] of places) {
    const mine = key === '__me';
    const [group, tags] = [new Group(), petTags(mine)];
    group.position.set(x, 0, z);
    const entry = { key, mine, name, record: recordOf(key, x, z, { legion }) } as unknown as PetEntry;
    ctx.pets.set(key, { key, mine, group, tags, entry } as CityPet);
  }
  const pets = [...ctx.pets.values()];
  for (let frame = 0; frame < 60; frame++) {
    for (const one of pets) layer.write(one, one.entry);
    layer.draw(1 / 30);
  }
  const shown = pets.filter(({ tags }) => tags.name.opacity > 0.02);
  const rects = shown.map((pet) => tagRects({ ...ctx, pets: new Map([[pet.key, pet]]) }));
  const signs = ctx.scene.children.find((child) => child instanceof InstancedMesh && child.renderOrder === 20);
  expect(signs).toMatchObject({ count: rects.flat().length });
  return { names: shown.map(({ key }) => key), rects };
}

test('what floats over a pet of a legion stays where it is when the same record comes again', () => {
  const ctx = testContext(smallTown(), 'low');
  ctx.camera.position.set(32, 5, 42);
  ctx.camera.lookAt(32, 1, 32);
  ctx.camera.updateMatrixWorld();
  const layer = createTags(ctx);
  const one = { key: 'a', mine: false, group: new Group(), tags: petTags(false) } as unknown as CityPet;
  one.group.position.set(32, 0, 32);
  ctx.pets.set('a', one);
  const tops = Array.from({ length: 60 }, () => {
    one.entry = {
      key: 'a',
      name: 'Bo',
      record: recordOf('a', 32, 32, { legion: { ...LEGION } }),
    } as unknown as PetEntry;
    layer.write(one, one.entry);
    const top = tagTop(one.tags, ctx.camera);
    layer.draw(1 / 30);
    return top;
  });
  expect(Math.min(...tops.slice(30))).toBeGreaterThan(2);
});

const touch = (a: Rect, b: Rect) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height - 1e-3 && b.y < a.y + a.height - 1e-3;

test.each<[string, Parameters<typeof crowd>, string[]]>([
  ['a name leaves the picture with its pet, also the own one', [['__me', 'มะม่วง', 60, 32, LEGION]], []],
  [
    'a neighbour rises over the name and the plate of the own pet',
    [
      ['__me', 'มะม่วง', 32, 32, LEGION],
      ['a', 'Ginger', 32.4, 31.6],
    ],
    ['__me', 'a'],
  ],
  [
    'short names stand side by side',
    [
      ['__me', 'Bo', 32, 32],
      ['a', 'Mo', 33.2, 32],
      ['b', 'Jo', 30.8, 32],
    ],
    ['__me', 'a', 'b'],
  ],
  [
    'names that would rise too far from their pets are left out, the farthest first',
    [
      ['far', 'ถั่วงอก', 32, 31.4],
      ['__me', 'มะม่วง', 32, 32, LEGION],
      ['b', 'ขนุน', 32.2, 31.9, LEGION],
      ['c', 'ปลาทู', 31.8, 31.8, LEGION],
    ],
    ['__me', 'b'],
  ],
])('%s', (_, places, expected) => {
  const { names, rects } = crowd(...places);
  expect(names).toEqual(expected);
  for (const [i, own] of rects.entries())
    for (const other of rects.slice(i + 1)) for (const a of own) for (const b of other) expect(touch(a, b)).toBe(false);
});
