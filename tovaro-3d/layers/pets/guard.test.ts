/*
 * Poses a pet from the real pet kit through a guard kit and reads from its head and hand what it
 * shows. `post` makes a fresh pair of kits, so no raid is remembered from one test to the next;
 * its `at` plays a single frame and sums it up in a word. Frames have to be played in order of
 * time, as alerts and remembered raids carry over between them.
 */
import { expect, test } from 'vitest';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { GuardInfo } from './api.ts';
import { createGuardKit, glance } from './guard.ts';

const SERVER = 1_800_000_000_000;
const idle: GuardInfo = { guarding: false, helping: false, raid: null, toward: null };
const raid = (raidId: unknown, at: unknown = SERVER, more = {}) => ({ raidId, at, defender: 'self', ...more });

function post(info: Partial<GuardInfo>) {
  const pets = createPetKit('low');
  const parts = pets.buildLook({ form: 'dragon' }, 'pink');
  const guards = createGuardKit();
  return {
    pets,
    parts,
    guards,
    /** A frame, so many seconds after the raid; tells what the pet shows. */
    at(seconds: number, changed: Partial<GuardInfo> = {}, near = true): string {
      pets.animate(parts, seconds, 0.03, 0);
      guards.pose(
        parts,
        'pet',
        { ...idle, ...info, ...changed },
        { seconds, serverMs: SERVER + 1000 * seconds, near },
        0,
      );
      const [mark] = parts.head.children;
      // `makeMark` adds the cry before the drop, so child 0 is the cry.
      if (mark) return mark.children[0]!.visible ? 'cry' : 'outcome';
      return parts.hand.children.length > 0 ? 'stick' : '';
    },
  };
}

test('A fresh raid is shown once, then the pet stands as before', () => {
  const { at, guards, parts } = post({ raid: raid(7) });
  expect([0, 2.39, 2.41, 3.7, 3.9].map((t) => at(t))).toEqual(['cry', 'cry', 'outcome', 'outcome', '']);
  // Clears the alert but not the memory of raid 7, which `info` still carries and which is fresh
  // enough to start again at 4 s.
  guards.forget('pet', parts);
  expect(at(4)).toBe('');
  expect(at(5, { raid: raid(8, new Date(SERVER + 5000).toISOString()), guarding: true })).toBe('cry');
  expect(at(9, { guarding: true })).toBe('stick');
});

// An age of 40 000 ms is just at the limit, and already too old. The second frame is near in each
// row: a raid first met from afar counts as seen and must not show later.
test.each([
  ['an old one', { raid: raid(1, SERVER - 40_000) }, true],
  ['one without a time', { raid: raid(1, null) }, true],
  ['one seen from afar', { raid: raid(1) }, false],
  ['one on a stranger', { raid: raid(1, SERVER, { defender: 'friend' }) }, true],
  ['one without an id', { raid: raid(undefined) }, true],
])('Raids that never show: %s', (_, info, near) => {
  const { at } = post(info);
  expect(at(0, {}, near)).toBe('');
  expect(at(1)).toBe('');
});

test('The body turns to the raider the shorter way', () => {
  const { at, parts } = post({ raid: raid(1), toward: 3 });
  at(0);
  parts.root.rotation.y = -3;
  at(1);
  expect(parts.body.rotation.y).toBeCloseTo(3);
});

test('The stick comes back after the pet has been dressed anew', () => {
  const { at, pets, parts } = post({ guarding: true });
  at(0);
  pets.dress(parts, 'farm');
  expect(parts.hand.children).toHaveLength(0);
  expect(at(1)).toBe('stick');
  expect(at(2, { guarding: false })).toBe('');
});

test('A guard looks left, then right, then ahead', () => {
  // Each time lies in a still stretch of the six-second round; 8 is 2 in the second round.
  expect([0.5, 2, 4, 5.5, 8].map(glance)).toEqual([0, 1, -1, 0, 1]);
});
