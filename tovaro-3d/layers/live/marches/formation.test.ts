import { expect, test } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import { readColumns } from './columns.ts';
import { lineUp } from './formation.ts';

const routes = { tileAt: null, nudge: <P>(point: P) => point };
const path = [
  [0, 0],
  [40, 0],
];
const army = (more: Outside): Outside => ({ id: 'm', path, departAt: 0, arriveAt: 40_000, dir: 'back', ...more });

function column(quality: 'low' | 'medium', ...armies: Outside[]) {
  const { members, length } = lineUp(readColumns(armies, routes)[0]!, quality);
  const round = (value: number) => Math.round(1000 * value) / 1000;
  return {
    members: members.map(({ role, behind }) => `${role} ${round(behind)}`),
    sides: members.map(({ side }) => round(side)),
    loose: members.some(({ sway }) => sway !== 0),
    length: round(length),
  };
}

test('a beaten army carries its wounded home, a victorious one its loot', () => {
  const beaten = { result: 'lose', men: 10, menMax: 100, wounded: 30 };
  const home = column('medium', army(beaten));
  const rest = ['stretcher 3.1', 'stretcher 5.1', 'wounded 7.3'];
  expect(home.members).toEqual(['general 0', 'soldier 1.4', 'soldier 1.4', ...rest]);
  expect(home.length).toBe(9.3);
  expect(home.loose).toBe(true);
  const out = column('medium', army({ ...beaten, dir: 'out' }));
  expect(out.members).toEqual(['general 0', 'soldier 1.4', 'soldier 1.4']);
  expect(column('medium', army({ result: 'win', men: 0, loot: { rice: 3 } })).members).toEqual(['general 0', 'loot 2']);
  expect(column('medium', army({ result: 'win', men: 0 })).members).toEqual(['general 0']);
});

test('the armies of one pet march behind their banners, with fewer soldiers on weak phones', () => {
  const led = { general: { name: 'Lek' }, leaderKey: 'pet', battleId: 'b', dir: 'out' };
  const armies = [
    army({ ...led, id: 'foot', kind: 'infantry', men: 100, menMax: 100 }),
    army({ ...led, id: 'horse', kind: 'cavalry_horse', men: 50, menMax: 50 }),
  ];
  const both = column('medium', ...armies);
  const horse = ['banner 2.1', 'soldier 2.8', 'soldier 2.8', 'soldier 4.3', 'soldier 4.3'];
  const foot = ['banner 6.8', 'soldier 7.5', 'soldier 7.5', 'soldier 8.5', 'soldier 8.5'];
  expect(both.members).toEqual(['general 0', ...horse, ...foot]);
  expect(both.length).toBe(9.8);
  expect(both.sides.slice(2, 4)).toEqual([-0.585, 0.585]);
  // Those who are left walk where everybody sees them.
  const low = column('low', ...armies);
  expect(low).toMatchObject({ members: [...both.members.slice(0, 4), ...both.members.slice(6, 9)], length: 9.8 });
  const ram = column('medium', army({ dir: 'out', kind: 'ram' }));
  expect([ram.members, ram.length]).toEqual([['general 0', 'engine 2.6'], 5]);
});
