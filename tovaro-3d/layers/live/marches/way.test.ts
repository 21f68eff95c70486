/*
 * Lays ways over made-up towns and checks how far aside of them one goes. Some tests read whole
 * columns, others ask a way directly through `asideOn`. The later ones change the ground or the
 * camps behind the routes and call `layNext`, which is what makes a way take notice.
 */
import { expect, test } from 'vitest';
import { sampleCity, sampleSite } from '../../../art/env/sample-site.ts';
import type { Streets } from '../../../art/env/standing.ts';
import { headPose, placeOn, readColumns } from './columns.ts';
import { beside, posSmooth } from './track.ts';
import { asideOn, isLined, keepLines, lay, layNext } from './way.ts';

const nudge = <P>(point: P) => point;

test('armies that meet keep aside, but never so far that they leave a gate', () => {
  // Forty tiles in 40,000 ms: at 20,000 the head is halfway.
  const march = (...path: number[][]) => ({ id: path.join(), path, departAt: 0, arriveAt: 40_000, dir: 'out' });
  const meet = (rows: string) => {
    const tileAt = (_: number, y: number) => rows[y] ?? 'W';
    const there = [0, 2];
    const back = [40, 2];
    return readColumns([march(there, back), march(back, there)], { tileAt, nudge }).map(
      (column) => Math.round(100 * headPose(column, 20_000).z) / 100,
    );
  };
  // The middle is at 2.5 in the world, and neither street has room for more than the 0.35 that
  // everyone keeps.
  expect([meet('WRRRW'), meet('WWRWW')]).toEqual([
    [2.15, 2.85],
    [2.15, 2.85],
  ]);
  // On an avenue they pass each other, and are back in the middle before its gate.
  const avenue = (x: number, y: number) => (x > 18 && x < 22 ? 'WWRRRWW' : 'RRRRRRR')[y] ?? 'W';
  const ways = [march([0, 3], [40, 3]), march([40, 3], [0, 3])];
  const [out, back] = readColumns(ways, { tileAt: avenue, nudge });
  // Each distance counts from its own start, so `40 - x` puts the one coming back beside the
  // other.
  const apart = (x: number) => placeOn(back!, 40 - x).z - placeOn(out!, x).z;
  // Tile 8 is clear of the narrowing, which begins five tiles before the gate; at 20 only twice
  // 0.35 is left.
  expect([apart(8), apart(20)].map((one) => Math.round(10 * one) / 10)).toEqual([1.9, 0.7]);
  // Ground that comes later moves those who are on their way.
  let known = 0;
  const tileAt = (x: number, y: number) => (x < known ? 'WRRRW'[y]! : ' ');
  const [column] = readColumns([march([0, 1], [40, 1])], { tileAt, nudge });
  const after = (more: number) => {
    known = more;
    // With a single column every frame number falls on it, and without streets it is laid again at
    // each call until it is centred.
    layNext([column!], 7, { tileAt, nudge }, 0);
    return [column!.centered, Math.round(100 * headPose(column!, 20_000).z) / 100];
  };
  // Row 1 holds until tiles show that the road's middle is row 2. At 30 the way has moved already
  // but stays open, as its far end is still unknown.
  expect([after(0), after(30), after(50)]).toEqual([
    [false, 1.15],
    [false, 2.15],
    [true, 2.15],
  ]);
});

test('whoever walks or drives goes round what stands on a wide street', () => {
  // Lamps stand on tiles 20,4 and 36,4: one off the middle of this street.
  const city = sampleCity(
    48,
    Array(48)
      .fill(0)
      .map((_, y) => ('OOORRRRRO'[y] ?? 'W').repeat(48)),
  );
  const { tileAt } = sampleSite(city);
  const streets = () => ({ city, tileAt, quality: 'low' as const });
  const there = { x: 6, y: 5 };
  const back = { x: 46, y: 5 };
  // Both directions, so that the lamps stand once on the left and once on the right.
  for (const [from, to] of [[there, back] as const, [back, there] as const]) {
    const way = lay([from, to], { tileAt, nudge, streets });
    for (const wide of [0.4, 0.9])
      for (const side of [1, -1] as const)
        for (let at = 0; at < way.path.total; at += 0.25) {
          // Each width and side has a line of its own, looked for at the first question and kept
          // in the way.
          const aside = asideOn(way, at, wide, side);
          const { x, z } = beside(posSmooth(way.path, at), 0, aside);
          for (const lamp of [20.5, 36.5]) expect(Math.hypot(x - lamp, z - 4.5)).toBeGreaterThan(wide + 0.2);
          // The road is five tiles wide, so 2.5 from its middle is the kerb.
          expect(Math.abs(aside) + wide).toBeLessThan(2.5);
        }
  }
});

test('whoever would walk into a yard that has come into reach goes over to another line', () => {
  const city = sampleCity(48, Array(48).fill('R'.repeat(48)));
  const { tileAt } = sampleSite(city);
  const bare = { city, tileAt, quality: 'low' as const, camps: [] };
  let now: Streets = bare;
  const routes = { tileAt, nudge, streets: () => now };
  const way = lay(
    [
      { x: 4, y: 21 },
      { x: 44, y: 21 },
    ],
    routes,
  );
  const placeAt = (at: number) => beside(posSmooth(way.path, at), 0, asideOn(way, at, 0.8));
  // This first question also enters the line in the way; `layNext` looks again only where a line
  // is known.
  const { x, z } = placeAt(20);
  // A new `camps` array, as changes are noticed by identity and not by content.
  now = { ...bare, camps: [{ x, z, r: 0.8 }] };
  const gapAt = (ms: number) => {
    layNext([way], 0, routes, ms);
    const place = placeAt(20);
    return Math.hypot(place.x - x, place.z - z);
  };
  // The first call only sets the goal. From then on 100 ms at 0.8 tiles per second allow 0.08 a
  // step, below the 0.1 checked.
  const gaps = Array.from({ length: 60 }, (_, i) => gapAt(1000 + 100 * i));
  expect(gaps[0]).toBe(0);
  // Nobody jumps aside.
  for (const [i, gap] of gaps.entries()) expect(gap - (gaps[i - 1] ?? 0)).toBeLessThan(0.1);
  // The yard's radius and the walker's half width, 0.8 each.
  expect(gaps.at(-1)).toBeGreaterThan(1.6);
});

test('whoever is on its way keeps a line while it is told of again, and while ground arrives', () => {
  const cityOf = (known: number) => sampleCity(48, Array(48).fill('R'.repeat(known).padEnd(48)));
  const half = cityOf(30);
  let city = half;
  const tileAt = (x: number, y: number) => city.grid[y]?.[x] ?? ' ';
  const routes = { tileAt, nudge, streets: (): Streets => ({ city, tileAt, quality: 'low', camps: [] }) };
  const laid = () =>
    lay(
      [
        { x: 4, y: 21 },
        { x: 44, y: 21 },
      ],
      routes,
    );
  const way = laid();
  // Asked only so that the line gets looked for and kept.
  asideOn(way, 10, 0.8);
  const again = laid();
  keepLines(again, way);
  // The new way takes over the lines, and with them the mark that ground is missing.
  expect([again.centered, isLined(again, 0.8)]).toEqual([false, true]);
  // It has to be another record of the town: with the same one an uncentred way is left as it is.
  city = cityOf(48);
  layNext([again], 0, routes, 0);
  // Laying again starts without lines, so those known before are looked for at once.
  expect([again.centered, isLined(again, 0.8)]).toEqual([true, true]);
});
