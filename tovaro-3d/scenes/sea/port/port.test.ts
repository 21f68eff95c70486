import { expect, test } from 'vitest';
import { isWater } from '../chart/grid.ts';
import { surfH } from '../land/ground.ts';
import { openChart } from '../test-chart.ts';
import { berthNumber } from './port.ts';

test('berths are called by their number', () => {
  expect(['b01', 'b12', 'north', 'b00'].map(berthNumber)).toEqual(['1', '12', 'north', 'b00']);
});

test('whoever walks the pier stands on its planks', () => {
  const chart = openChart({}, ['3D', 'DPL', '3D']);
  expect([surfH(chart.ctx.grid, 1.1, 1.1), surfH(chart.ctx.grid, 1.9, 1.5)]).toEqual([0.5, 0.5]);
  chart.dispose();
});

test('no edge of an island stands out of the water, and narrow land holds together', () => {
  // A beach, and a tongue of one tile's width.
  const rows = ['12D', '2D3b7D', '2D3b7D', '2D8b2D', '2D3b7D', '12D'];
  const { ctx, dispose } = openChart({}, rows);
  const at = (x: number, z: number) => surfH(ctx.grid, x, z);
  for (let y = 0; y < 6; y++)
    for (let x = 0; x < 12; x++) if (isWater(ctx.grid.at(x, y))) expect(at(x + 0.5, y + 0.5)).toBeLessThan(-0.2);
  for (const [x, z] of [
    [2, 1],
    [5, 3],
    [10, 4],
    [2, 2.5],
  ] as const)
    expect(at(x, z)).toBeLessThan(-0.2);
  for (let x = 3.5; x < 9.5; x += 0.1) expect(at(x, 3.5)).toBeGreaterThan(0.15);
  // Without a step, whichever tile one asks.
  for (const [x, z] of [
    [4, 2.2],
    [3.5, 2],
    [5, 3.4],
    [4.3, 3],
  ] as const)
    expect(Math.abs(at(x - 1e-6, z - 1e-6) - at(x + 1e-6, z + 1e-6))).toBeLessThan(1e-3);
  dispose();
});

test('what arrives later moves the islands’ things onto the real ground and leaves no old ones', () => {
  const building = { x: 14, y: 14, w: 2, h: 2, door: { x: 15, y: 16 } };
  const bounds = { x0: 8, y0: 8, x1: 22, y1: 22 };
  const landing = { x: 15, y: 20, boatX: 15, boatY: 21 };
  const island = { id: 'l', kind: 'lighthouse', cx: 15, cy: 15, bounds, landing, building, discovered: true };
  const nodes = [{ id: 1, kind: 'tree', x: 12, y: 12 }];
  const chart = openChart({ islands: [island], lighthouse: true, nodes });
  const { ctx } = chart;
  const { landmarks, land } = ctx.layers;
  const { memory } = ctx.stage.renderer.info;
  ctx.layers.fog.take({ off: true });
  const draw = () => {
    chart.lookAt(15, 15, 30);
    landmarks.update(0);
    ctx.stage.renderer.render(ctx.stage.scene, ctx.stage.camera);
    return memory.geometries;
  };
  landmarks.build();
  const before = draw();
  const [keeper] = landmarks.figures;
  expect(keeper!.at.y).toBeLessThan(1);

  ctx.grid.put({ x0: 0, y0: 8, rows: Array.from({ length: 15 }, () => '8D15T') });
  land.build({ cx: 0, cy: 0 });
  landmarks.build();
  // The chunk's ground is new, the rest has only been exchanged.
  expect(draw()).toBe(before + 1);
  expect(landmarks.figures).toHaveLength(1);
  expect(landmarks.figures[0]!.at.y).toBeCloseTo(surfH(ctx.grid, 16.7, 17.1) + 1.2);
  chart.dispose();
});
