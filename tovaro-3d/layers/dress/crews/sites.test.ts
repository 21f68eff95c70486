import { expect, test } from 'vitest';
import { sampleCity } from '../../../art/env/sample-site.ts';
import { rawTile } from '../../../model/tiles.ts';
import type { CityModel } from '../../../model/types.ts';
import { sitesNear } from './sites.ts';

const HERE = { x: 16, z: 16 };

/** Who works there, by site; null where one has to wait. */
function crewsOf(city: CityModel) {
  const sites = [...sitesNear(city, (x, y) => rawTile(city, x, y), HERE, 40, 'medium')];
  return Object.fromEntries(
    sites.map(({ key, crew }) => {
      const all = crew();
      return [
        key.split(' ')[0],
        all && [...all.workers.map(({ outfit }) => outfit), ...all.pushers.map(() => 'barrow')].join(' '),
      ];
    }),
  );
}

test('a large quarry has its people, and a city that has other land has none of them', () => {
  const nodes = [
    { id: 'q', kind: 'stone_quarry', x: 16, y: 18 },
    { id: 'v', kind: 'iron_vein', x: 3, y: 3 },
    { id: 'd', kind: 'dirt_pit', x: 5, y: 3 },
  ];
  const rock = { type: 'mine', x: 10, y: 12, w: 13, h: 10 };
  const crews = crewsOf(sampleCity(32, [rock], { nodes }));
  expect(crews).toEqual({ 'q:10,12': 'shipwright smith smith plain plain barrow', 'n:v': 'smith', 'n:d': '' });
  expect(crewsOf(sampleCity(32, [], { nodes }))).toEqual({ 'n:q': 'smith', 'n:v': 'smith', 'n:d': '' });
});

test('two saw logs where the hut has its trestle, once the land around it is known', () => {
  const hut = { id: 'hut', kind: 'lumber_hut', x: 14, y: 10, w: 4, h: 4, door: { x: 16, y: 14 } };
  const city = sampleCity(32, [{ type: 'road', x: 16, y: 14, w: 2, h: 18 }], { officials: [hut] });
  expect(crewsOf(city)).toEqual({ 'o:hut': 'plain plain' });
  const grid = city.grid.map((row, y) => (y > 15 ? ' '.repeat(row.length) : row));
  expect(crewsOf({ ...city, grid })).toEqual({ 'o:hut': null });
});

test('nobody works in the gardens behind houses', () => {
  const fields = Array.from({ length: 20 }, (_, i) => ({
    id: `${i % 2 ? 'y-' : ''}${i}`,
    x: i,
    y: 3,
    w: 3,
    h: 3,
    ground: 'garden',
  }));
  const crews = Object.entries(crewsOf(sampleCity(32, [], { fields })));
  expect(crews.some(([key]) => key.includes('y-'))).toBe(false);
  const busy = crews.filter(([, crew]) => crew === 'farmer').length;
  expect(busy).toBeGreaterThan(0);
  expect(busy).toBeLessThan(crews.length);
});
