import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { readStep } from '../door/step.ts';
import { readShip } from '../door/units.ts';
import { CELL } from '../grid.ts';
import { spanOf } from './arcs.ts';
import { lookOf } from './looks.ts';
import { tallestMast } from './masts.ts';
import { placeOf, testFleet } from './test-fleet.ts';

test('ships begin where they are told, sail to later places within a step, and jump to far ones', () => {
  const { naval, tell, pass } = testFleet();
  tell({ id: 's1', pos: [3, 2], heading: 90 });
  const ship = naval.shipLocal('s1')!;
  expect(ship).toEqual(placeOf(3, 2));
  tell({ id: 's1', pos: [3, 4] });
  pass(1);
  const way = ship.distanceTo(placeOf(3, 2)) / (2 * CELL);
  expect(way).toBeGreaterThan(0.2);
  expect(way).toBeLessThan(0.7);
  pass(2.5);
  expect(ship.distanceTo(placeOf(3, 4))).toBeLessThan(0.1);
  tell({ id: 's1', pos: [3, 13] });
  pass(0.05);
  expect(ship.distanceTo(placeOf(3, 13))).toBeLessThan(0.001);
});

test('two ships in one place come apart, each towards its own side', () => {
  const { naval, tell, pass } = testFleet();
  tell({ id: 'a', side: 'a', pos: [3, 6] }, { id: 'b', side: 'b', pos: [3, 6] });
  pass(4);
  const [a, b] = [naval.shipLocal('a')!, naval.shipLocal('b')!];
  expect(a.x).toBeLessThan(b.x - 1.5);
  expect(a.distanceTo(b)).toBeGreaterThan(0.4 * 2 * 2.3 * CELL);
});

test('where one ship is marked as the player’s, also a later one, silent ones are not his', () => {
  const { naval, tell } = testFleet();
  const own = () => ['s1', 's2', 's3'].filter((id) => naval.isMine(id));
  tell({ id: 's1', pos: [3, 2] }, { id: 's2', pos: [6, 2] });
  expect(own()).toEqual(['s1', 's2']);
  tell({ id: 's3', pos: [1, 2], mine: true });
  expect(own()).toEqual(['s3']);
});

test('a ship that sinks never floats again, and takes no more part', () => {
  const { naval, tell, pass, carrier } = testFleet();
  tell({ id: 's1', pos: [3, 2], units: ['a1'] }, { id: 's2', pos: [6, 2] });
  // Nor is one that sank before the player came back seen to go down.
  tell({ id: 's0', pos: [0, 2], state: 'sunk', units: ['a0'] });
  pass(0.05);
  expect(carrier('a0').visible).toBe(false);
  const deck = naval.stand('a1', new Vector3())!.y;
  expect(naval.shipAt(naval.shipLocal('s1')!)).toEqual({ id: 's1', mine: true });
  tell({ id: 's1', hp: 0 });
  tell({ id: 's1', hp: 50, state: 'ok' });
  pass(3);
  expect(naval.alive('s1')).toBe(false);
  expect(naval.shipAt(naval.shipLocal('s1')!)).toBeNull();
  expect(naval.bounds()!.c).toEqual(naval.shipLocal('s2'));
  expect(naval.shipOf('a1')!.d.id).toBe('s1');
  expect(naval.stand('a1', new Vector3())!.y).toBeLessThan(deck - 1);
  naval.clear();
  expect([naval.count, naval.shipOf('a1'), naval.bounds()]).toEqual([0, null, null]);
});

test('a ship whose end is told as an event waits for it', () => {
  const { naval, tell, pass } = testFleet();
  tell({ id: 's1', pos: [3, 2] });
  naval.set([readShip({ id: 's1', hp: 0, state: 'sunk' })], new Set(['s1']));
  pass(1);
  expect(naval.alive('s1')).toBe(true);
  naval.event(readStep({ n: 1, events: [{ kind: 'shipSunk', ship: 's1' }] })!.events[0]!, 1);
  expect(naval.alive('s1')).toBe(false);
});

