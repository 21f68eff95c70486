/*
 * Runs whole pets through a kit frame by frame, with times made up by the tests, so that rhythm,
 * steps and chips can be checked at any frame rate. `born` gives each test a kit, a scene and one
 * pet, and records the beats that the kit reports through its hook. What the tests then look at is
 * what a scene would see: joint positions, visibility, the count of flying chips and the
 * renderer's own memory figures. Pets that a test builds beyond the first are disposed of by that
 * test.
 */
import { type InstancedMesh, Object3D, PerspectiveCamera, Scene, SkinnedMesh, Vector3, WebGLRenderer } from 'three';
import { afterEach, expect, test } from 'vitest';
import { disposeTree } from '../../core/dispose.ts';
import type { Quality } from '../../core/quality.ts';
import { JOINTS } from './joints.ts';
import { createPetKit } from './pet-kit.ts';
import type { PetParts } from './types.ts';

const LOOK = { form: 'sprite', color: 'sky' };
const ends: (() => void)[] = [];
// `splice(0)` empties the list as it hands it over, so a pet is not disposed of again after the
// next test. Running here rather than at the end of a test, it also cleans up after one that
// failed.
afterEach(() => {
  for (const end of ends.splice(0)) end();
});

/**
 * The pet itself is built on the low tier whatever is asked for; `quality` changes only the kit,
 * and with it the chips and the detail of the clothes.
 */
function born(quality: Quality = 'medium') {
  const kit = createPetKit(quality);
  const scene = new Scene();
  const parts = kit.buildLook(LOOK, undefined, 'low');
  scene.add(parts.root);
  const beats: string[] = [];
  kit.hooks.beat = (_, kind) => beats.push(kind);
  ends.push(() => {
    disposeTree(parts.root);
    kit.dispose();
  });
  // Looked up anew on each call, and 0 while the scene holds no instanced mesh.
  const chips = () => scene.children.find((child): child is InstancedMesh => 'isInstancedMesh' in child)?.count ?? 0;
  return { kit, scene, parts, beats, chips };
}

// The numbers are beats within the given seconds: 16 in 10 s is one every 0.625 s. `weave` is to
// make no beat at all, and neither is `constructor`, a name that every plain object inherits and
// that must not pass for a kind of work.
test.each([
  ['log', 10, { chop: 16 }],
  ['mine', 10, { pick: 16 }],
  ['smelt', 10, { hammer: 22 }],
  ['farm', 10, { hoe: 16 }],
  ['fish', 40, { cast: 10, reel: 10 }],
  ['carpentry', 10, { saw: 22 }],
  ['weave', 10, {}],
  ['constructor', 10, {}],
] as const)('%s beats in its rhythm at any frame rate', (activity, seconds, expected) => {
  const { kit, parts, beats } = born();
  kit.dress(parts, activity);
  // Seconds since 1970, as the city counts them.
  const start = 1.79e9 - parts.phase + 0.001;
  // The same pet lives through the same span three times, so its clock jumps back at each new
  // rate. Frames are then 0.111, 0.033 and 0.007 s apart.
  for (const rate of [9, 30, 144]) {
    beats.length = 0;
    for (let frame = 0; frame <= seconds * rate; frame++) kit.animate(parts, start + frame / rate, 1 / rate, 0);
    const counts = Object.fromEntries(
      Object.keys(expected).map((kind) => [kind, beats.filter((b) => b === kind).length]),
    );
    // This finds beats of a foreign kind, which the counts below would miss. The counts may be off
    // by one, because a beat can fall on either edge of the span.
    expect(new Set(beats)).toEqual(new Set(Object.keys(expected)));
    for (const [kind, count] of Object.entries(expected))
      expect(Math.abs(counts[kind]! - count)).toBeLessThanOrEqual(1);
  }
});

