import { expect, test } from 'vitest';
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
