import { expect, test } from 'vitest';
import { headPose, readColumns } from './columns.ts';
import { layNext } from './way.ts';

test('armies that meet pass each other, as far as the road is wide enough', () => {
  const nudge = <P>(point: P) => point;
  const march = (...path: number[][]) => ({ id: path.join(), path, departAt: 0, arriveAt: 40_000, dir: 'out' });
  const meet = (rows: string) => {
    const tileAt = (_: number, y: number) => rows[y] ?? 'W';
    const there = [0, 2];
    const back = [40, 2];
    return readColumns([march(there, back), march(back, there)], { tileAt, nudge }).map(
      (column) => Math.round(100 * headPose(column, 20_000).z) / 100,
    );
  };
  expect([meet('WRRRW'), meet('WWRWW')]).toEqual([
    [1.7, 3.3],
    [2.15, 2.85],
  ]);
  // Ground that comes later moves those who are on their way.
  let known = 0;
  const tileAt = (x: number, y: number) => (x < known ? 'WRRRW'[y]! : ' ');
  const [column] = readColumns([march([0, 1], [40, 1])], { tileAt, nudge });
  const after = (more: number) => {
    known = more;
    layNext([column!], 7, { tileAt, nudge });
    return [column!.centered, Math.round(10 * headPose(column!, 20_000).z) / 10];
  };
  expect([after(0), after(30), after(50)]).toEqual([
    [false, 0.7],
    [false, 1.7],
    [true, 1.7],
  ]);
});
