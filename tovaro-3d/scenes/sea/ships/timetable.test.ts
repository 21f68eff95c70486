import { expect, test } from 'vitest';
import type { Point } from '../../../core/motion.ts';
import { parseSummary } from '../summary.ts';
import { createNpcFleet, type ShipPose } from './timetable.ts';

const MINUTE = 60_000;
const router = { route: (from: Point, to: Point) => [from, to] };
const chart = (spots: number) =>
  parseSummary({
    sea: { city: 'THA', scene: 'THA~sea', width: 640, height: 640 },
    port: { x: 600, y: 320, berths: [{ id: 'c', kind: 'cargo', x: 584, y: 310 }] },
    fishingSpots: Array.from({ length: spots }, (_, i) => ({ id: i, x: 300 + 60 * i, y: 200 + 40 * (i % 3) })),
  })!;

test('the cargo ship comes, lies at its berth and leaves by the clock', () => {
  const fleet = createNpcFleet(chart(0), router);
  // 330 tiles and a few across, at 2.4 tiles a second.
  const way = (Math.hypot(330.5, 13.5) / 2.4) * 1000;
  const state = (t: number) => {
    const [ship] = fleet.at(t) as [ShipPose?];
    return ship ? (ship.docked ? 'docked' : ship.x > 580 ? 'near' : 'far') : 'gone';
  };
  const slot = 180 * MINUTE * 1000;
  const times = [-way - 1000, 1000 - way, -1000, 1000, 29 * MINUTE, 30 * MINUTE + 1000, 30 * MINUTE + way + 1000];
  expect(times.map((t) => state(slot + t))).toEqual(['gone', 'far', 'near', 'docked', 'docked', 'near', 'gone']);
  fleet.setSchedule({ everyMinutes: 0, stayMinutes: 0 });
  expect([state(slot + 1000), state(slot + way + 1000)]).toEqual(['near', 'gone']);
});

test.each([1, 2, 5])('with %i grounds no boat jumps', (spots) => {
  const fleet = createNpcFleet(chart(spots), router);
  let before = fleet.at(0);
  expect(before.filter(({ kind }) => kind === 'npc_boat')).toHaveLength(Math.min(4, spots));
  for (let t = 1000; t < 100 * MINUTE; t += 1000) {
    const now = fleet.at(t);
    for (const { id, x, y } of now) {
      const last = before.find((one) => one.id === id);
      if (last) expect(Math.hypot(x - last.x, y - last.y)).toBeLessThan(2.6);
    }
    before = now;
  }
});
