import { Group, Mesh, RingGeometry, Sprite } from 'three';
import { expect, test, vi } from 'vitest';
import { createActions } from './actions.ts';
import { whenDrawn, withOwnPet } from './context.ts';
import type { CityPet } from './pets/pet.ts';
import { playEffects } from './steps.ts';
import { testContext } from './test-context.ts';
import { smallTown } from './test-scene.ts';

test('an hour in the background leaves neither texts nor fireworks for all that has happened', () => {
  const ctx = testContext(smallTown(), 'low');
  const actions = createActions(ctx);
  ctx.drawn = true;
  for (const key of ['__me', 'a']) ctx.pets.set(key, { group: new Group() } as CityPet);
  ctx.own.at = ctx.pets.get('__me')!.group;
  const shown = () => {
    playEffects(ctx, 0);
    const { children } = ctx.scene;
    const texts = children.filter((child) => child instanceof Sprite);
    // Each new level has one ring on the ground.
    const rings = children.filter((child) => child instanceof Mesh && child.geometry instanceof RingGeometry);
    return [texts.length, rings.length];
  };
  const rise = (level: number) => {
    for (const who of ['me', 'a']) actions.play(who, 'level_up', level, undefined, { level });
    actions.floatText('a', `+${level}`);
  };
  const clock = vi.spyOn(performance, 'now');
  for (let minute = 0; minute < 60; minute++) {
    clock.mockReturnValue(60_000 * minute);
    rise(minute);
  }
  clock.mockReturnValue(60_000 * 60);
  expect(shown()).toEqual([1, 1]);
  rise(60);
  expect(shown()).toEqual([1, 3]);
  clock.mockRestore();
});

test('what the player should see waits until no card covers the town', () => {
  const seen: string[] = [];
  let covered = true;
  const ctx = testContext(smallTown(), 'low', { isCovered: () => covered, onLevelUp: () => seen.push('level') });
  ctx.drawn = true;
  ctx.own.at = new Group();
  createActions(ctx).play('me', 'level_up', 1, undefined, { level: 4 });
  whenDrawn(ctx, () => seen.push('house'));
  withOwnPet(ctx, () => seen.push('words'));
  playEffects(ctx, 0);
  expect(seen).toEqual([]);
  covered = false;
  playEffects(ctx, 0);
  playEffects(ctx, 0);
  expect(seen).toEqual(['level', 'house', 'words']);
});
