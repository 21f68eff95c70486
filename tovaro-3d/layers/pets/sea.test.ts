/*
 * Checks fishing trips from finding the sea to coming home, on maps that are plain functions from
 * column and row to a letter. `fisher` dresses a pet and plays single frames of a task of 1000 s,
 * so a moment in seconds is also the share of the trip in thousandths. Distances are read as the
 * pet's offset along z, from a place at 5.5, 5.5. Pets given the same sea kit share one sea and
 * have to avoid each other there.
 */
import { expect, test } from 'vitest';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { PetTask } from '../../model/types.ts';
import type { Shore } from './api.ts';
import { findSea } from './sea/open-sea.ts';
import { phaseOf } from './sea/phase.ts';
import { createSeaKit } from './sea.ts';

const inland = () => 'g';
/** Sea from this row on. */
const coast = (row: number) => (_: number, y: number) => (y >= row ? 's' : 'c');

test('The open sea is found from its shore', () => {
  expect(findSea(inland, 5.5, 5.5)).toBeNull();
  // The same kind of coast, but 8.5 rows away, counts as no sea at all.
  expect(findSea(coast(14), 5.5, 5.5)).toBeNull();
  expect(findSea(coast(8), 5.5, 5.5)).toMatchObject({ x: 0, z: 1, shore: 3 });
  // Two tiles of water right beside the pet are not enough for a sea.
  const puddle = (x: number, y: number) => (y === 6 && (x === 5 || x === 6) ? 's' : 'g');
  expect(findSea(puddle, 5.5, 5.5)).toBeNull();
});

/**
 * One second from the epoch on, so that `now` in milliseconds reads as thousandths of the trip.
 */
const TIMES = { startedAt: new Date(0).toISOString(), endsAt: new Date(1000).toISOString() };
/**
 * Times come as numbers, as ISO strings and as words that are no time; a phase without a readable
 * start or end must still give a usable share.
 */
const phases = [
  { name: 'board', startsAt: 100, endsAt: new Date(200).toISOString() },
  { name: 'drift', startsAt: 'soon', endsAt: 300 },
  { name: 'net', startsAt: 300, endsAt: 'late' },
];

test.each<[PetTask, number, string, number]>([
  [TIMES, 100, 'board', 1],
  [TIMES, 250, 'sail_out', 0.5],
  [TIMES, 800, 'net', 1],
  [TIMES, 5000, 'sail_back', 1],
  [{}, 5000, 'board', 0],
  [{ phases }, 50, 'board', 0],
  [{ phases }, 150, 'board', 0.5],
  [{ phases }, 250, 'drift', 0],
  [{ phases }, 400, 'sail_back', 1],
])('A trip by its times: %o at %d is "%s"', (task, now, name, share) => {
  const phase = phaseOf(task, now);
  expect(phase.name).toBe(name);
  expect(phase.share).toBeCloseTo(share);
});

function fisher(sea = createSeaKit('high'), key = 'pet') {
  const pets = createPetKit('low');
  const parts = pets.buildLook({ form: 'dragon' }, 'pink');
  pets.dress(parts, 'sea_fish');
  // Counted once the pet is dressed, so only what the sea kit hangs on the root counts as a boat.
  // The fishing line hangs elsewhere.
  const before = parts.root.children.length;
  return {
    parts,
    sea,
    boats: () => parts.root.children.length - before,
    /** A frame of a task of 1000 s; gives how far out the pet is. */
    at(seconds: number, task: PetTask, shore: Partial<Shore> = {}) {
      const times = { startedAt: TIMES.startedAt, endsAt: new Date(1e6).toISOString() };
      // The order of a frame: `pose` comes last, because it sets the hand, the float and the
      // heading for a pet at sea.
      pets.dress(parts, task.activity ?? '');
      pets.animate(parts, seconds, 0.03, 0);
      const here = { x: 5.5, z: 5.5, height: 0, yaw: 0.5, boat: undefined, tileAt: coast(6), ...shore };
      sea.pose(parts, key, { id: '1', ...times, ...task }, { seconds, serverMs: 1000 * seconds, near: true }, here);
      return sea.offsetOf(key)?.z ?? null;
    },
  };
}

