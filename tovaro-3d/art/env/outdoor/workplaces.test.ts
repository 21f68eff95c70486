import { expect, test } from 'vitest';
import { rawTile } from '../../../model/tiles.ts';
import { sampleCity } from '../sample-site.ts';
import { standingAt } from '../standing.ts';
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

test('whoever passes goes round what stands in the yard, also beyond the edge of its chunk', () => {
  const hut = { id: 'hut', kind: 'lumber_hut', x: 25, y: 10, w: 4, h: 4, door: { x: 27, y: 14 } };
  const city = sampleCity(64, [], { officials: [hut] });
  const tileAt = (x: number, y: number) => rawTile(city, x, y);
  const saw = sawPlace(city, tileAt, city.officials[0]!)!;
  const streets = { city, tileAt, quality: 'high' as const };
  expect(saw.x).toBeGreaterThan(31);
  for (const along of [-1.2, 0, 1.2]) expect(standingAt(streets, saw.x, saw.z + along, 0.1)).not.toEqual([]);
  expect(standingAt(streets, 27.5, 16.5, 0.4)).toEqual([]);
});
