import { type Material, Mesh } from 'three';
import { expect, test } from 'vitest';
import { Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { OFFICIALS } from '../../../model/officials.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import type { ModelSite } from '../../kit/site.ts';
import { createOfficialKit } from './kit.ts';

function build(record: Partial<OfficialBuilding>, quality: Quality = 'high') {
  const site: ModelSite = { pieces: new Pieces(), anim: [] };
  const made = createOfficialKit(quality).build(site, { id: '', kind: '', x: 0, y: 0, w: 10, h: 10, ...record });
  const meshes = site.pieces.build().children.filter((child) => child instanceof Mesh);
  return { made, meshes, anim: site.anim };
}

const materials = (meshes: Mesh[]) => new Set(meshes.map((mesh) => mesh.material as Material));

test('kinds without a model are left to the town', () => {
  for (const kind of ['pagoda', '', 'constructor', 'toString']) expect(build({ kind }).made, kind).toBeNull();
});

test.each(OFFICIALS)('%s stands on any footprint', (kind) => {
  for (const side of [undefined, Number.NaN, 0, 1, 2.9, 30]) {
    const { made, meshes } = build({ kind, w: side, h: side } as Partial<OfficialBuilding>);
    expect(Object.values(made!.door ?? {}).every(Number.isFinite)).toBe(true);
    for (const { geometry } of meshes) {
      expect([...geometry.getAttribute('position').array].every(Number.isFinite), `${side}`).toBe(true);
      expect(geometry.boundingBox!.max.y, `${side}`).toBeGreaterThan(0);
    }
  }
});

test('a chunk that is built again brings no new materials', () => {
  for (const kind of OFFICIALS) {
    const first = materials(build({ kind, workshop: 'kiln' }).meshes);
    expect(materials(build({ kind, workshop: 'kiln' }).meshes)).toEqual(first);
    expect([...first].filter((material) => !material.userData.shared)).toEqual([]);
  }
});

test.each([
  ['hall', 10, { x: 0, y: 1.11, z: 2.35, w: 1.28, h: 2.94 }],
  ['lighthouse', 3, { x: 0, y: 0.6, z: 0.82, w: 0.7, h: 1.2 }],
  ['depot', 12, { x: -0.237, y: 0.659, z: -0.869, w: 2.141, h: 1.811 }],
  ['parade_ground', 24, { x: 0, y: 0, z: 11.28, w: 2.68, h: 3.25 }],
])('%s says where its door is', (kind, side, place) => {
  const { door } = build({ kind, w: side, h: side }).made!;
  for (const [key, value] of Object.entries(place)) expect(door![key as keyof typeof door]).toBeCloseTo(value, 2);
});

test('nothing moves on the low tier, and all of it is one mesh but for what shines', () => {
  for (const kind of OFFICIALS) {
    const { anim, meshes } = build({ kind, workshop: 'smelter' }, 'low');
    expect(anim).toEqual([]);
    const veiled = [...materials(meshes)].filter((material) => material.transparent);
    expect(veiled).toHaveLength(kind === 'fisher_hut' ? 1 : 0);
  }
  expect(build({ kind: 'festival_square' }).anim).toHaveLength(1);
  expect(build({ kind: 'workshop', workshop: 'smelter' }).anim).toHaveLength(1);
  expect(build({ kind: 'workshop', workshop: 'constructor' }).anim).toHaveLength(0);
});

test('a mine called after its crystals shows them', () => {
  const glowing = (id: string) => build({ kind: 'mine_cave', id }).meshes.find((mesh) => named(mesh) === 'nightGlow')!;
  const named = (mesh: Mesh) => (mesh.material as Material).name;
  const count = (id: string) => glowing(id).geometry.index!.count;
  expect(count('north_crystal_2')).toBeGreaterThan(count('mine') + 9 * 3 * 12);
});