test('A pet steps into its boat, sails out, and is back ashore when the task is over', () => {
  const { at, sea, parts, boats } = fisher();
  const trip = { activity: 'sea_fish' };
  expect(at(0, trip)).toBe(0);
  // A tenth of the time goes to boarding, so the boat still lies at its mooring, 1.3 out.
  expect(at(100, trip)).toBeCloseTo(1.3);
  expect(at(600, trip)).toBeCloseTo(10.3);
  expect(parts.hand.visible).toBe(false);
  expect(parts.root.rotation.y).toBeCloseTo(-0.5);
  expect(at(1000, trip)).toBeCloseTo(1.3);
  expect(boats()).toBe(1);

  expect(at(1001, { activity: 'fish' })).toBeNull();
  // Another activity makes another trip, and the old one is brought ashore first, boat and all.
  expect(boats()).toBe(0);
  expect(parts.hand.visible).toBe(true);
  // The sea lies along z, so the heading is atan2(0, 1) less the place's own yaw of 0.5.
  expect(parts.root.rotation.y).toBeCloseTo(-0.5);
  sea.forget('pet', parts);
  expect(parts.root.rotation.y).toBe(0);
  expect(parts.root.position.toArray()).toEqual([0, 0, 0]);
});

test('A boat lies on the sea, however high the pier is', () => {
  const heights = [0, 0.12].map((height) => {
    const { at, sea } = fisher();
    at(600, { activity: 'sea_fish' }, { height });
    // The offset starts at the pet's ground; adding the height gives the level of the boat itself.
    return height + sea.offsetOf('pet')!.y;
  });
  expect(heights[1]).toBeCloseTo(heights[0]!);
});

test('Inland there is no boat, until tiles of the sea arrive', () => {
  const { at, parts, boats } = fisher();
  expect(at(600, { activity: 'sea_fish' }, { tileAt: inland })).toBeNull();
  expect([boats(), parts.hand.visible, parts.float.visible]).toEqual([0, true, true]);
  // Works within the same second: the wait between two searches applies only once some way has
  // been found.
  expect(at(600, { activity: 'sea_fish' })).toBeCloseTo(10.3);
});

test('A sea that arrives in pieces is looked at again', () => {
  const { at } = fisher();
  const task = { activity: 'sea_fish' };
  // Rows from 9 on are still unknown, which leaves a short way that is not yet certain.
  const shallows = (x: number, y: number) => (y < 9 ? coast(6)(x, y) : ' ');
  expect(at(600, task, { tileAt: shallows })).toBeLessThan(3);
  // More than a second later the search runs again, and the longer way replaces the course.
  expect(at(601.5, task)).toBeCloseTo(10.3);
});

test('Boats from one place keep clear of each other, moored and at sea', () => {
  const sea = createSeaKit('high');
  const fleet = ['a', 'b', 'c', 'd'].map((key) => ({ key, ...fisher(sea, key) }));
  const task = { activity: 'sea_fish' };
  for (const [seconds, room] of [
    [100, 2],
    [600, 4],
  ] as const) {
    // All boats are placed before any is measured; each course is laid with regard to those
    // already afloat.
    for (const { at } of fleet) at(seconds, task);
    const places = fleet.map(({ key }) => sea.offsetOf(key)!);
    for (const [i, place] of places.entries()) {
      expect(place.z).toBeGreaterThan(1);
      for (const other of places.slice(i + 1)) expect(place.distanceTo(other)).toBeGreaterThan(room);
    }
  }
});

test('A boat turns before the water ends', () => {
  const lake = (_: number, y: number) => (y >= 6 && y < 14 ? 's' : 'g');
  const out = fisher().at(600, { activity: 'sea_fish' }, { tileAt: lake, boat: 'big_ship' })!;
  // Water ends at row 14, and the 2 leaves room for the ship ahead of its middle.
  expect(5.5 + out + 2).toBeLessThan(14);
});

// A ship in the task's details goes before one in the task, and that before the pet's own. Beyond
// the mooring at 1.3, the far ground stretches 9 to 13.5, which makes 14.8.
test.each<[string, PetTask, unknown, number]>([
  ['the task names the ship', { detail: { ship: 'big_ship' } }, 'boat', 14.4],
  ['an unknown ship is a small boat', { ship: 'constructor' }, 'big_ship', 10.3],
  ['the own ship', {}, 'big_ship', 14.4],
  ['a far ground', { detail: { far: true } }, 'boat', 14.8],
])('How far a boat sails: %s', (_, task, boat, distance) => {
  expect(fisher().at(600, { activity: 'sea_fish', ...task }, { boat })).toBeCloseTo(distance);
});
