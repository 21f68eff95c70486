import { Box3, Group, Matrix4, Object3D, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Place } from '../../../art/kit/place.ts';
import { Pieces } from '../../../core/pieces.ts';
import type { RoomFunction } from '../../../records.ts';
import type { Footprint } from '../furnish/context.ts';
import type { Prop } from '../kit/kit.ts';
import { createSleeper, restPose } from './sleeper.ts';
import { createPetWalk, pauseWalk, updateWalk } from './walk.ts';
import { workSpot } from './work-spot.ts';

const SIZE = { W: 8, D: 6, H: 3 };

function prop(
  id: string,
  functions: RoomFunction[],
  x: number,
  build: (place: Place) => void = (p) => p.box([0, 0.5, 0], [1, 1, 1], 0),
): Prop {
  const place = new Place(new Pieces(), new Box3(), new Matrix4(), []);
  build(place);
  const object = new Group();
  object.position.x = x;
  return { id, functions, place, object };
}

test.each([
  ['smelt', [prop('medicine_cabinet', ['medicine'], 1), prop('furnace', ['craft'], -2)], 'furnace'],
  ['fish', [prop('medicine_cabinet', ['medicine'], 1), prop('nets', [], -2)], 'nets'],
  ['cook', [prop('bed', ['rest'], 1), prop('locker_a', ['locker'], 2)], ''],
])('a pet that has to %s finds its place', (activity, props, id) => {
  const spot = workSpot(activity, props, SIZE);
  expect(spot.prop).toBe(id);
  expect(Math.abs(spot.x)).toBeLessThanOrEqual(3.6);
});

test('a pet lies on the mattress with its head at the pillow', () => {
  const bed = prop('bed', ['rest'], 1, (place) => {
    place.box([0, 0.25, 0], [2, 0.5, 1], 0);
    place.box([0.8, 0.55, 0], [0.3, 0.12, 0.6], 0);
    place.box([0.95, 1, 0.45], [0.08, 2, 0.08], 0);
  });
  const pose = restPose(bed)!;
  const up = new Vector3(0, 1, 0).applyQuaternion(pose.turn);
  expect(up.x).toBeCloseTo(1);
  expect(pose.head.x).toBeGreaterThan(1.5);
  expect(restPose(prop('bed', [], 0, (place) => place.box([0, 0.2, 0], [0.3, 0.4, 0.3], 0)))).toBeNull();
});

test('a pet looks where it walks after a rest', () => {
  const pet = new Group();
  pet.rotation.y = Math.PI;
  const sleeper = createSleeper(new Scene(), pet, []);
  const none = () => [];
  const walk = createPetWalk({ W: 1, z0: -3, z1: 3, pet, low: false, fixed: none, moving: none });
  for (const resting of [true, false]) sleeper.setResting(resting);
  walk.path = [{ x: 0, z: 2 }];
  for (let i = 0; i < 40; i++) updateWalk(walk, 0.05);
  expect(pet.getWorldDirection(new Vector3()).z).toBeCloseTo(1);
  sleeper.dispose();
});

test('a resting pet lies on the bed that is there by now', () => {
  const bed = (height: number) => prop('bed', ['rest'], 0, (p) => p.box([0, height / 2, 0], [2, height, 1], 0));
  const props = [bed(0.1)];
  const pet = new Group();
  const sleeper = createSleeper(new Scene(), pet, props);
  const lies = () => {
    sleeper.update(0);
    return pet.position.y;
  };
  sleeper.setResting(true);
  const before = lies();
  props[0] = bed(0.6);
  expect(lies() - before).toBeCloseTo(0.5);
  sleeper.dispose();
});

test('a pet keeps off the furniture, and steps aside when some is put onto it', () => {
  const pet = new Object3D();
  let pieces: Footprint[] = [];
  let seed = 1;
  const random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
  const fixed = [{ id: 'stove', x: 1, z: 0, w: 1, d: 1, rot: 0 }];
  const walk = createPetWalk({
    W: 4,
    z0: -3,
    z1: 3,
    pet,
    low: false,
    fixed: () => fixed,
    moving: () => pieces,
    random,
  });
  let far = 0;
  for (let i = 0; i < 3000; i++) {
    const was = pet.position.clone();
    updateWalk(walk, 1 / 30);
    far += pet.position.distanceTo(was);
    expect(Math.abs(pet.position.x - 1) < 0.6 && Math.abs(pet.position.z) < 0.6).toBe(false);
  }
  expect(far).toBeGreaterThan(5);
  const { x, z } = pet.position;
  pieces = [{ id: 'table', x, z, w: 1, d: 1, rot: 30 }];
  pauseWalk(walk, true);
  updateWalk(walk, 1 / 30);
  expect(Math.hypot(pet.position.x - x, pet.position.z - z)).toBeGreaterThan(0.5);
});