test('squads belong to the last ship that took them; off an island only to one that they name', () => {
  const { naval, tell } = testFleet();
  tell({ id: 's1', pos: [3, 2], units: ['a1', 'a2'] }, { id: 's2', pos: [6, 2], army: ['a2'] });
  const ships = () => ['a1', 'a2'].map((id) => naval.shipOf(id)?.d.id);
  expect(ships()).toEqual(['s1', 's2']);
  tell({ id: 's1', units: null });
  expect(ships()).toEqual([undefined, 's2']);

  const island = testFleet({ seaShift: () => -2.5 * CELL });
  island.tell({ id: 's1', pos: [3, 2], units: ['a1'] });
  expect(island.naval.stand('a1', new Vector3())).toBeNull();
  expect(island.naval.shipLocal('s1')!.x).toBeCloseTo(placeOf(3, 2).x - 2.5 * CELL);
});

test('another quality shows the same ships, but none that went down', () => {
  let low = true;
  const { naval, tell, pass, carrier } = testFleet({ low: () => low });
  const ships = [
    { id: 's1', pos: [3, 2], units: ['a1'], parts: { mast: 'down' } },
    { id: 's2', pos: [6, 2], state: 'sunk' },
  ];
  tell(...ships);
  pass(5);
  low = false;
  naval.renew();
  pass(0.05);
  expect([naval.alive('s1'), naval.alive('s2'), carrier('a1').visible]).toEqual([true, false, true]);
  const { look, fallenAt } = carrier('a1');
  expect(look.masts).toHaveLength(2);
  // Also a mast that fell where none is shown.
  expect(fallenAt).toBe(0);
});

test('the tallest mast falls, and only one', () => {
  const { tell, pass, carrier } = testFleet({ low: () => false });
  tell({ id: 's1', kind: 'flagship', pos: [3, 2], units: ['a1'], parts: { mast: 'down' } });
  const ship = carrier('a1');
  expect(tallestMast(ship.look)).toBe(1);
  pass(2);
  tell({ id: 's1', parts: { mast: 'down' } });
  expect(ship.fallenAt).toBe(0);
});

test.each([
  // Guns, and for each tier places at them and masts that can fall.
  ['skiff', 1, [1, 1], [1, 0]],
  ['ballista_ship', 7, [7, 3], [1, 0]],
  ['warship', 21, [7, 3], [2, 0]],
  ['flagship', 37, [7, 3], [3, 0]],
  ['galleon', 8, [8, 4], [0, 0]],
] as const)('a %s has its crew at its guns', (kind, guns, slots, masts) => {
  const looks = [false, true].map((low) => lookOf(kind, false, CELL, low));
  expect(looks.map((look) => look.guns.length)).toEqual([guns, guns]);
  expect(looks.map((look) => look.slots.length)).toEqual(slots);
  expect(looks.map((look) => look.masts.length)).toEqual(masts);
});

test.each([
  ...['skiff', 'ballista_ship', 'warship', 'flagship', 'war_galleon', 'galleon'],
  ...['pirate', 'pirate_sloop', 'pirate_brig', 'war_fast', 'war_main'],
])('everybody on a %s stands on its deck', (kind) => {
  const { tell, pass, naval, carrier } = testFleet();
  tell({ id: 's1', kind, pos: [3, 6], heading: 0, units: ['a1', 'a2'] });
  pass(0.05);
  const { look, pos } = carrier('a1');
  for (const { p } of look.slots) expect(Math.abs(p.x)).toBeLessThanOrEqual(look.room(p.z));
  for (const squad of ['a1', 'a2']) {
    const stand = naval.stand(squad, new Vector3())!;
    for (const [x, z] of [
      [-1.4, 1],
      [1, -1.4],
    ] as const) {
      const place = stand.clone().add(new Vector3(x, 0, z));
      naval.ontoDeck(squad, place);
      expect(Math.abs(place.x - pos.x)).toBeLessThan(look.room(place.z - pos.z) + 0.001);
    }
  }
});

test('firing arcs run across heading 0, and to themselves all around', () => {
  const arc = { range: 3, ready: true, inArc: false, blocked: false };
  expect(spanOf({ from: 350, to: 10, ...arc })).toBe(20);
  expect(spanOf({ from: 40, to: 40, ...arc })).toBe(360);
});
