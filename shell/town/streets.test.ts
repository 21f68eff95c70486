/*
 * Builds a small town from a fixed seed, passes it through the wire format and the client's
 * parser, and walks the ways between its gates and doors. Each way is tried as the server's raw
 * path, as a pet's path after onRoads and, for some starts, as an army's path beside the way. All
 * three are checked against the same list of things standing in the streets, and only the raw path
 * may run into them.
 */
import { expect, it } from 'vitest';
import { standingAt } from '../../tovaro-3d/art/env/standing.ts';
import { beside, posSmooth } from '../../tovaro-3d/layers/live/marches/track.ts';
import { asideOn, lay } from '../../tovaro-3d/layers/live/marches/way.ts';
import { mergeChunks } from '../../tovaro-3d/model/chunks.ts';
import { parseCity } from '../../tovaro-3d/model/city.ts';
import { posAtSmooth } from '../../tovaro-3d/model/pets.ts';
import type { CityContext } from '../../tovaro-3d/scenes/city/context.ts';
import { onRoads, streetsOf } from '../../tovaro-3d/scenes/city/paths.ts';
import { createTileReader } from '../../tovaro-3d/scenes/city/tiles.ts';
import { iso } from './records.ts';
import { buildTown } from './town.ts';
import { lengthOf, Ways } from './ways.ts';
import { chunksIn, summary } from './wire.ts';

it('has things on its streets, and no way between gates and doors leads anybody into them', () => {
  const town = buildTown('small', 7, 1_800_000_000_000);
  const { width, height } = town.map;
  const { chunks } = chunksIn(town, { x0: 0, y0: 0, x1: width - 1, y1: height - 1 }, true, town.born);
  const city = mergeChunks(parseCity(summary(town, town.born)), chunks, new Map());
  const tileAt = createTileReader(() => city);
  // The mines and dress layers report nothing standing, so hits come from the other things
  // streetsOf collects.
  const layers = { mines: { standing: () => [] }, dress: { standing: () => [] } };
  const ctx = { data: { city }, tileAt, quality: 'high', tick: 0, layers } as unknown as CityContext;
  const streets = streetsOf(ctx);
  const doors = [
    ...town.gates.map(({ x, y, w, h }) => ({ x: x + (w >> 1), y: y + (h >> 1) })),
    ...town.officials.map(({ door }) => door),
  ];
  const ways = new Ways(town);
  const startedAt = iso(town.born);
  const hits = { server: 0, pet: 0, army: 0 };
  for (const [i, from] of doors.entries())
    for (const to of doors.slice(i + 1)) {
      const path = ways.find(ways.near(from)!, ways.near(to)!);
      if (!path || path.length < 2) continue;
      const long = lengthOf(path);
      // One second per tile of length, so the walker can turn a distance into a time: 2.5 tiles
      // along is 2500 ms after born.
      const task = { kind: 'move', path, startedAt, endsAt: iso(town.born + 1000 * long) };
      // Samples the way every quarter tile and returns 1 at the first hit, so the counters count
      // ways, not collisions.
      const meets = (at: (d: number) => { x: number; z: number }, wide: number): number => {
        for (let d = 0; d < long; d += 0.25) {
          const { x, z } = at(d);
          if (standingAt(streets, x, z, wide).length > 0) return 1;
        }
        return 0;
      };
      const walker = (walk: typeof task) => (d: number) => {
        const { x, y } = posAtSmooth(walk, null, town.born + 1000 * d)!;
        return { x: x + 0.5, z: y + 0.5 };
      };
      hits.server += meets(walker(task), 0.3);
      hits.pet += meets(walker(onRoads(ctx, task) as typeof task), 0.3);
      // Armies are tried only from every fifth start: 0, 5, 10 and so on.
      if (i % 5 > 0) continue;
      const way = lay(path, { tileAt, nudge: (point) => point, streets: () => streets });
      hits.army += meets((d) => beside(posSmooth(way.path, d), 0, asideOn(way, d, 0.85)), 0.8);
    }
  expect(hits).toEqual({ server: expect.any(Number), pet: 0, army: 0 });
  // Proves that the raw ways do meet obstacles; without it the two zeros would also pass in a town
  // with empty streets.
  expect(hits.server).toBeGreaterThan(100);
});
