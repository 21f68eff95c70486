import { expect, it } from 'vitest';
import { People } from './people.ts';
import { buildTown } from './town.ts';
import { Ways } from './ways.ts';

it('lets the pets walk, work and rest all day without leaving open ground', () => {
  const town = buildTown('small', 7, 1_800_000_000_000);
  const people = new People(town);
  const ways = new Ways(town);
  const done = new Set<string>();
  const astray: string[] = [];
  people.send(people.me, town.officials.find(({ kind }) => kind === 'market')!.door, town.born);
  for (let now = town.born; now < town.born + 1_200_000; now += 1000) {
    people.step(now);
    for (const pet of [people.me, ...people.others]) {
      const { x, y } = people.whereIs(pet, now);
      if (!ways.isOpen(x, y)) astray.push(`${pet.key} at ${x},${y}`);
      if (pet.task) done.add(pet.task.activity);
    }
  }
  expect(astray).toEqual([]);
  expect(people.others.every((pet) => pet.task)).toBe(true);
  expect(people.me.task).toBeNull();
  for (const activity of ['walk', 'mine', 'log', 'farm', 'rest']) expect(done).toContain(activity);
  expect(new Set(people.others.map(({ look }) => JSON.stringify(look))).size).toBeGreaterThan(30);
});
