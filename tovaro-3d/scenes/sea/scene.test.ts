import { expect, test, vi } from 'vitest';
import { drawNothing } from '../../core/test-drawing.ts';
import { sharedRenderer } from '../../services/gl/renderer.ts';
import { createSeaScene } from './scene.ts';
import { parseSummary } from './summary.ts';

drawNothing();

const rows = ['6D20b6D', ...Array<string>(30).fill('5D8.8T6M5D'), '32~'];
const at = (x: number, y: number) => ({ x, y });
const summary = parseSummary({
  sea: { city: 'THA', scene: 'THA~sea', width: 64, height: 64 },
  zones: [{ id: 'near', center: at(40, 40), ring: [0, 300] }],
  islands: [
    { id: 'a', kind: 'lighthouse', cx: 12, cy: 12, building: { ...at(10, 10), w: 3, h: 3 }, landing: at(4, 12) },
    { id: 'b', kind: 'pirate_cove', cx: 20, cy: 20 },
  ],
  fishingSpots: [{ id: 's', ...at(50, 50), zone: 'near' }],
  wrecks: [{ id: 'w', ...at(50, 40) }],
  nodes: [{ id: 'n', kind: 'tree', ...at(14, 14), region: 'isle_a' }],
  port: {
    ...at(44, 40),
    pier: { x0: 40, y0: 39, x1: 60, y1: 41 },
    berths: [{ id: 'c', kind: 'cargo', ...at(40, 36) }],
  },
  pirate: true,
  lighthouse: true,
})!;

test('a place that the server does not know lies on the chart, and nothing is built up to it for ever', () => {
  const none = 2147483647;
  const nowhere = { x: none, y: none };
  const read = parseSummary({
    sea: { width: 64, height: 48 },
    zones: [{ id: 'near', center: nowhere, ring: [0, 300] }],
    islands: [
      { id: 'a', cx: 5, cy: 5, landing: { ...at(4, 5), boatX: none, boatY: none } },
      { id: 'b', cx: 9, cy: 9, landing: nowhere },
    ],
    port: { ...at(50, 20), pier: { x0: 40, y0: 19, x1: none, y1: -none } },
  })!;
  const [near, far] = read.islands.map(({ landing }) => landing);
  expect(near).toEqual({ x: 4, y: 5, boatX: 12, boatY: 13 });
  expect(far).toMatchObject({ x: 63, y: 47 });
  expect(read.port.pier).toEqual({ x0: 40, y0: 0, x1: 63, y1: 19 });
  // The view of the whole chart shows the waters around it.
  expect(read.zones[0]!.center).toEqual({ x: 63, y: 47 });
});

test('a visit to the sea leaves nothing behind on the GPU', async () => {
  const el = document.createElement('div');
  el.style.cssText = 'width:120px;height:160px';
  document.body.append(el);
  let [before, after]: [unknown, unknown] = [null, {}];
  // What the page keeps for later visits comes with whatever sails by first: a leak would grow with every visit.
  for (let visit = 0; visit < 6 && JSON.stringify(before) !== JSON.stringify(after); visit++) {
    const onError = vi.fn();
    const scene = createSeaScene(el, summary, { quality: 'medium', onError })!;
    const now = Date.now();
    const pos = { ...at(46, 44), scene: 'THA~sea' };
    const pet = { key: 'p', look: {}, pos, task: null };
    scene.setChunks([0, 1].flatMap((cx) => [0, 1].map((cy) => ({ cx, cy, rows }))));
    scene.setMe({ pet: { ...pet, name: 'Mali' } });
    scene.setPets([{ ...pet, petName: 'Momo', key: 'q' }]);
    scene.setDocked([{ key: 'd', petName: 'Taro' }]);
    scene.setJobs([{ id: 'j', scene: 'sea', ...at(46, 42), endsAt: now + 1e5 }]);
    scene.setShips({ ships: [{ id: 'c', kind: 'cargo', ...at(40, 36), state: 'docked' }], cargo: { inPort: true } });
    scene.setPirates([{ id: 'x', ...at(30, 44) }]);
    scene.setNavy({ fleet: { state: 'sailing', at: at(34, 44) }, ships: [{ kind: 'skiff' }] });
    const drawn = () => {
      const { settled, calls } = scene.perfStats();
      return settled && Number(calls) > 4;
    };
    await expect.poll(drawn, { interval: 200 }).toBe(true);
    // Some more pictures, for what shows later.
    const { render } = sharedRenderer(el)!.info;
    const seen = render.frame;
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await expect.poll(() => render.frame).toBeGreaterThan(seen + 20);
    scene.dispose();
    expect(onError).not.toHaveBeenCalled();
    const { geometries, textures } = sharedRenderer(el)!.info.memory;
    before = after;
    after = { geometries, textures };
  }
  expect(after).toEqual(before);
  el.remove();
});
