import { Group, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testContext } from '../test-context.ts';
import { smallTown } from '../test-scene.ts';
import type { CityPet } from './pet.ts';
import { createPetSounds } from './sounds.ts';

let now = 0;
beforeEach(() => void vi.spyOn(performance, 'now').mockImplementation(() => now));
afterEach(() => void vi.restoreAllMocks());

test('only a leap of the own pet sounds like a teleport', () => {
  const heard: string[] = [];
  const ctx = testContext(smallTown(), 'low', { onSound: (name) => void heard.push(name) });
  const own = { group: new Group(), carried: new Vector3(), entry: { activity: '', moving: false } };
  ctx.pets.set('__me', own as unknown as CityPet);
  const sounds = createPetSounds(ctx);
  /** How often it has sounded after a frame in which the pet is there, so far out in its boat. */
  const frame = (x: number, boat = 0, ms = 16) => {
    now += ms;
    own.carried.set(0, 0, boat);
    own.group.position.set(x, 0, boat);
    sounds.update();
    return heard.length;
  };
  expect([frame(0), frame(1)]).toEqual([0, 0]);
  expect(frame(20)).toBe(1);
  // Its boat comes in from the sea at once when a trip ends early.
  expect([frame(20, 12), frame(20)]).toEqual([1, 1]);
  // While the page slept it walked on.
  expect(frame(60, 0, 5000)).toBe(1);
  expect(frame(80)).toBe(2);
});
