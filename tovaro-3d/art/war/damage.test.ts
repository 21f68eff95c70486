import { Group, type Mesh, type Object3D } from 'three';
import { expect, test } from 'vitest';
import { applyState } from './damage.ts';
import { createWarKit, type LookState, WAR } from './model-kit.ts';

const kit = createWarKit({ low: false });
const plain = createWarKit({ low: true });

/**
 * Holds one example of each case that `applyState` tells apart: terrain, an ordinary box, wheels
 * made of several pieces, and a hanging part. The ground must be added first, since a test takes
 * it as the first child.
 */
function cart(): Group {
  const model = new Group();
  const ground = kit.box(model, [0, 0.05, 0], [6, 0.1, 6], 0x55aa55);
  ground.userData.terrain = true;
  kit.box(model, [0, 1, 0], [1, 1, 1], WAR.teak);
  // With twelve wheels it is next to certain that a broken model loses at least one wheel piece,
  // whatever the seed.
  for (let i = 0; i < 12; i++) kit.wheel(model, [i - 6, 0.4, 0]);
  const arm = new Group();
  arm.userData.part = 'arm';
  arm.position.y = 2;
  model.add(arm);
  kit.box(arm, [0, 0, 0], [0.1, 0.1, 1], WAR.teak);
  return model;
}

/**
 * Flattens the tree into plain values in traversal order, so `toEqual` also notices added or
 * missing objects. Colours count through `userData.tint`; materials and geometries are not
 * compared.
 */
const looks = (model: Object3D) => {
  const out: unknown[] = [];
  model.traverse((object) => {
    const { position, rotation, scale, visible, userData } = object;
    out.push([position.toArray(), rotation.toArray(), scale.toArray(), visible, userData]);
  });
  return out;
};

test('equal seeds give equal ruins, and a whole model stays as it is', () => {
  expect(looks(applyState(kit, cart(), 'ok', 5))).toEqual(looks(cart()));
  for (const state of ['damaged', 'broken'] as const) {
    const first = looks(applyState(kit, cart(), state, 5));
    expect(looks(applyState(kit, cart(), state, 5))).toEqual(first);
    expect(looks(applyState(kit, cart(), state, 6))).not.toEqual(first);
  }
});

test('the ground never burns, damaged wheels stay complete and hanging parts sag', () => {
  // Turn about z and height afterwards. The arm starts at y 2, so broken gives 2 × 0.55 = 1.1, and
  // damaged leaves the height alone.
  const sag: Readonly<Record<Exclude<LookState, 'ok'>, readonly [number, number]>> = {
    damaged: [0.12, 2],
    broken: [0.7, 1.1],
  };
  for (const state of ['damaged', 'broken'] as const)
    for (let seed = 1; seed < 20; seed++) {
      const model = applyState(kit, cart(), state, seed);
      const [ground] = model.children as Mesh[];
      expect([ground!.userData.tint, ground!.scale.y, ground!.rotation.z]).toEqual([0x55aa55, 0.1, 0]);
      const arm = model.children.find(({ userData }) => userData.part === 'arm')!;
      expect([arm.rotation.z, arm.position.y]).toEqual([sag[state][0], expect.closeTo(sag[state][1])]);
      const wheels = model.children.filter(({ userData }) => userData.wheel);
      const missing = wheels.flatMap((wheel) => wheel.children).filter(({ visible }) => !visible).length;
      expect(missing > 0).toBe(state === 'broken');
    }
});

test('only damaged models smoke, and none on the low tier', () => {
  const smokes = (model: Object3D) => model.children.some(({ userData }) => userData.fx === 'smoke');
  expect(smokes(applyState(kit, cart(), 'damaged'))).toBe(true);
  expect(smokes(applyState(kit, cart(), 'broken'))).toBe(false);
  // The cart itself still comes from the detailed kit; only the kit handed to `applyState` decides
  // about smoke.
  expect(smokes(applyState(plain, cart(), 'damaged'))).toBe(false);
});
