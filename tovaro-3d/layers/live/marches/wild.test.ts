import { expect, test } from 'vitest';
import { dryReach, dryTurn, dryWays } from './ground.ts';
import { type Camp, rebelsOf, setCamps, type Wild } from './wild.ts';

const camp = (id: string, state = 'quiet') => ({ id, x: 10, y: 20, level: 3, state });

/** The routs that begin with each list. */
function routs(...feeds: unknown[]): string[] {
  const wild: Wild = { camps: [], routs: [] };
  return feeds.map((feed) => {
    wild.routs = [];
    setCamps(wild, feed);
    return wild.routs.map(({ camp }) => camp.id).join();
  });
}

test('a rout plays once, however often the server repeats it', () => {
  const beaten = { camps: [camp('a', 'routed')] };
  expect(routs([camp('a', 'fighting')], beaten, beaten)).toEqual(['', 'a', '']);
  // Another scene is told the same list again, after hundreds of others.
  for (let i = 0; i < 400; i++) setCamps({ camps: [], routs: [] }, [camp(`other ${i}`, 'routed'), camp('a', 'routed')]);
  expect(routs(beaten)).toEqual(['']);
  // It comes back under its old id.
  expect(routs([], [camp('a')], beaten, beaten)).toEqual(['', '', 'a', '']);
});

test('a camp that vanishes in its fight was routed, a quiet one has moved on', () => {
  expect(routs([camp('b', 'fighting'), camp('c'), { ...camp('d'), mine: true }], [], [])).toEqual(['', 'b,d', '']);
  expect(routs([camp('e', 'fighting')], { camps: null }, null, [camp('e')])).toEqual(['', '', '', '']);
});

test('rebels stand for the units of their camp', () => {
  const wild: Wild = { camps: [], routs: [] };
  setCamps(wild, [{ ...camp('g'), units: [{ kind: 'archer' }] }]);
  expect(rebelsOf(wild.camps[0]!, 2)).toEqual(['archer', 'archer']);
  const units: Camp['units'] = [
    { kind: 'infantry', men: 6 },
    { kind: 'archer', men: 4 },
    { kind: 'cavalry_horse', men: 0 },
  ];
  const kinds = (level: number, units: Camp['units'], most = 12) =>
    rebelsOf({ id: 'f', x: 0, y: 0, fighting: false, mine: false, level, units }, most);
  expect(kinds(7, units).join()).toBe([...Array(6).fill('infantry'), ...Array(4).fill('archer')].join());
  expect([kinds(1, []).length, kinds(10, [], 6).length, kinds(5, units.slice(2)).length]).toEqual([4, 6, 0]);
});

test('rebels who camp beside a river stand on its bank, none in another, and run no farther than there', () => {
  const river = (x: number) => (x >= 10 ? 'w' : 'g');
  const around = (fire: number) => {
    const spots = dryWays(river, 8, (way) => ({ x: fire + 2.5 * Math.sin(way), z: 2.5 * Math.cos(way) })).map(
      (way) => [fire + 2.5 * Math.sin(way), 2.5 * Math.cos(way)] as const,
    );
    const gaps = spots.flatMap(([x, z], i) => spots.slice(i + 1).map(([u, v]) => Math.hypot(u - x, v - z)));
    return { east: Math.max(...spots.map(([x]) => x)), nearest: Math.min(...gaps) };
  };
  expect(around(6).nearest).toBeCloseTo(5 * Math.sin(Math.PI / 8));
  expect(around(9.5).east).toBeLessThan(10);
  expect(around(9.5).nearest).toBeGreaterThan(0.9);
  const run = (fire: number, side: number) => dryReach(river, 2.5, 7, (away) => ({ x: fire + side * away, z: 0 }));
  expect([run(9.5, -1), run(0, 1)]).toEqual([7, 7]);
  expect(run(6, 1)).toBeLessThan(4);
});

test('where two rivers meet, a tent overhangs the bank rather than stand in the middle of the water', () => {
  const land = (x: number, z: number) => (x < 1 && z >= -5 ? 'g' : 'w');
  const camp = (turn: number) =>
    [0, 1.3, 2.6].map((way) => ({ x: 0.5 + 6 * Math.sin(turn + way), z: 0.5 + 6 * Math.cos(turn + way) }));
  expect(Math.max(...camp(dryTurn(land, camp)).map(({ x }) => x))).toBeLessThan(1);
  // Soldiers on one side of a fire and their general on the other find room beside a river, whichever way they looked.
  const bank = (x: number) => (x < 2 ? 'g' : 'w');
  for (let yaw = 0; yaw < 6; yaw += 0.5) {
    const army = (turn: number) =>
      [0, 1.84, 2.49, 3.14, 3.79, 4.44].map((way, i) => ({
        x: 0.5 + (i ? 1.9 : 1.4) * Math.sin(yaw + turn + way),
        z: 0,
      }));
    expect(Math.max(...army(dryTurn(bank, army)).map(({ x }) => x))).toBeLessThan(2);
  }
});

test('who camps on a road beside a river has the tent on the road rather than in the water', () => {
  const land = (x: number) => (x < 1 ? 'R' : x < 3 ? 'g' : 'w');
  // It stands behind the soldiers, who would find grass towards the river.
  const camp = (turn: number) => [1.6, 1.6, 1.6, 3].map((away) => ({ x: 0.5 + away * Math.cos(turn), z: 0 }));
  expect(camp(dryTurn(land, camp)).at(-1)!.x).toBeLessThan(2.3);
});
