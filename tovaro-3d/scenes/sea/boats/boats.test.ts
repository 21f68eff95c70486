import { type InstancedMesh, Matrix4, Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import type { Gestures } from '../../../services/input/gestures.ts';
import { isWater } from '../chart/grid.ts';
import { createInterface } from '../interface.ts';
import { SHIPS } from '../kinds.ts';
import { halfOf } from '../ships/shapes.ts';
import { openChart, type TestChart } from '../test-chart.ts';
import { boatKey, OWN_BOAT } from './boat.ts';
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

  ctx.data.others = Array.from({ length: 30 }, (_, i) => sailor(`${i}`, null)) as never;
  const places = petBoats(ctx).map(({ x, z }) => `${x.toFixed(1)} ${z.toFixed(1)}`);
  expect(new Set(places).size).toBe(30);
});

test.each([280, 320])('a ship that comes from %d to others does not sail through them, and lies along them', (y) => {
  const ctx = open();
  const path = [
    { x: 500, y },
    { x: 500, y: 300 },
  ];
  const task = { kind: 'move', path, startedAt: iso(0), endsAt: iso(9000) };
  ctx.data.others = [sailor('lies', null), sailor('lies, too', null), sailor('comes', task)].map((pet) => ({
    ...pet,
    pos: { ...pet.pos, sea: { ship: 'big_ship' } },
  })) as never;
  let nearest = 99;
  for (; ctx.now < NOW + 12_000; ctx.now += 50) {
    ctx.layers.boats.update(0.05);
    const [a, b, comes] = [...ctx.boats.values()];
    nearest = Math.min(nearest, a!.at.distanceTo(comes!.at), b!.at.distanceTo(comes!.at));
  }
  expect(nearest).toBeGreaterThan(2 * SHIPS.big_ship.beam);
  const [lies, , comes] = [...ctx.boats.values()];
  expect(Math.sin(lies!.yaw - comes!.yaw)).toBeCloseTo(0, 1);
});

test('who finds its place taken lies neither ashore nor in a ship that lies across', () => {
  chart = openChart({}, [...Array(40).fill('80D'), ...Array(20).fill('80L')]);
  const { ctx } = chart;
  const galleon = (key: string, from: [number, number], x: number, y: number) => {
    const path = [
      { x: from[0], y: from[1] },
      { x, y },
    ];
    const task = { kind: 'move', path, startedAt: iso(-9000), endsAt: iso(-1) };
    return { ...sailor(key, task), pos: { x, y, scene: 'THA~sea', sea: { ship: 'galleon' } } };
  };
  ctx.now = NOW;
  ctx.data.others = ['a', 'b', 'c'].map((key) => galleon(key, [20, 19], 40, 39)) as never;
  for (const { z, yaw } of petBoats(ctx).slice(1))
    expect(Math.max(z, z + SHIPS.galleon.length * Math.cos(yaw))).toBeLessThan(40);

  ctx.moorings.clear();
  const beside = ['a', 'b', 'c', 'd'].map((key) => galleon(key, [60, 20], 40, 20));
  ctx.data.others = [galleon('across', [40, 0], 40, 11), ...beside] as never;
  const [across, ...others] = petBoats(ctx);
  for (const { z } of others)
    expect(Math.abs(z - across!.z)).toBeGreaterThan(SHIPS.galleon.length + SHIPS.galleon.beam);
});

test('a boat that is told of by its places keeps clear of one that lies there, and has its own again behind it', () => {
  const ctx = open();
  for (let x = 490.2; x < 510; x += 0.8) {
    ctx.data.others = [sailor('lies', null), sailor('comes', null, {}, x)] as never;
    const [lies, comes] = petBoats(ctx);
    expect(Math.hypot(lies!.x - comes!.x, lies!.z - comes!.z)).toBeGreaterThan(2 * SHIPS.boat.beam);
  }
  expect(petBoats(ctx)[1]!.z).toBe(300.5);
});

