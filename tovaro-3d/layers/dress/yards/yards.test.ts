import { Box3, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { sampleOfficial } from '../../../art/buildings/officials/footprints.ts';
import { HeavySlot } from '../../../core/frame.ts';
import { parseCity } from '../../../model/city.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import type { DressFrame, DressKit } from '../api.ts';
import type { Crowd, Figure } from '../figures/crowd.ts';
import { createScenery } from '../scenery.ts';
import { backyardDepth } from './backyard.ts';
import { createYards } from './yards.ts';

const YARDS = (
  'stable granary fish_market teahouse post_office clinic hall school temple pagoda festival_square depot shop ' +
  'smelter carpentry kitchen weaving kiln shipyard'
).split(' ');

const at = (name: string, place: Partial<OfficialBuilding> = {}) => sampleOfficial(name, { x: 28, y: 28, ...place });

const EMPTY = parseCity({ city: { width: 64, height: 64 } });

/**
 * A blank means land that has not arrived.
 */
type Land = (x: number, y: number) => string;

/** Lets the yards of a city be laid out, and shows them for a moment. */
function dress(officials: OfficialBuilding[], land: Land = () => 'g', more: Partial<DressFrame> = {}) {
  // Errors handed to the scenery's callback would otherwise go unnoticed; `run` demands that there
  // are none.
  const failures: unknown[] = [];
  const scenery = createScenery('medium', (error) => failures.push(error));
  const beasts: string[] = [];
  const models = { draught: (kind: string) => void beasts.push(kind) };
  const yards = createYards({ quality: 'medium', scenery, models } as unknown as DressKit);
  const seen: (Figure & { outfit: string })[] = [];
  const crowd = {
    sees: () => true,
    // `push` returns the new length, so the comparison reports every figure as accepted.
    push: (outfit: string, figure: Figure) => seen.push({ ...figure, outfit }) > 0,
  } as unknown as Crowd;
  const city = { ...EMPTY, officials };
  const frame = {
    at: { x: 32, z: 32 },
    t: 0,
    now: 0,
    dt: 0.05,
    city,
    crowd,
    pets: [],
    camp: null,
    tileAt: land,
    ...more,
  };
  // Steps 300 frames of 0.05, 15 seconds in all. `changes` are written into the shared frame and
  // so hold for later runs as well.
  const run = (changes: object = {}) => {
    for (let i = 0; i < 300; i++) {
      // A new slot for each frame, so that heavy work done in one does not use up the next one's
      // share.
      Object.assign(frame, changes, { t: frame.t + 0.05, heavy: new HeavySlot(), camera: new PerspectiveCamera() });
      frame.now = 1000 * frame.t;
      scenery.update(frame as unknown as DressFrame);
      // Emptied before each update: after a run both lists hold the last frame only.
      seen.length = beasts.length = 0;
      yards.update(frame as unknown as DressFrame);
    }
    expect(failures).toEqual([]);
    return yards.stats();
  };
  // `run()` is called here, so a yard has had its first 15 seconds before the test sees it.
  return { run, seen, beasts, scenery, yards, stats: run() };
}

test.each(YARDS.map((name) => at(name)))('the yard of a $id is light, and all in it stand apart', (building) => {
  const { scenery, seen, beasts, stats } = dress([building]);
  // Three indices make a triangle, hence the division below.
  const corners = scenery.meshes().reduce((sum, { geometry }) => sum + geometry.index!.count, 0);
  expect(corners / 3).toBeLessThan(3500);
  expect([stats.near, seen.length > 0]).toEqual([building.id, true]);
  if (building.kind === 'stable') expect(beasts).toEqual(['horse', 'horse', 'elephant']);
  for (const [i, one] of seen.entries())
    for (const other of seen.slice(i + 1))
      expect(Math.hypot(one.x - other.x, one.z - other.z), `${one.outfit} and ${other.outfit}`).toBeGreaterThan(0.6);
});

const kiln = (place: Partial<OfficialBuilding> = {}) => at('kiln', place);

// Rounded bounds of all that was built. The kiln covers 28 to 35 both ways. A yard 6.2 deep ends
// at 21.8, so 22; with a street on row 22 it may not pass 23, and a depth of 4.8 ends at 23.2. A
// street on row 24 leaves too little, and nothing is built.
test.each([
  ['free ground', kiln(), () => 'g', [28, 35, 22, 28]],
  ['a building that faces west', kiln({ facing: 'west' }), () => 'g', [35, 41, 28, 35]],
  ['a building that faces north', kiln({ facing: 'north' }), () => 'g', [28, 35, 35, 41]],
  ['a street close behind it', kiln(), (_, y) => (y === 22 ? 'R' : 'g'), [28, 35, 23, 28]],
  ['a street still closer', kiln(), (_, y) => (y === 24 ? 'R' : 'g'), null],
] satisfies [string, OfficialBuilding, Land, number[] | null][])('a workshop has its yard behind it: %s', (...row) => {
  const [, building, land, expected] = row;
  const { scenery } = dress([building], land);
  const box = new Box3();
  for (const { geometry } of scenery.meshes()) {
    geometry.computeBoundingBox();
    box.union(geometry.boundingBox!);
  }
  const { min, max } = box;
  expect(box.isEmpty() ? null : [min.x, max.x, min.z, max.z].map(Math.round)).toEqual(expected);
});

test('workshops that stand back to back share the ground between them', () => {
  const pair = (apart: number) =>
    [kiln({ id: 'a', y: 30 }), kiln({ id: 'b', y: 23 - apart, facing: 'north' })] as const;
  // The land always fits here, so only the neighbour limits the depth. 10 apart leaves room for
  // two yards of 4.8, which take 9.6; 9 does not, and then neither gets one.
  const depths = (apart: number) => pair(apart).map((one) => backyardDepth(one, pair(apart), () => true));
  expect([14, 11.5, 10, 9].map(depths)).toEqual([
    [6.2, 6.2],
    [5.4, 5.4],
    [4.8, 4.8],
    [undefined, undefined],
  ]);
});

test('a yard waits for its land, and another place under the same name gets another yard', () => {
  const { run, stats } = dress([kiln()], (_, y) => (y < 24 ? ' ' : 'g'));
  expect([stats.near, stats.verts]).toEqual(['', 0]);
  // Waiting does not count as building: `built` is 1 only once the land is there.
  expect(run({ tileAt: () => 'g' })).toMatchObject({ near: 'kiln', workers: 'kiln:1', built: 1 });
  const city = { ...EMPTY, officials: [kiln({ x: 31 })] };
  expect(run({ city })).toMatchObject({ near: 'kiln', built: 2 });
});

test('what stands beside a building is known to those who pass', () => {
  const building = at('teahouse');
  const tables = dress([building]).yards.standing();
  expect(tables.map(({ r }) => r)).toEqual([0.9, 0.9]);
  for (const { x, z } of tables)
    expect([x > building.x, x < building.x + building.w, z > 31]).toEqual([true, true, true]);
  // Pavement everywhere is wide enough to count as a square, so both tables stand; on the sea of
  // the next line none does.
  expect(dress([building], () => 'R').yards.standing()).toHaveLength(2);
  expect(dress([building], () => 's').yards.standing()).toEqual([]);
});

test('nobody walks into the sea or through a house', () => {
  const shipyard = at('shipyard');
  const house = at('fisher_hut', { x: 42, y: 34 });
  const { run, seen } = dress([shipyard, house], (x) => (x < 30 ? 's' : 'g'));
  // Looks at everybody after each of twelve more runs, three minutes in all, so that walkers are
  // met at many points of their way. `run()` returns an object, so the right side is always taken.
  const xs = Array.from({ length: 12 }, () => run() && seen.map(({ x }) => x)).flat();
  expect(Math.min(...xs)).toBeGreaterThanOrEqual(30);
  expect(Math.max(...xs)).toBeLessThan(42);
});

// The gates come out of order on purpose of the case: the march must run from y 12 to 45. The camp
// has 40 rows and is cut after 34, which makes two parts. A single gate has no avenue, and without
// a camp nothing is near.
test('soldiers drill, patrol and march where their camp has room', () => {
  const gate = (y: number) => at('gate', { id: `legion-gate-${y}`, x: 30, y, w: 3, h: 1 } as object);
  const camp = { x0: 20, x1: 40, y0: 10, y1: 49 };
  const land: Land = (x, y) => (y < 15 && x > 27 && x < 34 ? 'O' : 'g');
  const { stats, seen } = dress([gate(45), gate(12), gate(30)], land, { camp });
  expect(stats.near).toBe('__camp0,__camp1,__march');
  expect(seen.filter(({ outfit, z }) => outfit === 'drill' && z === 15.45)).toHaveLength(9);
  expect(stats.walkers.filter(([id]) => id === '__march')).toHaveLength(6);
  expect(dress([gate(12)]).stats.near).toBe('');
});
