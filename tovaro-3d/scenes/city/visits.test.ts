import { afterEach, expect, test, vi } from 'vitest';
import { normMe, normPet } from '../../model/pets.ts';
import type { CityModel } from '../../model/types.ts';
import { peekRenderer } from '../../services/gl/renderer.ts';
import { createWorldScene } from './scene.ts';
import { meadow } from './test-context.ts';

const NOW = Date.UTC(2026, 10, 23, 4);

afterEach(() => vi.useRealTimers());

/** One of everything that a chunk can hold. */
function town(level: number): CityModel {
  const iso = (ms: number) => new Date(NOW + ms).toISOString();
  const owner = { key: 'own' };
  const tile = (x: number, y: number) =>
    y === 60 ? (x === 40 || x === 41 ? 'G' : 'W') : x < 8 ? 's' : y === 30 ? 'R' : y < 20 ? 'F' : 'g';
  const city = meadow(
    160,
    64,
    {
      officials: [
        { id: 'temple', kind: 'temple', x: 50, y: 34, w: 8, h: 8, door: { x: 54, y: 42 }, name: 'วัด' },
        { id: 'hall', kind: 'hall', x: 36, y: 22, w: 8, h: 6, facing: 'south', name: { th: 'ศาลากลาง' } },
        { id: 'pagoda', kind: 'pagoda', x: 70, y: 34, w: 4, h: 4 },
        { id: 'x', kind: 'unheard_of', x: 76, y: 34, w: 4, h: 4 },
      ],
      plots: [
        { id: 'a', x: 20, y: 34, w: 4, h: 4, owner, building: { level, shop: 'ก๋วยเตี๋ยว', portal: 1 } },
        { id: 'b', x: 26, y: 34, w: 4, h: 4, owner, building: { level: 4, shop: true } },
        { id: 'c', x: 32, y: 34, w: 4, h: 4, owner, building: { level: 1, state: 'building', endsAt: iso(60_000) } },
        { id: 'd', x: 38, y: 34, w: 4, h: 4 },
      ],
      fields: ['paddy', 'orchard', 'garden', 'flowerbed', 'pond', 'field'].map((ground, i) => ({
        id: ground,
        ground,
        x: 20 + 5 * i,
        y: 42,
        w: 4,
        h: 4,
        crop: { stage: 'ripe', seedId: 'mango' },
        lease: { key: 'own', pvp: { on: true } },
      })),
      stalls: [{ id: 's', x: 46, y: 48, owner }],
      teleports: [{ id: 't', x: 48, y: 48, kind: 'main' }],
      gates: [{ id: 'g', x: 40, y: 60, w: 2, h: 1 }],
      nodes: ['gold_vein', 'tree', 'horse_ranch', 'x'].map((kind, i) => ({
        id: kind,
        kind,
        x: 60 + 4 * i,
        y: 48,
        owner: { name: 'มะลิ' },
        legion: { id: 'l', color: '#c04020' },
      })),
    },
    tile,
  );
  city.ver = { '*': level };
  return city;
}

test('visits with streaming, rebuilds and overviews leave nothing on the GPU', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance', 'requestAnimationFrame', 'cancelAnimationFrame'] });
  const el = document.createElement('div');
  el.style.cssText = 'width:48px;height:48px';
  document.body.append(el);
  const errors: string[] = [];

  function visit(): number[] {
    const scene = createWorldScene(el, town(1), { quality: 'high', onError: (code) => errors.push(code) })!;
    scene.setMe(normMe({ pet: { key: 'own', color: 'pink', pos: { x: 40, y: 31 } } }));
    scene.setOthers([normPet({ key: 'b', color: 'blue', pos: { x: 44, y: 31 } })]);
    const frames = (count: number) => vi.advanceTimersByTime(16 * count);
    frames(5);
    expect(peekRenderer(el)!.info.memory.geometries).toBeGreaterThan(20);
    scene.setCity(town(2));
    frames(3);
    scene.centerOn(150, 30);
    frames(8);
    scene.setOverview(true);
    frames(6);
    scene.dispose();
    const { memory, programs } = peekRenderer(el)!.info;
    return [memory.geometries, memory.textures, programs!.length];
  }

  visit();
  const settled = visit();
  for (let i = 0; i < 2; i++) expect(visit()).toEqual(settled);
  expect(errors).toEqual([]);
});
