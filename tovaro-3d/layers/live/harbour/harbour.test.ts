import { type Mesh, Raycaster, Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import type { HarbourLayer } from '../api.ts';
import { createHarbourLayer } from './harbour.ts';
import { readMoored, readWorks, readYard } from './records.ts';

let harbour: HarbourLayer | undefined;
afterEach(() => harbour?.dispose());

const ship = (state: string | undefined, progress?: unknown) => readWorks({ kind: 'warship', state, progress });

test.each([
  ['building', 50, 0.5, false],
  ['building', 0.5, 0.5, false],
  ['building', undefined, 0.5, false],
  ['in progress', 1, 0.95, false],
  ['done', 0.3, 1, true],
  ['shipReady', undefined, 1, true],
  ['incomplete', 0.3, 0.3, false],
  ['unfinished', undefined, 0.5, false],
  [undefined, undefined, 1, true],
  [undefined, 1.5, 0.015, false],
  [undefined, Number.NaN, 1, true],
])('state %s with progress %s stands at %s', (state, told, progress, complete) => {
  expect(ship(state, told)).toEqual({ kind: 'warship', progress, complete });
});

test('a ship at 1 has just been begun where the server counts in per cent', () => {
  const built = (...told: number[]) => {
    const slipways = told.map((progress) => ({ ship: { kind: 'warship', progress } }));
    return readYard({ slipways })!.slipways.map((way) => way.ship?.progress);
  };
  expect([built(1, 0.5), built(1, 40)]).toEqual([
    [1, 0.5],
    [0.01, 0.4],
  ]);
});

const yard = readYard({
  slipways: [{ x: 1, y: 2, ship: { kind: 'war_galleon' } }, null, { id: 's', x: 'far', kind: 'skiff' }],
  berths: [{ id: 7, x: 10, y: 20, heading: 0 }],
})!;

test('slipways and berths are read as they come', () => {
  expect(yard.id).toBe('shipyard');
  expect(yard.slipways.map(({ id, x, ship }) => [id, x, ship?.kind])).toEqual([
    ['slip1', 1, undefined],
    ['slip2', 0, undefined],
    ['s', 0, 'skiff'],
  ]);
  const navy = {
    fleet: { state: 'port' },
    ships: [
      { id: 'a', item: 'war_galleon', berth: '7' },
      { item: 'raft', berth: { x: 1, y: 2 } },
      { id: 'c', berth: 'gone' },
      { id: 'd', berth: 7, sunk: true },
    ],
  };
  expect(readMoored(navy, yard)).toEqual([
    { id: 'a', kind: 'flagship', x: 10, y: 20, heading: 0 },
    { id: 'raft', kind: 'warship', x: 1, y: 2, heading: 90 },
  ]);
  expect(readMoored({ ...navy, fleet: { state: 'battle' } }, yard)).toEqual([]);
  expect(readMoored(navy, null)).toEqual([]);
});

const down = new Vector3(0, -1, 0);
const tap = (x: number, z: number) => harbour!.pick(new Raycaster(new Vector3(x, 20, z), down));

test('taps meet slipways and moored ships, which bob but on the low tier', () => {
  const heights = (['low', 'high'] as const).map((quality) => {
    harbour?.dispose();
    harbour = createHarbourLayer(quality, () => 's');
    harbour.setYard({ id: 'yard', slipways: [{ id: 'one', x: 0, y: 0, heading: 90 }] });
    harbour.setNavy({ fleet: { inPort: true }, ships: [{ id: 'own', kind: 'skiff', berth: { x: 20, y: 0 } }] });
    harbour.update({ now: 1000 });
    harbour.group.updateMatrixWorld();
    expect(tap(0.5, 0.5)).toEqual({ kind: 'building', id: 'yard', slipway: 'one', x: 0, y: 0 });
    expect(tap(20.5, 0.5)).toMatchObject({ kind: 'ship', id: 'own' });
    expect(tap(10, 0)).toBeNull();
    const moored = harbour.group.children.find(({ userData }) => userData.pick?.kind === 'ship')!;
    const before = moored.position.y;
    harbour.update({ now: 2000 });
    return moored.position.y !== before;
  });
  expect(heights).toEqual([false, true]);
  harbour!.setYard(null);
  harbour!.update({ now: 3000 });
  expect(harbour!.group.children).toEqual([]);
});

test('a bow without a heading finds the nearest sea, also when that arrives later', () => {
  let loaded = false;
  const tileAt = (x: number, y: number) => (loaded ? (y > 3 ? 's' : 'c') : x > 8 ? 's' : ' ');
  harbour = createHarbourLayer('low', tileAt);
  harbour.setYard({ slipways: [{ x: 0, y: 0, ship: { kind: 'skiff' } }] });
  const bow = () => (harbour!.group.children.find((child) => (child as Mesh).isMesh)!.rotation.y * 180) / Math.PI;
  harbour.update({ now: 1000 });
  expect(bow()).toBeCloseTo(90);
  loaded = true;
  harbour.update({ now: 2000 });
  expect(bow()).toBeCloseTo(90);
  harbour.update({ now: 4000 });
  expect(bow()).toBeCloseTo(0);
});