test.each([
  [460, 'far'],
  [494, 'near'],
])('a boat that lay aside for others gets clear of them, and is soon on its course to %d, which is %s', (x) => {
  const ctx = open();
  const update = (task: Outside | null) => {
    ctx.data.me = { pet: sailor('own', task) } as never;
    ctx.layers.boats.update(0.05);
    return ctx.boats.get(OWN_BOAT)!.at.z;
  };
  ctx.data.others = [sailor('lies', null)] as never;
  ctx.layers.boats.update(0.05);
  expect(update(null)).not.toBe(300.5);
  const path = [
    { x: 500, y: 300 },
    { x, y: 300 },
  ];
  const sails = { kind: 'move', path, startedAt: iso(0), endsAt: iso(500 * (500 - x)) };
  for (; ctx.now < NOW + 5500; ctx.now += 50) {
    const aside = Math.abs(update(sails) - 300.5);
    if (500.5 - ctx.boats.get(OWN_BOAT)!.at.x < 2 * SHIPS.boat.length)
      expect(aside).toBeGreaterThan(2 * SHIPS.boat.beam);
  }
  expect(update(sails)).toBeCloseTo(300.5, 1);
});

test('the line to its goal begins at the own boat, however far that lay aside for others', () => {
  const ctx = open();
  const galleon = (key: string, task: Outside | null = null) => sailor(key, task, { ship: 'galleon' });
  ctx.data.others = ['a', 'b', 'c'].map((key) => galleon(key)) as never;
  ctx.layers.boats.update(0.05);
  ctx.data.me = { pet: galleon('own') } as never;
  ctx.layers.boats.update(0.05);
  const path = [
    { x: 500, y: 300 },
    { x: 460, y: 300 },
  ];
  ctx.data.me = { pet: galleon('own', { kind: 'move', path, startedAt: iso(0), endsAt: iso(20_000) }) } as never;
  for (; ctx.now < NOW + 1000; ctx.now += 50) ctx.layers.boats.update(0.05);
  const dashes = ctx.stage.scene.children.find(({ renderOrder }) => renderOrder === 6) as InstancedMesh;
  const first = new Matrix4();
  dashes.getMatrixAt(0, first);
  const boat = ctx.boats.get(OWN_BOAT)!.at;
  expect(Math.abs(boat.z - 300.5)).toBeGreaterThan(4);
  expect(new Vector3().setFromMatrixPosition(first).distanceTo(boat)).toBeLessThan(2.5);
});

test('the dashes of the line keep their distance when the own boat leaves a full landing', () => {
  const ctx = open();
  ctx.data.others = Array.from({ length: 12 }, (_, i) => sailor(`p${i}`, null, { ship: 'galleon' })) as never;
  ctx.layers.boats.update(0.05);
  ctx.data.me = { pet: sailor('own', null, { ship: 'galleon' }) } as never;
  ctx.layers.boats.update(0.05);
  const path = [
    { x: 500, y: 300 },
    { x: 500, y: 260 },
  ];
  ctx.data.me = { pet: sailor('own', { kind: 'move', path, startedAt: iso(0), endsAt: iso(20_000) }) } as never;
  ctx.now = NOW + 1000;
  ctx.layers.boats.update(0.05);
  const dashes = ctx.stage.scene.children.find(({ renderOrder }) => renderOrder === 6) as InstancedMesh;
  const places = Array.from({ length: 9 }, (_, i) => {
    const dash = new Matrix4();
    dashes.getMatrixAt(i, dash);
    return new Vector3().setFromMatrixPosition(dash);
  });
  const gaps = places.slice(1).map((place, i) => place.distanceTo(places[i]!));
  expect(Math.min(...gaps)).toBeGreaterThan(1.6);
});

