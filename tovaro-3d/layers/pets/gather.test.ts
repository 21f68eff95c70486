import { Group, type InstancedMesh, PerspectiveCamera, Scene } from 'three';
import { expect, test } from 'vitest';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { Quality } from '../../core/quality.ts';
import type { WaterFinder } from './api.ts';
import { createGatherFx } from './gather.ts';

/** Pets at work, by the server's seconds. */
function meadow(quality: Quality = 'high', camera: PerspectiveCamera | null = null) {
  const scene = new Scene();
  const kit = createPetKit('low');
  const gather = createGatherFx(scene, quality, camera);
  kit.hooks.fx = gather.beat;
  const fx = scene.getObjectByName('gatherfx')!;
  const pets = new Map<string, ReturnType<typeof hire>>();
  let gains = 0;
  fx.addEventListener('childadded', ({ child }) => {
    if (child.type === 'Sprite') gains++;
  });
  let clock = 1.8e9;

  function hire(key: string, activity: string, x: number) {
    const parts = kit.buildLook({}, undefined);
    parts.phase = -clock;
    const pet = { parts, activity, x, near: true, stands: true, group: new Group().add(parts.root) };
    kit.dress(parts, activity);
    scene.add(pet.group);
    pets.set(key, pet);
    return pet;
  }

  return {
    gather,
    fx,
    scene,
    pets,
    hire,
    /** The number of words that have floated up so far. */
    gains: () => gains,
    jump: (seconds: number) => void (clock += seconds),
    run(seconds: number, fps = 30) {
      const start = clock;
      for (let frame = 1; frame <= Math.round(seconds * fps); frame++) {
        clock = start + frame / fps;
        for (const [key, { parts, group, activity, x, near, stands }] of pets) {
          const offset = gather.offsetOf(key);
          group.position.set(x + (offset?.x ?? 0), 0, offset?.z ?? 0);
          kit.animate(parts, clock, 1 / fps, 0);
          gather.pose(key, group, parts, activity, near, stands);
        }
        gather.update(clock);
      }
    },
  };
}

test.each([
  ['log', 1],
  ['mine', 3],
  // One for each cast, although the next cast comes before the fish is in.
  ['fish', 3],
  ['farm', 1],
  ['gather', 2],
  ['harvest_tree', 2],
  ['constructor', 0],
])('17 seconds of "%s" pay %i times, on slow phones too and while the clock is set', (activity, pays) => {
  for (const fps of [60, 12]) {
    const { hire, run, jump, gains } = meadow();
    hire('__me', activity, 0);
    run(17, fps);
    expect(gains(), `${fps} fps`).toBe(pays);
    jump(-60);
    run(0.5, fps);
    jump(3600);
    run(0.5, fps);
    expect(gains()).toBeLessThanOrEqual(pays + 1);
  }
});

test('crops grow by the second, not by the frame', () => {
  const heights = [60, 12].map((fps) => {
    const { hire, run, fx } = meadow();
    hire('__me', 'farm', 0);
    run(5.6, fps);
    const crops = fx.children.find((child) => (child as InstancedMesh).count === 9) as InstancedMesh;
    return crops.instanceMatrix.array[5]!;
  });
  expect(heights[0]).toBeGreaterThan(0.1);
  expect(heights[1]).toBeCloseTo(heights[0]!, 1);
});

test('the own pet and six others get something to work at, on the low tier the own one', () => {
  // A fishing pet keeps its own float until the layer gives it one.
  const served = ({ pets }: ReturnType<typeof meadow>) =>
    [...pets].filter(([, { parts }]) => !parts.float.visible).map(([key]) => key);
  const high = meadow();
  for (const key of 'abcdefg') high.hire(key, 'fish', 3 * key.charCodeAt(0));
  high.run(0.1);
  expect(served(high)).toEqual([...'abcdef']);
  high.pets.get('b')!.near = false;
  high.run(0.1);
  expect(served(high)).toEqual([...'acdefg']);
  // Whoever is no longer there makes room after a second.
  high.pets.delete('a');
  high.run(0.5);
  expect(served(high)).toEqual([...'cdefg']);
  high.run(1);
  expect(served(high)).toEqual([...'cdefg']);
  high.pets.get('b')!.near = true;
  high.run(0.1);
  expect(served(high)).toEqual([...'bcdefg']);
  high.hire('__me', 'fish', -3);
  high.run(0.1);
  expect(served(high)).toEqual([...'bcdefg', '__me']);
  // A pet that walks on takes nothing up before it stands.
  const walker = high.pets.get('b')!;
  walker.stands = false;
  for (let step = 0; step < 4; step++) {
    walker.x += 0.5;
    high.run(0.1);
    expect(served(high)).toEqual([...'cdefg', '__me']);
  }
  walker.stands = true;
  high.run(0.1);
  expect(served(high)).toEqual([...'bcdefg', '__me']);

  const low = meadow('low');
  for (const key of ['other', '__me']) low.hire(key, 'fish', 3 * key.length);
  low.run(0.1);
  expect(served(low)).toEqual(['__me']);
});

test('a pet walks around its prop when one hides the other, and then faces it', () => {
  const camera = new PerspectiveCamera();
  camera.position.set(0, 5, 10);
  const { hire, run, gather } = meadow('high', camera);
  const { group } = hire('__me', 'log', 0);
  run(2);
  expect(gather.offsetOf('__me')).toBeNull();
  const yaw = group.rotation.y;
  const tree = { x: 0.78 * Math.sin(yaw), z: 0.78 * Math.cos(yaw) };
  // Right behind the tree as the pet sees it.
  camera.position.set(-10 * Math.sin(yaw), 5, -10 * Math.cos(yaw));
  run(1.1);
  expect(gather.offsetOf('__me')).toBeNull();
  run(1.5);
  const { x, z } = group.position;
  expect(Math.hypot(tree.x - x, tree.z - z)).toBeCloseTo(0.78);
  const toTree = Math.atan2(tree.x - x, tree.z - z);
  expect(Math.cos(group.rotation.y - toTree)).toBeGreaterThan(0.999);
  const seen = (tree.x - x) * camera.position.x + (tree.z - z) * camera.position.z;
  expect(Math.abs(seen) / 7.8).toBeLessThan(0.85);
});

test('a fishing pet turns to water that arrives later', () => {
  const { hire, run, gather } = meadow();
  const { group } = hire('__me', 'fish', 0);
  let water: ReturnType<WaterFinder> = null;
  gather.setWaterFinder(() => water);
  run(2);
  expect(group.rotation.y).toBe(0);
  water = { x: -3, y: -0.2, z: 0, d: 3 };
  run(1.2);
  expect(group.rotation.y).toBeCloseTo(-Math.PI / 2);
});

test('nothing is left behind', () => {
  const { hire, run, gather, scene, fx } = meadow();
  const { group } = hire('__me', 'log', 0);
  run(7);
  gather.levelUp(group, 'Lv.2');
  gather.wade('__me', group.position);
  run(0.1);
  gather.dispose();
  expect(scene.children).not.toContain(fx);
  expect(fx.children).toHaveLength(0);
});