test('chips fly once for each blow, however many frames it takes, and come down', () => {
  const { kit, parts, chips } = born();
  kit.dress(parts, 'mine');
  parts.phase = 0;
  // The highest number of chips seen at once in 3 s, at a slow and a fast frame rate. Were chips
  // thrown on each frame of a blow, the fast run would show far more.
  const most = [20, 240].map((rate) => {
    let seen = 0;
    for (let frame = 0; frame < 3 * rate; frame++) {
      kit.animate(parts, frame / rate, 1 / rate, 0);
      seen = Math.max(seen, chips());
    }
    return seen;
  });
  // A blow every 0.625 s and chips that live for 0.7: two blows' chips at most.
  expect(most).toEqual([8, 8]);
  // With no work there are no new blows, and the 2 s that follow outlast the 0.7 s of any chip
  // still in the air.
  kit.dress(parts, '');
  for (let frame = 0; frame < 60; frame++) kit.animate(parts, 3 + frame / 30, 1 / 30, 0);
  expect(chips()).toBe(0);

  // A low kit has no chips, but its beats must go on, as sounds and other effects may hang on
  // them: 3 s hold four or five blows.
  const poor = born('low');
  poor.kit.dress(poor.parts, 'mine');
  for (let frame = 0; frame < 90; frame++) poor.kit.animate(poor.parts, frame / 30, 1 / 30, 0);
  expect(poor.beats.length).toBeGreaterThan(3);
  expect(poor.chips()).toBe(0);
});

test('a planted foot stays where it is while the pet walks over it', () => {
  const { kit, parts, beats } = born();
  // A point on the leg measured down from its pivot, so it moves with the leg's swing as the foot
  // does.
  const sole = (leg: Object3D) => {
    const height = leg.position.y + 0.02;
    return leg.localToWorld(new Vector3(0, -height, 0));
  };
  const slips: number[] = [];
  let before: Vector3 | null = null;
  for (let frame = 0; frame < 200; frame++) {
    // The root is moved before `animate`, at 0.6 units a second. The distance covered is what
    // makes it step, as the standing pet further down shows with the same `walking` value.
    parts.root.position.z += 0.01;
    kit.animate(parts, frame / 60, 1 / 60, 1);
    parts.root.updateWorldMatrix(true, true);
    const lifted = parts.legL.position.y > parts.legR.position.y + 1e-6;
    const foot = sole(parts.legL);
    // Only two planted frames in a row are compared. `before` is cleared while the foot is in the
    // air, so its way forward does not count as a slip.
    if (!lifted && before) slips.push(Math.abs(foot.z - before.z));
    before = lifted ? null : foot;
  }
  // Without this the next check could pass on nothing, since `Math.max` of an empty list is
  // -Infinity.
  expect(slips.length).toBeGreaterThan(50);
  expect(Math.max(...slips)).toBeLessThan(0.001);
  const steps = beats.length;
  expect(steps).toBeGreaterThan(4);

  // Held up by a wall it does not step, and a jump is no walk.
  for (let frame = 0; frame < 60; frame++) kit.animate(parts, 4 + frame / 60, 1 / 60, 1);
  parts.root.position.z += 5;
  kit.animate(parts, 5.1, 1 / 60, 1);
  expect(beats.length).toBe(steps);
});

test.each(['sprite', 'dragon'])('an armed %s walks without cutting itself or the ground', (form) => {
  const { kit, scene } = born();
  const parts = kit.buildLook({ form, gear: { weapon: 'epic' } }, undefined, 'low');
  scene.add(parts.root);
  const figure = parts.root.children.find((child) => child instanceof SkinnedMesh)!;
  const bones = figure.geometry.getAttribute('skinIndex');
  // The corners of the skinned figure that follow the weapon joint, going by the first joint index
  // of each.
  const blade = [...Array(bones.count).keys()].filter((i) => bones.getX(i) === JOINTS.indexOf('weapon'));
  expect(blade.length).toBeGreaterThan(50);
  const corner = new Vector3();
  const swings = { armR: [] as number[], armL: [] as number[] };
  for (let frame = 0; frame < 60; frame++) {
    parts.root.position.z += 0.02;
    kit.animate(parts, frame / 60, 1 / 60, 1);
    parts.root.updateMatrixWorld(true);
    parts.skeleton.update();
    for (const arm of ['armR', 'armL'] as const) swings[arm].push(parts[arm].rotation.x);
    for (const i of blade) {
      figure.applyBoneTransform(i, corner.fromBufferAttribute(figure.geometry.getAttribute('position'), i));
      expect(corner.y).toBeGreaterThan(0);
      const { x, y, z } = parts.body.worldToLocal(figure.localToWorld(corner));
      // The belly as an ellipsoid around y 0.59: the result is 1 on its surface and less inside.
      // 0.9 lets the blade sink in by a tenth; a corner at x 0.5 on the level of the middle gives
      // 0.82 and fails.
      expect(Math.hypot(x / 0.61, (y - 0.59) / 0.555, z / 0.56)).toBeGreaterThan(0.9);
    }
  }
  // It holds the weapon still and swings the other arm.
  const range = (angles: number[]) => Math.max(...angles) - Math.min(...angles);
  expect(range(swings.armL)).toBeLessThan(0.3);
  expect(range(swings.armR)).toBeGreaterThan(0.9);
  disposeTree(parts.root);
});

