import { Box3, Group, type Mesh, Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { CELL } from '../batches/squads.ts';
import type { FieldOptions } from './ground.ts';
import { buildField } from './land.ts';
import { reliefOf } from './relief.ts';

const field = { cols: 8, rows: 14 };

function heightOf(options: FieldOptions): (x: number, z: number) => number {
  const ground = buildField(new Group(), { ...options, low: true });
  const ray = new Raycaster(new Vector3(), new Vector3(0, -1, 0));
  return (x, z) => {
    ray.ray.origin.set(x, 50, z);
    return ray.intersectObject(ground)[0]!.point.y;
  };
}

test('the ground is level where armies fight, and rises behind them', () => {
  const relief = reliefOf({ ...field, terrain: 'field', wallX: 0 });
  const drawn = heightOf({ ...field, terrain: 'field' });
  for (const [x, z, y] of [
    [0, 0, 0],
    [40, 0, 0.2984],
    [0, -40, 8.0872],
  ] as const) {
    expect(relief(x, z)).toBeCloseTo(y, 4);
    expect(Math.abs(drawn(x, z) - y)).toBeLessThan(0.1);
  }
  // Marks lie 0.03 over the ground; reserves come from three rows behind it.
  for (const row of [-3, 0, 13, 16])
    for (const column of [0, 7]) expect(Math.abs(drawn((row - 6.5) * CELL, (column - 3.5) * CELL))).toBeLessThan(0.03);
});

test.each(['city', 'pass'])('what a %s is fought for stands on level ground', (terrain) => {
  const capture = { x: 13.2, z: 0, r: 3 };
  const height = heightOf({ ...field, terrain, siege: true, wallX: 10.8, capture });
  for (const [dx, dz] of [
    [0, 0],
    [3.5, 0],
    [-3, 2],
    [0, -3.8],
  ] as const)
    expect(Math.abs(height(13.2 + dx, dz))).toBeLessThan(0.06);
});

test.each([
  [8, 14],
  [6, 10],
  [12, 20],
])('on %i by %i cells the fleet lies in the water and its soldiers land on sand', (cols, rows) => {
  const height = heightOf({ cols, rows, terrain: 'island' });
  const wet = Array.from({ length: rows }, (_, row) => height((row - (rows - 1) / 2) * CELL, 0) <= 0);
  expect(wet).toEqual(wet.map((_, row) => row < 2));
});

test.each(['field', 'siege', 'city', 'pass'])(
  '%s: nothing stands where reserves walk in, behind the last rows',
  (terrain) => {
    const group = new Group();
    buildField(group, { ...field, terrain, siege: terrain !== 'field', wallX: 3.5 * CELL });
    const { position } = (group.getObjectByName('field:props') as Mesh).geometry.attributes;
    const inTheWay = Array.from({ length: position!.count }, (_, i) => new Vector3().fromBufferAttribute(position!, i))
      .map(({ x, y, z }) => [Math.abs(x) / CELL - field.rows / 2, y, Math.abs(z) / CELL - field.cols / 2] as const)
      .filter(([behind, high, beside]) => behind > 0 && behind < 3 && high > 0.5 && beside < 0);
    expect(inTheWay).toEqual([]);
  },
);

test('isles with senseless numbers stand somewhere all the same', () => {
  const group = new Group();
  const isles = [
    { dir: 'north' },
    { dir: Number.NaN, dist: {}, size: 'big' },
    null,
    { dist: -1e9, size: 1e9, kind: 7 },
  ];
  buildField(group, { ...field, terrain: 'sea', seaBg: { isles } });
  const props = new Box3().setFromObject(group.getObjectByName('field:props')!, true);
  const reach = [...props.min.toArray(), ...props.max.toArray()];
  expect(reach.every((value) => Math.abs(value) < 100)).toBe(true);
});
