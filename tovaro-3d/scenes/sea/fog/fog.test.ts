import { afterEach, beforeEach, expect, test } from 'vitest';
import { openChart, type TestChart } from '../test-chart.ts';
import { litPieces } from './pieces.ts';

test('the host may write down what is explored in four ways', () => {
  expect(litPieces({ bits: '8', chunk: 16 })).toEqual([0]);
  expect(litPieces({ bits: '1', total: 1600 })).toEqual([3]);
  expect(litPieces({ bits: 'F0x', format: 'hex' })).toEqual([0, 1, 2, 3]);
  expect(litPieces({ bits: '0101', chunk: 16 })).toEqual([7, 15]);
  expect(litPieces({ bits: '01' })).toEqual([1]);
  expect(litPieces({ bits: btoa('\x01') })).toEqual([0]);
  expect(litPieces({ bits: btoa('\x80') })).toEqual([7]);
  expect(litPieces({ bits: '***' })).toEqual([]);
  expect(litPieces({ lit: [5, -1, 1600, 2.5, 'x'] })).toEqual([5]);
  expect(litPieces({ bits: '1'.repeat(5000) })).toHaveLength(1600);
});

let chart: TestChart;
beforeEach(() => {
  localStorage.clear();
  chart = openChart({ port: { x: 600, y: 320 } });
});
afterEach(() => chart.dispose());

test('what was explored stays so, and fleets part the clouds while they are there', () => {
  const { fog } = chart.ctx.layers;
  fog.reveal(0, 0);
  expect(fog.state().lit).toBe(34 + 8);
  expect([fog.lit(40, 20), fog.lit(40, 40), fog.lit(-1, 5), fog.lit(640, 5)]).toEqual([true, false, false, true]);
  fog.take({ off: true, lit: [205] });
  expect([fog.lit(300, 300), fog.state().lit]).toEqual([true, 42]);
  fog.take({ off: false });
  expect(fog.lit(300, 300)).toBe(false);
  fog.part([{ x: 300, z: 300, radius: 34 }]);
  expect([fog.lit(327, 300), fog.lit(328, 300)]).toEqual([true, false]);
  fog.part([]);
  expect(fog.lit(300, 300)).toBe(false);
});