test('tools and hats take the place of what the look holds and wears', () => {
  const { kit } = born();
  const parts = kit.buildLook({ gear: { weapon: 'rare', shield: 'rare', crown: 'gold' } }, 'pink', 'low');
  // A frame has to pass after dressing, because `animate` is what calls `makeRoom`. `gather` keeps
  // the crown in sight yet still clears both arms.
  const at = (activity: string) => {
    kit.dress(parts, activity);
    kit.animate(parts, 1, 0.1, 0);
    const held = (arm: Object3D, thing: Object3D) => arm.getObjectById(thing.id) !== undefined;
    return [parts.crest.visible, held(parts.armL, parts.weapon), held(parts.armR, parts.shield)];
  };
  expect(at('')).toEqual([true, true, true]);
  expect(at('mine')).toEqual([false, false, false]);
  expect(at('gather')).toEqual([true, false, false]);
  expect(at('')).toEqual([true, true, true]);
  disposeTree(parts.root);
});

test('dressing and arming again and again leaves nothing behind on the GPU', () => {
  const { kit, scene, parts } = born();
  const renderer = new WebGLRenderer();
  const camera = new PerspectiveCamera();
  camera.position.z = 5;
  const { memory } = renderer.info;
  // Dresses, arms and draws once, as things reach the GPU only when drawn. The figures are copied
  // because `memory` is a live object that later draws change.
  const wear = (activity: string, loadout: unknown, inTemple = false) => {
    kit.dress(parts, activity, inTemple);
    kit.setLoadout(parts, loadout);
    kit.animate(parts, 1, 0, 0);
    renderer.render(scene, camera);
    return { ...memory, calls: renderer.info.render.calls };
  };
  const plain = wear('', null);
  const dressed = wear('mine', { weapon: 'rare', crown: 'gold', shield: 'a myth shield' });
  // All it wears is one more draw.
  expect(dressed.calls).toBe(plain.calls + 1);
  // Each round swaps both work and weapon, and must end on the very same numbers; one geometry or
  // texture left behind would add up here. In the temple only the textures are compared.
  for (const activity of ['log', 'cook', 'fish', 'mine', 'rest']) {
    const loadout = { weapon: activity };
    expect(wear(activity, loadout)).toEqual(dressed);
    expect(wear(activity, loadout, true).textures).toBe(dressed.textures);
  }
  expect(wear('', null).calls).toBe(plain.calls);
  disposeTree(parts.root);
  expect(memory.textures).toBeLessThan(plain.textures);
  renderer.dispose();
});

test('new work clears what other layers hung on the pet, but not the float', () => {
  const { kit, parts } = born();
  const hung = (on: keyof Pick<PetParts, 'hand' | 'effects'>) => parts[on].add(new Object3D()).children.length;
  kit.dress(parts, 'fish');
  expect(parts.float.visible).toBe(true);
  hung('hand');
  hung('effects');
  // Dressing for the work it already does must leave that in place; only a change of work clears
  // it.
  kit.dress(parts, 'fish');
  expect(parts.hand.children).toHaveLength(1);
  kit.dress(parts, '');
  expect(parts.hand.children).toHaveLength(0);
  expect(parts.effects.children).toEqual([parts.float]);
  expect(parts.float.visible).toBe(false);
});
