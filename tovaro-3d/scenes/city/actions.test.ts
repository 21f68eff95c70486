import { Group, Mesh, RingGeometry, Sprite, Vector3 } from 'three';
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

test('the ring around the own pet stays where it is while the pet bows and lies, in the saddle, too', () => {
  const ctx = testContext(smallTown(), 'low');
  const actions = createActions(ctx);
  const [group, ring] = [new Group(), new Mesh()];
  group.rotation.set(0, 2, 0, 'YXZ');
  group.add(ring);
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  const lean = (action: string, seatY: number) => {
    group.position.y = seatY;
    ctx.pets.set('__me', { group, ring, ride: { seatY } } as unknown as CityPet);
    clock.mockReturnValue(0);
    actions.play('me', action);
    clock.mockReturnValue(800);
    actions.update();
    group.updateMatrixWorld();
    const upOf = (one: Group | Mesh) => new Vector3(0, 1, 0).transformDirection(one.matrixWorld).y;
    const away = ring.getWorldPosition(new Vector3()).distanceTo(new Vector3(0, 0.03, 0));
    return [upOf(group) < 0.95, Math.abs(upOf(ring) - 1) < 1e-6, away < 1e-6];
  };
  for (const seatY of [0, 1.4])
    for (const action of ['bow', 'sleep']) expect(lean(action, seatY)).toEqual([true, true, true]);
  clock.mockRestore();
});
