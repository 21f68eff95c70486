import { expect, test } from 'vitest';
import { sampleCity, sampleSite } from '../sample-site.ts';
import { isStreet } from './ambient.ts';

test('nobody strolls through houses, stalls and flower beds', () => {
  const site = sampleSite(
    sampleCity(32, [{ x: 0, y: 0, w: 28, h: 32, type: 'official' }], {
      districts: [{ id: 'square', kind: 'square', bounds: [{ x0: 0, y0: 0, x1: 31, y1: 31 }] }],
      officials: [{ id: 'hall', kind: 'hall', x: 18, y: 20, w: 6, h: 6 }],
      stalls: [{ id: 'stall', x: 5, y: 2 }],
    }),
  );
  const at = (x: number, y: number) => isStreet(site, x, y);
  expect([at(4, 2), at(17, 20), at(16, 8)]).toEqual([true, true, true]);
  expect([at(5, 2), at(18, 20), at(23, 25), at(14, 8), at(13, 8), at(28, 8), at(40, 8)]).toEqual(Array(7).fill(false));
});
