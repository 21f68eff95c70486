import { Box3, Mesh } from 'three';
import { expect, test } from 'vitest';
import { finish } from '../../../core/frame.ts';
import { Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import type { ModelSite } from '../../kit/site.ts';
import { createCampKit } from './kit.ts';

type Kit = ReturnType<typeof createCampKit>;

function build(draw: (kit: Kit, site: ModelSite) => void, quality: Quality = 'high') {
  const site: ModelSite = { pieces: new Pieces(), anim: [] };
  draw(createCampKit(quality), site);
  const object = site.pieces.build();
  const meshes = object.children.filter((child) => child instanceof Mesh);
  const corners = meshes.reduce((sum, { geometry }) => sum + geometry.getAttribute('position').count, 0);
  return { ...site, meshes, corners, box: new Box3().setFromObject(object) };
}

const annex = (id: string, level: number, building = false, team: number | null = null) =>
  build((kit, site) => void kit.annex(site, { id, level, building, team }));

test.each([
  ['barracks', 4],
  ['horse_stable', 4],
  ['elephant_shed', 5],
])('%s grows with its level and stays near its plot', (id, side) => {
  const whole = [1, 2, 3, 4, 5].map((level) => annex(id, level));
  for (const { box } of whole) {
    expect(box.min.y).toBeGreaterThan(-0.1);
    for (const edge of [-box.min.x, box.max.x, -box.min.z, box.max.z]) expect(edge).toBeLessThan(side / 2 + 0.9);
  }
  // Each second level brings something to the look of the one before.
  expect(whole[1]!.corners).toBeGreaterThan(whole[0]!.corners);
  expect(whole[3]!.corners).toBeGreaterThan(whole[2]!.corners);
  expect([0, -3, 9].map((level) => annex(id, level).corners)).toEqual([0, 0, 4].map((i) => whole[i]!.corners));
  for (const level of [1, 3, 5]) expect(annex(id, level, true).box.max.y).toBeLessThan(whole[level - 1]!.box.max.y);
});

test('an annex that nobody knows is not drawn', () => {
  const known = (id: string) =>
    createCampKit('low').annex({ pieces: new Pieces(), anim: [] }, { id, level: 1, building: false, team: null });
  expect(['barracks', 'kennel', 'constructor'].map(known)).toEqual([true, false, false]);
});

const camp = (size: number, quality?: Quality) =>
  build((kit, site) => finish(kit.slot(site, { size, legion: { color: 0x2a5a9a, emblem: 'lotus' } })), quality);

test('campsites come in three sizes and stay out of the street', () => {
  const sizes = [1, 12, 15, 16, 19, 20, 100].map((size) => camp(size));
  const width = ({ box }: { box: Box3 }) => Math.floor(box.max.x - box.min.x);
  expect(sizes.map(width)).toEqual([0, 1, 1, 3, 3, 5, 5].map((i) => width(sizes[i]!)));
  expect(new Set(sizes.map(width)).size).toBe(3);
  for (const { box } of sizes) expect(Math.max(box.max.z, -box.min.z)).toBeLessThan(10.9);
});

test('slots are few meshes, of materials that outlive them', () => {
  const free = build((kit, site) => finish(kit.slot(site, { size: 12, legion: null })));
  for (const { meshes } of [camp(20), free]) {
    expect(meshes.length).toBeLessThanOrEqual(5);
    expect(meshes.every(({ material }) => [material].flat()[0]!.userData.shared)).toBe(true);
  }
  expect(camp(12, 'low').corners).toBeLessThan(0.8 * camp(12).corners);
});
