import { expect, test } from 'vitest';
import { rawTile } from '../../../model/tiles.ts';
import { sampleCity } from '../sample-site.ts';
import { sawPlace } from './workplaces.ts';

test('the saw stands beside the way to the door, wherever there is room for it', () => {
  const hut = { id: 'hut', kind: 'lumber_hut', x: 14, y: 10, w: 4, h: 4, door: { x: 16, y: 14 } };
  const saw = (...grid: object[]) => {
    const city = sampleCity(32, [{ type: 'road', x: 16, y: 14, w: 2, h: 18 }, ...grid], { officials: [hut] });
    return sawPlace(city, (x, y) => rawTile(city, x, y), city.officials[0]!);
  };
  expect(saw()!.x).toBeGreaterThan(19);
  expect(saw({ type: 'water', x: 19, y: 0, w: 13, h: 32 })!.x).toBeLessThan(15);
  expect(saw({ type: 'road', x: 0, y: 0, w: 32, h: 32 })).toBeUndefined();
});
