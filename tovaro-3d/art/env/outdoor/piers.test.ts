import { Box3, Matrix4 } from 'three';
import { expect, test } from 'vitest';
import { rawTile } from '../../../model/tiles.ts';
import { boatShape } from '../boats.ts';
import { sampleCity } from '../sample-site.ts';
import { SIZE } from './moored.ts';
import { harbourOf, type Mooring } from './piers.ts';

const SIDE = 96;

/** A beach along the south, with huts every 14 tiles. */
function bay(huts: number, boats: object[], bounds = { x0: 0, y0: 40, x1: SIDE - 1, y1: 60 }) {
  const officials = Array.from({ length: huts }, (_, i) => ({
    id: `hut${i}`,
    kind: 'fisher_hut',
    x: 6 + 14 * i,
    y: 34,
    w: 4,
    h: 4,
  }));
  const grid = [
    { type: 'beach', x: 0, y: 40, w: SIDE, h: 4 },
    { type: 'sea', x: 0, y: 44, w: SIDE, h: 40 },
  ];
  const regions = [{ id: 'coast', kind: 'coast', ...bounds }];
  return sampleCity(SIDE, grid, { officials, regions, boats });
}

/** What a boat covers of the water; here all bows point south. */
function extentOf({ kind, x, z }: Mooring): Box3 {
  const shape = boatShape(kind, true);
  shape.computeBoundingBox();
  const { min, max } = shape.boundingBox!;
  return new Box3(min.clone(), max.clone().setY(1)).applyMatrix4(
    new Matrix4().makeScale(SIZE, SIZE, SIZE).setPosition(x, 0, z),
  );
}

const fleet = (n: number, more = {}) => Array.from({ length: n }, (_, i) => ({ key: `pet-${i}`, ...more }));

test.each([
  ['small', 6, fleet(25), 24],
  ['big', 1, fleet(9, { ship: 'big_ship' }), 4],
  ['mixed', 1, fleet(4).map((boat, i) => ({ ...boat, ship: i < 2 ? 'big_ship' : 'boat' })), 4],
])('%s boats in port lie at the piers, each with water under it and clear of the others', (_, huts, pets, count) => {
  const city = bay(huts, [...pets, { key: 'sails', atSea: true }]);
  const { piers, boats } = harbourOf(city, []);
  expect([piers.length, boats.length]).toEqual([huts, count]);
  const extents = boats.map(extentOf);
  for (const [i, extent] of extents.entries()) {
    const { min, max } = extent;
    for (const z of [min.z, max.z]) expect(rawTile(city, Math.floor(boats[i]!.x), Math.floor(z))).toBe('s');
    expect(extents.slice(i + 1).some((other) => other.intersectsBox(extent))).toBe(false);
    // The pier's own planks are 1.2 wide.
    expect(piers.some(({ x }) => min.x < x + 1.1 && max.x > x - 0.1)).toBe(false);
  }
});

test('every phone sees the same boats at the same places, whoever has sailed', () => {
  const moored = (count: number, me: number, away?: number) => {
    const boats = fleet(count).map((boat, i) => ({
      ...boat,
      petName: `pet ${i}`,
      mine: i === me,
      ...(i === away && { atSea: true }),
    }));
    return harbourOf(bay(2, boats), []).boats.map(({ name, x, z }) => `${name}: ${x} ${z}`);
  };
  const all = moored(6, 0);
  expect(all).toHaveLength(6);
  expect(moored(6, 5)).toEqual(all);
  expect(moored(6, 5, 2)).toEqual(all.filter((_, i) => i !== 2));
  // In a full harbour the own boat has the last place, also while the player sails.
  const full = moored(30, -1);
  const own = moored(30, 29);
  expect(own.slice(0, -1)).toEqual(full.slice(0, -1));
  expect(own.at(-1)).toBe(full.at(-1)!.replace(/^pet \d+/, 'pet 29'));
  expect(moored(30, 29, 29)).toEqual(own.slice(0, -1));
});

test('a coast that reaches beyond all maps has its piers on this one', () => {
  const bounds = { x0: 0, x1: 1e9, y0: -1e9, y1: 1e9 };
  expect(harbourOf(bay(1, [], bounds), []).piers).toHaveLength(1);
});

test('no pier is built where ships have their berths', () => {
  const near = (berths: { x: number; y: number; r: number }[]) => harbourOf(bay(1, []), berths).piers.map(({ x }) => x);
  expect(near([])).toEqual([8]);
  expect(near([{ x: 5, y: 46, r: 3 }])).toEqual([12]);
  expect(near([{ x: 8, y: 46, r: 9 }])).toEqual([]);
});
