import { Group, type Mesh, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { sampleWalls } from '../../../art/buildings/walls/sample.ts';
import { chunkLights } from '../../../art/env/night-lights.ts';
import { HeavySlot } from '../../../core/frame.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import type { Crowd } from '../figures/crowd.ts';
import { createScenery } from '../scenery.ts';
import { createRidges } from './ridges.ts';
import { createRoadScenes } from './road-scenes.ts';

/** What is built of a part in the middle of a town, and what has come to stand there. */
function build(make: (kit: DressKit) => DressPart, land: ReturnType<typeof sampleWalls>) {
  const scenery = createScenery('medium', (error) => expect.unreachable(String(error)));
  const part = make({ quality: 'medium', scenery, group: new Group() } as unknown as DressKit);
  const crowd = { sees: () => true, push: () => true } as Partial<Crowd> as Crowd;
  const at = { x: land.city.width / 2, z: land.city.height / 2 };
  const clearings = () => [{ x: 50, y: 20, r: 4 }];
  const frame = {
    ...land,
    at,
    t: 0,
    dt: 0.05,
    pets: [],
    me: null,
    crowd,
    clearings,
  } as Partial<DressFrame> as DressFrame;
  /** Goes on for some frames, and tells how little stood there meanwhile. */
  const live = (frames: number) => {
    let least = Number.POSITIVE_INFINITY;
    for (let i = 0; i < frames; i++) {
      frame.t += 0.05;
      scenery.update(Object.assign(frame, { heavy: new HeavySlot(), camera: new PerspectiveCamera() }));
      part.update(frame);
      least = Math.min(least, scenery.meshes().length);
    }
    return least;
  };
  live(400);
  const meshes = scenery.meshes();
  return {
    part,
    meshes,
    later(next: DressFrame['clearings']) {
      frame.clearings = next;
      return live(200);
    },
    now: () => scenery.meshes(),
  };
}

const corners = ({ geometry }: Mesh) => {
  const { position } = geometry.attributes;
  return Array.from({ length: position!.count }, (_, i) => [position!.getX(i), position!.getY(i), position!.getZ(i)]);
};

test('scenes stand where the lanterns of wide pavements are, and leave them room', () => {
  const land = sampleWalls(
    Array.from({ length: 64 }, () => 'R'.repeat(64)),
    [{ id: 'north', x: 20, y: 0, w: 3 }],
    [{ id: 'hall', kind: 'hall', x: 45, y: 40, w: 4, h: 4 }],
  );
  const { part, meshes } = build(createRoadScenes, land);
  const site = { ...land, x0: 0, y0: 0, x1: 64, y1: 64 } as Parameters<typeof chunkLights>[0];
  const lanterns = chunkLights(site).posts.filter(({ kind }) => kind === 'lantern');
  expect(lanterns.length).toBeGreaterThan(4);
  expect(part.stats()).toEqual({ spots: lanterns.length / 2, near: lanterns.length / 2 });
  const low = meshes.flatMap(corners).filter(([, y]) => y! < 1.6);
  const room = lanterns.map((lantern) =>
    Math.min(...low.map(([x, , z]) => Math.hypot(x! - lantern.x, z! - lantern.z))),
  );
  expect(Math.min(...room)).toBeGreaterThan(0.15);
});

test('mountains rise on their own tiles only, without gaps between what is built one by one', () => {
  const rows = Array.from({ length: 64 }, (_, y) =>
    Array.from({ length: 64 }, (_, x) => (x > 30 && x < 34 ? 'R' : y > 40 ? 'g' : 'm')).join(''),
  );
  const hut = { id: 'hut', kind: 'hut', x: 10, y: 10, w: 3, h: 3 };
  const { meshes, later, now } = build(createRidges, sampleWalls(rows, [], [hut]));
  const all = meshes.flatMap(corners);
  expect(all.length / 3).toBeGreaterThan(400);
  expect(all.length / 3).toBeLessThan(20_000);
  const risen = all.filter(([, y]) => y! > 0);
  expect(new Set(risen.map(([x, , z]) => rows[Math.floor(z!)]?.[Math.floor(x!)] ?? 'm'))).toEqual(new Set(['m']));
  expect(risen.filter(([x, , z]) => x! > 9 && x! < 14 && z! > 9 && z! < 14)).toEqual([]);
  expect(risen.filter(([x, , z]) => x! > 46 && x! < 55 && z! > 16 && z! < 25)).toEqual([]);
  // Each edge of the surface between two squares of the map belongs to facets on both sides.
  const onSeam = all
    .filter(([x, y]) => Math.abs(x! - 16) <= 0.5 && y! > 0)
    .map((at) => at.map((v) => v!.toFixed(2)).join());
  expect(onSeam.length).toBeGreaterThan(new Set(onSeam).size);
  // A camp that comes or goes changes those beside it, and none is gone meanwhile.
  expect(later(() => [])).toBe(meshes.length);
  expect(now().filter((mesh) => !meshes.includes(mesh)).length).toBeGreaterThan(0);
});
