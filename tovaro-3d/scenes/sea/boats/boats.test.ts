import { Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import type { Gestures } from '../../../services/input/gestures.ts';
import { createInterface } from '../interface.ts';
import { SHIPS } from '../kinds.ts';
import { halfOf } from '../ships/shapes.ts';
import { openChart, type TestChart } from '../test-chart.ts';
import { boatKey } from './boat.ts';
import { dockedBoats } from './docked.ts';
import { fleetBoats, stationOf } from './fleets.ts';
import { createMerchants, mooringOf, poseOf } from './merchants.ts';
import { petBoats } from './pets.ts';
import { readDocked, readFleets, readNavy, readShips } from './records.ts';

const NOW = Date.UTC(2026, 10, 23, 4);
const iso = (ms: number) => new Date(NOW + ms).toISOString();
const berth = (id: string, x: number, y: number, kind = 'player') => ({ id, kind, x, y });
const port = {
  x: 600,
  y: 320,
  pier: { x0: 584, y0: 319, x1: 600, y1: 321 },
  berths: [berth('c', 584, 313, 'cargo'), berth('n1', 590, 316), berth('n2', 593, 316), berth('s1', 590, 323)],
};

let chart: TestChart | undefined;
afterEach(() => chart?.dispose());

function open() {
  chart = openChart({ port }, [], { myKey: 'own' });
  chart.ctx.now = chart.ctx.shipNow = NOW;
  return chart.ctx;
}

const sailor = (key: string, task: Outside | null, sea: Outside = {}, x = 500) => ({
  key,
  petName: key,
  task,
  pos: { x, y: 300, scene: 'THA~sea', sea },
});

test('pets sail their course, cast their nets, or walk ashore while the boat waits', () => {
  const ctx = open();
  const span = { startedAt: iso(-10_000), endsAt: iso(10_000) };
  const path = [
    { x: 100, y: 50 },
    { x: 140, y: 50 },
  ];
  const boat = { x: 490, y: 301 };
  const pets = [
    sailor('sails', { kind: 'move', path, ...span, detail: { ship: 'galleon' } }),
    sailor('walks', { kind: 'move', activity: 'walk', path, ...span }, { boat, mode: 'walking' }),
    sailor('fishes', { kind: 'gather', ...span, phases: [{ name: 'net', startsAt: iso(-7000), endsAt: iso(1000) }] }),
    sailor('home', null, { mode: 'land', boat: { x: 470, y: 301 } }),
    sailor('gathers', { kind: 'gather', ...span }, { mode: 'land', boat: { x: 440, y: 301 } }),
    sailor('own', null),
    { ...sailor('city', null), pos: { x: 1, y: 1, scene: 'THA' } },
  ];
  ctx.data.others = pets as never;
  const seen = petBoats(ctx).map(({ id, ship, x, z, moving, pet, net }) => ({ id, ship, x, z, moving, pet, net }));
  const still = { moving: false, net: undefined, ship: 'boat' };
  expect(seen).toEqual([
    { id: 'sails', ship: 'galleon', x: 120.5, z: 50.5, moving: true, pet: true, net: undefined },
    { id: 'walks', ...still, x: 490.5, z: 301.5, pet: { x: 120.5, y: 50.5 } },
    { id: 'fishes', ...still, x: 500.5, z: 300.5, pet: true, net: 0.5 },
    { id: 'home', ...still, x: 470.5, z: 301.5, pet: { x: 500.5, y: 300.5 } },
    { id: 'gathers', ...still, x: 440.5, z: 301.5, pet: { x: 500.5, y: 300.5 } },
  ]);
});

test('two who fish at one place lie side by side', () => {
  const ctx = open();
  ctx.data.others = [sailor('a', null), sailor('b', null)] as never;
  const [a, b] = petBoats(ctx);
  expect([a!.x, a!.z, b!.x]).toEqual([500.5, 300.5, a!.x]);
  expect(Math.abs(b!.z - a!.z)).toBeGreaterThan(2 * SHIPS.boat.beam);
});

test('each boat at the pier has a berth of its own, and those at sea have none', () => {
  const ctx = open();
  ctx.data.docked = readDocked([
    { key: 'a', berth: 'n2', ship: 'small', item: 'galleon' },
    { key: 'b', berth: 'n2', ship: 'big' },
    { key: 'away', ship: 'big' },
    { key: 'out', out: true },
    { key: 'own' },
    { key: 'late' },
  ]);
  ctx.data.others = [sailor('away', null)] as never;
  const seen = dockedBoats(ctx).map(({ id, ship, x, yaw, mine }) => [id, ship, x, yaw, mine]);
  expect(seen).toEqual([
    ['a', 'galleon', 593.5, Math.PI, false],
    ['b', 'big_ship', 590.5, Math.PI, false],
    ['own', 'boat', 590.5, 0, true],
  ]);
  ctx.data.me = { pet: { ...sailor('own', null) } } as never;
  expect(dockedBoats(ctx).map(({ id }) => id)).toEqual(['a', 'b', 'late']);
});

test('who lies at a berth keeps it when others sail, and the own boat always finds one', () => {
  const ctx = open();
  const berths = () => dockedBoats(ctx).map(({ id, x, yaw }) => `${id} ${x}${yaw ? 'n' : 's'}`);
  ctx.data.docked = readDocked(['a', 'b', 'c', 'd', 'own'].map((key) => ({ key })));
  ctx.data.me = { pet: { ...sailor('own', null) } } as never;
  expect(berths()).toEqual(['a 590.5n', 'b 593.5n', 'c 590.5s']);
  ctx.data.others = [sailor('a', null)] as never;
  expect(berths()).toEqual(['b 593.5n', 'c 590.5s', 'd 590.5n']);
  ctx.data.me = null;
  expect(berths()).toEqual(['b 593.5n', 'c 590.5s', 'own 590.5n']);
});

test('the host’s ships keep their pace when answers come late', () => {
  const ctx = open();
  const scene = createInterface(ctx, {} as Gestures);
  const tell = (late: number) => scene.setShips({ serverNow: Date.now() + 60_000 - late, ships: [] });
  const ahead = () => Math.round(ctx.shipClock!.get() / 1000);
  tell(0);
  expect(ahead()).toBe(60);
  tell(600);
  tell(10_000);
  expect(ahead()).toBe(60);
  scene.setShips({ ships: [] });
  expect(ctx.shipClock).toBeNull();
});

test('the host’s ships sail their leg, fish or lie at their berth', () => {
  const leg = { path: [[0, 0], { x: 0, y: 10 }], legStart: iso(-1000), legEnd: iso(1000) };
  const [sails, waits, fishes, early, docked] = readShips([
    { id: 1, x: 5, y: 5, state: 'sailing', ...leg },
    { id: 2, x: 5, y: 5, state: 'sailing', legStart: 'never', path: leg.path },
    { id: 3, x: 5, y: 5, state: 'net', legStart: iso(-7000) },
    { id: 4, x: 5, y: 5, state: 'net', legStart: iso(7000) },
    { id: 5, x: 5, y: 5, kind: 'cargo', state: 'docked', heading: 0, ...leg },
    { id: 6, y: 5 },
  ]).map((ship) => poseOf(ship, NOW));
  expect(sails).toMatchObject({ x: 0, y: 5, moving: true, yaw: 0 });
  expect(waits).toMatchObject({ x: 5, y: 5, moving: false });
  expect(fishes!.net).toBe(0.5);
  expect(early!.net).toBeLessThan(0);
  expect(docked).toMatchObject({ kind: 'cargo', x: 5, docked: true, yaw: Math.PI / 2 });
  const { summary } = open();
  const { x, y } = mooringOf(summary.port, summary.port.berths[0]!);
  expect([x, y]).toEqual([590 - 0.9 - 4.9, 313 + 1 + 0.6]);
});

test('fleets keep their formation and part the clouds', () => {
  const ctx = open();
  ctx.data.pirates = readFleets([{ id: 'p', x: 50, y: 60, ships: Array(5).fill({ kind: 'skiff' }), level: 3 }]);
  const ships = [{ kind: 'war_galleon_2' }, { item: 'flagship' }, { sunk: true }, { kind: 'canoe' }, { kind: 'skiff' }];
  ctx.data.navy = readNavy({ fleet: { state: 'patrol', at: { x: 80, y: 90 }, formation: 'column' }, ships });
  const seen = fleetBoats(ctx).map(({ owner, ship, x, z, name, shown }) => [owner, ship, x, z, name !== '', shown]);
  expect(seen.map(([owner, ship]) => `${owner} ${ship}`)).toEqual([
    ...Array(3).fill('pirate pirate_skiff'),
    ...['navy war_galleon', 'navy flagship', 'navy warship'],
  ]);
  expect(seen[4]).toEqual(['navy', 'flagship', expect.closeTo(75.8), expect.closeTo(90), false, true]);
  expect(ctx.fleet).toEqual({ x: 80, y: 90 });
  expect(ctx.layers.fog.lit(70, 90)).toBe(true);
  expect([stationOf('', 1, 3), stationOf('', 2, 3)]).toEqual([
    [3.6, 2.2],
    [3.6, -2.2],
  ]);
  ctx.data.navy = readNavy({ fleet: { state: 'battle' }, ships });
  fleetBoats(ctx);
  expect(ctx.fleet).toBeNull();
});

test('ships lie side by side in the water at a landing, and one that was left without a word lies there, too', () => {
  const bounds = { x0: 30, y0: 30, x1: 50, y1: 50 };
  const landing = { x: 50, y: 40, boatX: 51, boatY: 40 };
  const rows = Array.from({ length: 60 }, (_, y) => (y < 30 || y > 50 ? '80D' : '30D21.29D'));
  chart = openChart({ islands: [{ id: 'i', bounds, landing }] }, rows);
  const { ctx } = chart;
  const boat = { x: 51, y: 40 };
  const ships = ['boat', 'big_ship', 'galleon'];
  ctx.data.others = [
    ...ships.map((ship) => sailor(ship, null, { mode: 'land', ship, boat }, 40)),
    {
      ...sailor('lost', null, { mode: 'land', ship: 'galleon' }),
      pos: { x: 40, y: 40, scene: 'THA~sea', sea: { mode: 'land' } },
    },
  ] as never;
  const boats = petBoats(ctx);
  for (const [i, { ship, x, z, yaw }] of boats.entries()) {
    expect(Math.abs(Math.sin(yaw!))).toBe(1);
    expect(x - halfOf(ship, true)).toBeGreaterThan(51);
    expect(x).toBeLessThan(56);
    expect(Math.abs(z - 40.5)).toBeLessThan(6);
    for (const other of boats.slice(i + 1))
      expect(Math.abs(other.z - z)).toBeGreaterThan(SHIPS[ship].beam + SHIPS[other.ship].beam);
  }
});

test('the cargo ship leaves its berth astern and turns when it is clear of the pier', () => {
  const ctx = open();
  const { boats } = createMerchants(ctx);
  const path = [
    [584, 313],
    [500, 313],
  ];
  const tell = (ship: object) => {
    ctx.data.ships = readShips([{ id: 1, kind: 'cargo', x: 584, y: 313, ...ship }]);
    const [wish] = boats();
    const at = new Vector3(wish!.x, 0, wish!.z);
    const { yaw = 0, moving } = wish!;
    ctx.boats.set(boatKey('cargo_ship', '1'), { ...wish!, id: '1', at, yaw, pet: null });
    return [Math.round(Math.sin(yaw)), moving];
  };
  const leaving = (share: number) => ({
    state: 'leaving',
    path,
    legStart: iso(-10_000 * share),
    legEnd: iso(10_000 * (1 - share)),
  });
  expect(tell({ state: 'docked', heading: 0 })).toEqual([1, false]);
  expect(tell(leaving(0.05))).toEqual([1, false]);
  expect(tell(leaving(0.5))).toEqual([-1, true]);
});
