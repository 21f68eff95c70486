import { expect, test } from 'vitest';
import { type LightMap, paintLightMap } from './light-map.ts';
import { chunkLights, houseLit } from './night-lights.ts';
import { sampleCity, sampleSite } from './sample-site.ts';

const paved = Array.from({ length: 64 }, () => 'R'.repeat(64));

test('lamps stand where the tiles say, once each', () => {
  const { posts, halos } = chunkLights(sampleSite(sampleCity(64, paved)));
  const count = (kind: string) => posts.filter((post) => post.kind === kind).length;
  expect([count('plaza'), count('lantern'), count('street'), halos.length]).toEqual([4, 11, 0, 19]);
});

test('light runs on across the border between two chunks', () => {
  const city = sampleCity(64, paved, {
    gates: [{ x: 35, y: 10, w: 4, h: 2 }],
    officials: [{ id: 'hall', kind: 'hall', x: 36, y: 20, w: 8, h: 9, door: { x: 35, y: 24 } }],
    stalls: [{ id: 's', x: 31, y: 40, npc: {} }],
  });
  const maps = [0, 1].map((column) => {
    const site = sampleSite(city, column);
    return paintLightMap(chunkLights(site).lights, site.x0, site.y0, 128)!;
  });
  const edge = (map: LightMap, x: number) =>
    Array.from({ length: 128 }, (_, y) => (map.image.data as Uint8Array)[(y * 128 + x) * 4]!);
  const [west, east] = [edge(maps[0]!, 127), edge(maps[1]!, 0)];
  expect(Math.max(...west)).toBeGreaterThan(100);
  for (const [y, red] of west.entries()) expect(Math.abs(red - east[y]!)).toBeLessThanOrEqual(1);
});

test('houses shine towards their street, whether it is named by a word or a letter', () => {
  const x = [8, 9, 10, 11].find((at) => houseLit(at, 8))!;
  const shine = (facing: string, level: number) => {
    const plots = [{ id: 'p', x, y: 8, w: 4, h: 4, facing, building: { level } }];
    return chunkLights(sampleSite(sampleCity(32, [], { plots }))).lights;
  };
  expect(shine('west', 2)).toEqual(shine('w', 2));
  expect(shine('w', 2)[0]).toMatchObject({ x: x + 0.9, r: 2.3, a: expect.closeTo(0.71) });
  expect(shine('north', 4)).toHaveLength(3);
});
