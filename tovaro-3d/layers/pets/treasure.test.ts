import type { InstancedMesh } from 'three';
import { expect, test } from 'vitest';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { PetTask } from '../../model/types.ts';
import { createTreasureKit } from './treasure.ts';

const DIG: PetTask = {
  kind: 'treasure',
  startedAt: new Date(0).toISOString(),
  endsAt: new Date(100_000).toISOString(),
};

function hunter() {
  const pets = createPetKit('low');
  const parts = pets.buildLook({ form: 'sprite' }, 'pink');
  const hunters = createTreasureKit('high');
  const things = () => [parts.head, parts.hand, parts.body, parts.root].map(({ children }) => children.length);
  const bare = things();
  return {
    parts,
    hunters,
    isBare: () => things().join() === bare.join(),
    at(seconds: number, task: PetTask | null = DIG, hint = false) {
      pets.animate(parts, seconds, 0.03, 0);
      hunters.pose(parts, 'pet', task, { seconds, serverMs: 1000 * seconds, near: true }, hint);
    },
    /** Shovel in hand, chest before its feet. */
    stage() {
      const [, , , chest] = parts.root.children.at(-1)!.children;
      return [parts.hand.children[0]?.visible, chest?.visible];
    },
  };
}

test('A pet looks out, digs, and finds the chest; then the outfit comes off', () => {
  const { at, stage, isBare } = hunter();
  const seen = [0, 11.9, 12, 85.9, 86, 500].map((seconds) => {
    at(seconds);
    return stage();
  });
  const [looks, digs, finds] = [
    [false, false],
    [true, false],
    [true, true],
  ];
  expect(seen).toEqual([looks, looks, digs, digs, finds, finds]);
  at(101, null);
  expect(isBare()).toBe(true);
});

test('A dig without times goes on looking out', () => {
  const { at, stage } = hunter();
  at(50, { activity: 'treasure' });
  expect(stage()).toEqual([false, false]);
});

test('A chest is opened once, and the digging goes on after it', () => {
  const { at, hunters, parts, stage, isBare } = hunter();
  at(50);
  const site = parts.root.children.at(-1)!;
  hunters.celebrate('pet', 'constructor', 50);
  at(51);
  expect(parts.root.children.at(-1)).not.toBe(site);
  at(53.3);
  expect(parts.root.children.at(-1)).toBe(site);
  expect(stage()).toEqual([true, false]);

  hunters.celebrate('pet', 'wreck_chest', 54);
  at(54.5);
  hunters.forget('pet', parts);
  expect(isBare()).toBe(true);
});

test('Glints lie around the pet while a treasure is near', () => {
  const { at, parts, isBare } = hunter();
  at(1, null, true);
  const glints = parts.root.children.at(-1) as InstancedMesh;
  expect(glints.count).toBeGreaterThan(2);
  at(2, null);
  expect(isBare()).toBe(true);
});
