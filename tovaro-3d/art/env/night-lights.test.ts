import { expect, test } from 'vitest';
import { LIGHT_TILES, type LightMap, LightSheet, paintLightMap } from './light-map.ts';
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
  const column = (map: LightMap, x: number) => Array.from({ length: 128 }, (_, y) => map.pixels[(y * 128 + x) * 4]!);
  const [west, east] = maps as [LightMap, LightMap];
  const [before, last, first, after] = [column(west, 126), column(west, 127), column(east, 0), column(east, 1)];
  expect(Math.max(...last)).toBeGreaterThan(100);
  for (const [y, red] of last.entries()) {
    const slope = Math.max(Math.abs(red - before[y]!), Math.abs(first[y]! - after[y]!));
    expect(Math.abs(red - first[y]!)).toBeLessThanOrEqual(slope + 2);
  }
});

test('the ground around the camera shows its own light, and none of places far away or gone', () => {
  const sheet = new LightSheet(4);
  const lit = (x0: number, red: number): LightMap => ({ x0, z0: 32, pixels: new Uint8ClampedArray(64).fill(red) });
  const [here, far] = [lit(64, 10), lit(64 + LIGHT_TILES, 20)];
  const red = () => (sheet.texture.image.data as Uint8Array)[(4 * 32 + 8) * 4];
  const seen = [here.x0, far.x0, here.x0].map((x) => {
    sheet.show([here, far], x, 40);
    return red();
  });
  sheet.show([far], here.x0, 40);
  expect([...seen, red()]).toEqual([10, 20, 10, 0]);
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
