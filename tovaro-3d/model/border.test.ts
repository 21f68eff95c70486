import { expect, test } from 'vitest';
import { type ChunkStore, mergeChunks, stampOf } from './chunks.ts';
import { parseCity } from './city.ts';

test('where tiles change near a border, what stands beyond it is built anew', () => {
  const store: ChunkStore = new Map();
  const chunk = (cx: number, cy: number, row = '32g') => ({ cx, cy, tilesHash: row, rows: Array(32).fill(row) });
  const summary = { city: { iso3: 'THA', width: 96, height: 96, chunkSize: 32 } };
  const all = [0, 1, 2].flatMap((cy) => [0, 1, 2].map((cx) => chunk(cx, cy)));
  const city = mergeChunks(parseCity(summary), all, store);
  const stamps = (of: typeof city) => [0, 32, 64].map((x) => stampOf(of, { x0: x, y0: 40, x1: x, y1: 40 }));
  const [left, middle, right] = stamps(city);
  expect(left).toBe(middle);
  const changed = mergeChunks(city, [chunk(0, 1, '30g2W')], store);
  expect(stamps(changed)[0]).not.toBe(left);
  expect(stamps(changed)[1]).not.toBe(middle);
  expect(stamps(changed)[2]).toBe(right);
});