test('the line ends at the goal, also when others lie there and the own boat keeps aside', () => {
  const ctx = open();
  ctx.data.others = ['a', 'b', 'c'].map((key) => sailor(key, null, { ship: 'galleon' })) as never;
  const path = [
    { x: 460, y: 300 },
    { x: 500, y: 300 },
  ];
  const task = { kind: 'move', path, startedAt: iso(0), endsAt: iso(20_000) };
  ctx.data.me = { pet: sailor('own', task, { ship: 'galleon' }) } as never;
  for (; ctx.now < NOW + 18_000; ctx.now += 50) ctx.layers.boats.update(0.05);
  expect(Math.abs(ctx.boats.get(OWN_BOAT)!.at.z - 300.5)).toBeGreaterThan(4);
  const dashes = ctx.stage.scene.children.find(({ renderOrder }) => renderOrder === 6) as InstancedMesh;
  const last = new Matrix4();
  dashes.getMatrixAt(dashes.count - 1, last);
  expect(new Vector3().setFromMatrixPosition(last).distanceTo(new Vector3(500.5, 0, 300.5))).toBeLessThan(2);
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

test('fishing boats lie clear of each other around their ground, and none leaps when it sails across', () => {
  chart = openChart({ fishingSpots: [{ id: 1, zone: 'sea_near', x: 60, y: 60 }] });
  const { ctx } = chart;
  const path = [
    [70, 60.6],
    [50, 60.4],
  ];
  const crosses = { id: 'c', x: 70, y: 60, state: 'sailing', path, legStart: iso(0), legEnd: iso(10_000) };
  const fishes = { x: 60, y: 60, state: 'fishing' };
  ctx.data.ships = readShips([{ ...fishes, id: 'a' }, { ...fishes, id: 'b' }, crosses]);
  let [fastest, last] = [0, null as Vector3 | null];
  for (let ms = 0; ms < 10_000; ms += 50) {
    ctx.shipNow = NOW + ms;
    ctx.layers.boats.update(0.05);
    const [a, b, c] = [...ctx.boats.values()].map(({ at }) => at.clone());
    expect(a!.distanceTo(b!)).toBeGreaterThan(2 * SHIPS.npc_boat.length);
    fastest = Math.max(fastest, c!.distanceTo(last ?? c!) / 0.05);
    last = c!;
  }
  expect(fastest).toBeLessThan(4);

  const places = () => [...ctx.boats].map(([key, { at }]) => `${key} ${at.x.toFixed(1)} ${at.z.toFixed(1)}`);
  ctx.data.ships.pop();
  ctx.layers.boats.update(1);
  const before = places();
  ctx.data.ships.reverse();
  ctx.layers.boats.update(1);
  expect(places()).toEqual(before);
});

test('a fishing boat goes no farther round its ground than it must, and keeps clear of pets that fish there', () => {
  chart = openChart({ fishingSpots: [{ id: 1, zone: 'sea_near', x: 60, y: 60 }] });
  const { ctx } = chart;
  const { boats } = createMerchants(ctx);
  ctx.data.ships = readShips([60, 59].map((y, id) => ({ id, x: 65, y, state: 'fishing' })));
  const { aside } = boats()[1]!;
  expect(Math.hypot(aside!.x, aside!.y)).toBeLessThan(4.2);

  ctx.moorings.clear();
  const pet = sailor('pet', null);
  ctx.data.others = [{ ...pet, pos: { ...pet.pos, x: 65, y: 60 } }] as never;
  const [angler, fisher] = [...petBoats(ctx), ...boats()];
  expect(Math.hypot(fisher!.x - angler!.x, fisher!.z - angler!.z)).toBeGreaterThan(3.2);
});

test('fishing boats find a place of their own in a channel, too', () => {
  const rows = Array.from({ length: 120 }, (_, y) => (Math.abs(y - 60) > 6 ? '120b' : '120D'));
  chart = openChart({ fishingSpots: [{ id: 1, zone: 'sea_near', x: 60, y: 60 }] }, rows);
  const { ctx } = chart;
  ctx.now = NOW;
  ctx.data.ships = readShips([1, 2, 3, 4, 5, 6].map((id) => ({ id, x: 60, y: 60, state: 'fishing' })));
  ctx.data.others = [55, 57, 59, 61, 63, 65].map((x) => {
    const pet = sailor(`${x}`, null);
    return { ...pet, pos: { ...pet.pos, x, y: 60 } };
  }) as never;
  ctx.layers.boats.update(0.05);
  const places = [...ctx.boats.values()].map(({ at }) => at);
  const apart = places.flatMap((one, i) => places.slice(i + 1).map((other) => one.distanceTo(other)));
  expect(Math.min(...apart)).toBeGreaterThan(1);
});

test('fishing boats in a channel do not slide over its beach into the open sea', () => {
  const isBeach = (y: number) => Math.abs(y - 60) > 3 && Math.abs(y - 60) < 8;
  const rows = Array.from({ length: 120 }, (_, y) => (isBeach(y) ? '120b' : '120D'));
  chart = openChart({ fishingSpots: [{ id: 1, zone: 'sea_near', x: 60, y: 60 }] }, rows);
  const { ctx } = chart;
  ctx.now = NOW;
  ctx.data.ships = readShips([1, 2, 3, 4, 5, 6, 7, 8, 9].map((id) => ({ id, x: 60, y: 60, state: 'fishing' })));
  ctx.layers.boats.update(0.05);
  for (const { at } of ctx.boats.values()) expect(Math.abs(at.z - 60.5)).toBeLessThan(4);
});

test('nobody is moved ashore to make room, not even where the tiles come later', () => {
  chart = openChart({ fishingSpots: [{ id: 1, zone: 'sea_near', x: 60, y: 60 }] });
  const { ctx } = chart;
  ctx.now = NOW;
  ctx.data.ships = readShips([1, 2, 3, 4].map((id) => ({ id, x: 60, y: 60, state: 'fishing' })));
  const path = [
    { x: 20, y: 40 },
    { x: 20, y: 60 },
  ];
  const task = { kind: 'move', path, startedAt: iso(-9000), endsAt: iso(-1) };
  ctx.data.others = ['a', 'b', 'c'].map((key) => sailor(key, task)) as never;
  const ashore = () =>
    [...ctx.boats.values()].filter(({ at }) => !isWater(ctx.grid.at(Math.floor(at.x), Math.floor(at.z)))).length;
  ctx.layers.boats.update(0.05);
  // A beach south of the ground, and a rock beside the pets.
  const rows = Array.from({ length: 90 }, (_, y) => (y > 61 ? '22D68b' : y === 60 ? '22DM67D' : '90D'));
  ctx.grid.put({ x0: 0, y0: 0, rows });
  expect(ashore()).toBeGreaterThan(1);
  for (let i = 0; i < 200; i++) ctx.layers.boats.update(0.05);
  expect(ashore()).toBe(0);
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

test('a fleet that turns back wheels round, and its last ship does not leap', () => {
  const ctx = open();
  const path = [
    [50, 50],
    [80, 50],
  ];
  let [fastest, last] = [0, null as Vector3 | null];
  for (let ms = 0; ms < 8000; ms += 50) {
    const sail = { path: ms < 1000 ? path : [...path].reverse(), departAt: iso(-5000), arriveAt: iso(5000) };
    const ships = Array(3).fill({ kind: 'warship' });
    ctx.data.navy = readNavy({ fleet: { state: 'sailing', formation: 'column', sail }, ships });
    ctx.layers.boats.update(0.05);
    const at = [...ctx.boats.values()].at(-1)!.at.clone();
    fastest = Math.max(fastest, at.distanceTo(last ?? at) / 0.05);
    last = at;
  }
  expect(fastest).toBeLessThan(11);
  expect(last!.x).toBeCloseTo(65 + 8.4, 1);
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

test('two boats that come to a full landing steer clear of those that lie there, and they stay', () => {
  const landing = { x: 50, y: 40, boatX: 51, boatY: 40 };
  const rows = Array.from({ length: 60 }, (_, y) => (y < 30 || y > 50 ? '80D' : '30D21.29D'));
  chart = openChart({ islands: [{ id: 'i', bounds: { x0: 30, y0: 30, x1: 50, y1: 50 }, landing }] }, rows);
  const { ctx } = chart;
  const boat = { x: 51, y: 40 };
  const path = [{ x: 71, y: 40 }, boat];
  const task = { kind: 'move', activity: 'sail', startedAt: iso(0), endsAt: iso(10_000), path };
  const lie = ['a', 'b'].map((key) => sailor(key, null, { mode: 'land', boat }, 40));
  ctx.data.others = [...lie, sailor('ahead', { ...task, endsAt: iso(9000) })] as never;
  ctx.data.me = { pet: sailor('own', task) } as never;
  const lying = new Set<string>();
  let nearest = 99;
  for (let ms = 0; ms < 14_000; ms += 50) {
    ctx.now = NOW + ms;
    ctx.layers.boats.update(0.05);
    const [own, ...others] = [...ctx.boats.values()].slice(0, 3).map(({ at }) => at);
    lying.add(others.map(({ x, z }) => `${x.toFixed(1)} ${z.toFixed(1)}`).join());
    nearest = Math.min(nearest, ...others.map((at) => at.distanceTo(own!)));
  }
  expect(lying.size).toBe(1);
  expect(nearest).toBeGreaterThan(2 * SHIPS.boat.beam);
});

test('a boat that leaves its landing for the far side of the island touches the beach, and never leaps', () => {
  const landing = { x: 50, y: 40, boatX: 51, boatY: 40 };
  const rows = Array.from({ length: 60 }, (_, y) => (y < 30 || y > 50 ? '80D' : '30D21.29D'));
  chart = openChart({ islands: [{ id: 'i', bounds: { x0: 30, y0: 30, x1: 50, y1: 50 }, landing }] }, rows);
  const { ctx } = chart;
  const path = [
    { x: 51, y: 40 },
    { x: 50, y: 52 },
    { x: 30, y: 56 },
  ];
  const task = { kind: 'move', activity: 'sail', startedAt: iso(0), endsAt: iso(15_000), path };
  ctx.data.me = { pet: sailor('own', task, { ship: 'galleon' }) } as never;
  let [fastest, last] = [0, null as Vector3 | null];
  for (let ms = 0; ms < 15_000; ms += 50) {
    ctx.now = NOW + ms;
    ctx.layers.boats.update(0.05);
    const at = [...ctx.boats.values()][0]!.at.clone();
    fastest = Math.max(fastest, at.distanceTo(last ?? at) / 0.05);
    last = at;
  }
  expect(fastest).toBeLessThan(5);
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

test('the cargo ship comes in along the pier, and lies beside it wherever in its berth it was sent', () => {
  const ctx = open();
  const { boats } = createMerchants(ctx);
  const berth = { id: 1, kind: 'cargo', x: 584, y: 313 };
  const wishOf = (ship: object) => {
    ctx.data.ships = readShips([{ ...berth, ...ship }]);
    return boats()[0]!;
  };
  const path = [
    [500, 313],
    [586, 311],
    [584, 313],
  ];
  const turning = wishOf({ state: 'arriving', path, legStart: iso(-99_000), legEnd: iso(1000) });
  expect(Math.abs(Math.sin(turning.yaw!))).toBeCloseTo(1);
  const { x, z } = wishOf({ state: 'docked' });
  expect(wishOf({ state: 'docked', x: 585.5, y: 314 })).toMatchObject({ x, z });
  // Another trader, at a berth that the host does not name.
  expect(wishOf({ state: 'docked', x: 564 })).toMatchObject({ x: x - 20, z });
});
