/*
 * Checks which zone a place gets and which sounds marches make, with no audio output. The march
 * tests pass a `play` that only records, and a fixed server time, so each expected sound follows
 * from the feeds before it.
 */
import { expect, test } from 'vitest';
import type { CityModel } from '../../model/types.ts';
import { createSoundEvents } from './march-sounds.ts';
import { roomZone, zoneFor, zoneKindAt } from './zones.ts';

test.each([
  ['market', false, false, 'town', 'crowd'],
  ['market', true, false, 'night', 'insects'],
  ['docks', true, true, 'night', 'night_waves'],
  ['room_tea', true, false, 'tea', 'room_tone'],
  ['war_battle', true, true, 'war_battle', undefined],
  ['constructor', false, false, 'town', 'wind_field'],
])('%s at night %s, by the sea %s, plays %s with %s', (kind, night, nearSea, music, ambience) => {
  const zone = zoneFor(kind, night, nearSea);
  expect([zone.music, zone.amb[0]?.[0]]).toEqual([music, ambience]);
});

test('a place sounds like its district, then its region, then the sea or the town', () => {
  // The only water is at column 12 of row 10.
  const grid = Array.from({ length: 20 }, (_, y) => (y === 10 ? `${'.'.repeat(12)}~` : '.'.repeat(13)));
  const city = {
    grid,
    districts: [
      { kind: 'market', bounds: [{ x0: 0, y0: 0, x1: 2, y1: 2 }] },
      { kind: 'docks', bounds: [null, { x0: 2, y0: 0, x1: 4, y1: 2 }] },
    ],
    regions: [
      { id: 'crystal_valley', kind: 'mine', x0: 0, y0: 15, x1: 5, y1: 19 },
      { id: 'wood', kind: 'forest', x0: 0, y0: 12, x1: 5, y1: 19 },
    ],
  } as unknown as CityModel;
  // (2, 2) lies in both districts and the first wins; (1, 16) lies in both regions, likewise.
  const kinds = [zoneKindAt(city, 2, 2), zoneKindAt(city, 3, 1), zoneKindAt(city, 1, 16), zoneKindAt(city, 1, 13)];
  expect(kinds.map(({ kind }) => kind)).toEqual(['market', 'docks', 'crystal', 'forest']);
  // Water is looked for on a lattice three tiles wide.
  expect(zoneKindAt(city, 9.5, 10.5)).toEqual({ kind: 'coast', nearSea: true });
  // Column 12 is three tiles from 9 but one from 11, so the lattice steps over it here.
  expect(zoneKindAt(city, 11.5, 10.5)).toEqual({ kind: 'town', nearSea: false });
  expect(zoneKindAt(null, 0, 0)).toEqual({ kind: 'town', nearSea: false });
  // An inherited name such as "toString" must count as unknown.
  expect([roomZone('granary'), roomZone('school'), roomZone('toString')]).toEqual([
    'room_workshop',
    'room_home',
    'room_home',
  ]);
});

const NOW = Date.parse('2030-01-01T00:00:00Z');
/**
 * Half way at `NOW`, so its head is at x = 50. Points and times come in mixed forms on purpose.
 */
const march = (id: string, more: object = {}) => ({
  id,
  path: [[0, 0], { x: 100, y: 0 }],
  departAt: new Date(NOW - 10_000).toISOString(),
  arriveAt: NOW + 10_000,
  ...more,
});

test('watched armies are heard when they set out and when they come home', () => {
  const heard: string[] = [];
  const events = createSoundEvents((name, volume) => heard.push(`${name} ${volume}`));
  const feed = (...marches: object[]) => {
    heard.length = 0;
    events.setMarches({ marches }, NOW);
    return [...heard];
  };
  events.setFocus(['a', '7', 'mine']);
  // The first feed only primes the memory; nothing in it is news.
  expect(feed(march('a'))).toEqual([]);
  // Only b sounds: a is unchanged, c is unwatched, and old left exactly 60 seconds ago, where the
  // limit is below that.
  expect(
    feed(march('a'), march('b', { battleId: 7 }), march('c'), march('old', { mine: true, departAt: NOW - 60_000 })),
  ).toEqual(['march_drum 0.8']);
  // Nobody knows yet whether it has won.
  expect(feed(march('a', { dir: 'back' }), march('c', { dir: 'back' }))).toEqual([]);
  // Only direction and result are remembered, so a new `state` is no change.
  expect(feed(march('a', { dir: 'back', state: 'marching' }))).toEqual([]);
  expect(feed(march('a', { dir: 'back', result: 'win' }))).toEqual(['horn_triumph 0.8']);
  // First seen on its way home, d gets the drum; e has one point and f arrives before it departs,
  // so both are dropped.
  expect(
    feed(
      march('d', { mine: true, dir: 'back' }),
      march('e', { mine: true, path: [[0, 0]] }),
      march('f', { mine: true, arriveAt: 0 }),
    ),
  ).toEqual(['march_drum 0.8']);
});

test('steps are heard near a column, and the nearest camp or stable gives the ambience', () => {
  const heard: [string, number][] = [];
  const events = createSoundEvents((name, volume) => heard.push([name, volume]));
  events.setMarches([march('a'), march('b', { departAt: NOW + 1 })], NOW);
  expect(events.tick(50, 12.5, NOW)).toBeNull();
  expect(heard).toEqual([]);

  // A new instance, because the tick above already put off the next check for steps by a second.
  const near = createSoundEvents((name, volume) => heard.push([name, volume]));
  near.setFocus(['a', 'b']);
  near.setMarches([march('a'), march('b', { departAt: NOW + 1 })], NOW);
  near.setSpots([
    { x: 50, y: 0.5, kind: 'stables' },
    { x: 50, y: -0.5, kind: 'parade' },
  ]);
  // The stables are nearest at 12, beyond their reach of 10. The column is 12.5 away, half of
  // earshot: 0.6 × 0.5² = 0.15.
  expect(near.tick(50, 12.5, NOW)).toBeNull();
  // The parade reaches 14, so 12 is enough. Steps stay at one entry, as the next are due only
  // after 1.3 seconds.
  expect(near.tick(50, -12.5, NOW)).toBe('parade');
  expect(heard).toEqual([['march_steps', 0.15]]);
});
