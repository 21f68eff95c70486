/*
 * Builds the sprite, the dragon and all they can wear from bare builder kits, without the pet kit,
 * and checks shapes, triangle counts, placement and idle movement. `dragonIn` sets up most tests:
 * it makes a sprite rig and a dragon and lets the one take over the other. The last test draws
 * with a real renderer, to count what stays on the GPU once the kit's disposables are gone.
 */
import {
  BackSide,
  type Material,
  type Mesh,
  type Object3D,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { expect, test } from 'vitest';
import type { Quality } from '../../core/quality.ts';
import { kitFor } from './bake-kit.ts';
import { buildPet } from './body/build.ts';
import { eggColorFor } from './body/egg-colors.ts';
import { animatePet } from './body/idle.ts';
import { buildCrown, wearCrown } from './crowns/build.ts';
import { CROWNS } from './crowns/styles.ts';
import { dressDragon } from './dragon/dress.ts';
import { attachDragonItem, hiddenUnderGear } from './dragon/items.ts';
import { buildSprite } from './sprite/build.ts';
import { animateIdle } from './sprite/idle.ts';
import { makeKit } from './studio-kit.ts';
import type { BuilderKit, CrownId } from './types.ts';
import { attachItem, ITEM3D_IDS } from './worn/attach.ts';

/** Triangles of all that shows below a root; fails for a corner that is nowhere. */
function triangles(root: Object3D): number {
  let count = 0;
  root.updateWorldMatrix(true, true);
  root.traverseVisible((object) => {
    const { isMesh, geometry, material, matrixWorld } = object as Mesh;
    // Hidden branches are not visited at all, and meshes drawn from the back side stay out of the
    // count.
    if (!isMesh || (material as Material).side === BackSide) return;
    count += geometry.index!.count / 3;
    const corners = geometry.getAttribute('position');
    const corner = new Vector3();
    let farthest = 0;
    for (let i = 0; i < corners.count; i++)
      farthest = Math.max(farthest, corner.fromBufferAttribute(corners, i).applyMatrix4(matrixWorld).length());
    // A single NaN corner makes `farthest` NaN, which fails both comparisons. A mesh without
    // corners stays at 0 and fails this one.
    expect(farthest).toBeGreaterThan(0);
    expect(farthest).toBeLessThan(4);
  });
  return count;
}

function dragonIn(kit: BuilderKit) {
  // `dressDragon` hangs the dragon below the root of the sprite rig, so from here on that root
  // stands for both.
  const rig = buildSprite(kit);
  const dragon = buildPet(kit, eggColorFor('#ff4fa0'));
  return { rig, dragon, dress: dressDragon(rig, dragon) };
}

// The numbers are upper limits on triangles for a body, for one worn item and for a crown.
test.each<[Quality, number, number, number]>([
  ['low', 4500, 900, 3600],
  ['medium', 7000, 1500, 4200],
  ['high', 12000, 2600, 6000],
])('on the %s tier every part of every look has a shape and keeps to its triangles', (tier, body, item, crown) => {
  const kit = kitFor(tier);
  const { rig, dragon, dress } = dragonIn(kit);
  // Weapon and shield would otherwise count towards the body.
  for (const gear of [rig.weaponG, rig.shieldG]) gear.visible = false;
  // The first rig has been taken over by the dragon, so the sprite needs one of its own.
  const sprite = buildSprite(kit);
  for (const root of [rig.root, sprite.root]) {
    const count = triangles(root);
    expect(count).toBeGreaterThan(1000);
    expect(count).toBeLessThan(body);
  }
  for (const id of ITEM3D_IDS) {
    for (const pieces of [attachDragonItem(kit, dress, id), attachItem(kit, sprite, id)]) {
      // Sneakers come as a pair, one piece for each foot, and their triangles are added up.
      expect(pieces).toHaveLength(id === 'sneakers' ? 2 : 1);
      const count = pieces.reduce((sum, piece) => sum + triangles(piece), 0);
      expect(count, id).toBeGreaterThan(50);
      expect(count, id).toBeLessThan(item);
    }
  }
  for (const id of Object.keys(CROWNS) as CrownId[]) {
    const made = buildCrown(kit, id);
    wearCrown(made, dress.mount);
    // There is no lower limit here, but `triangles` itself fails for a crown with an empty or
    // broken mesh.
    expect(triangles(made), id).toBeLessThan(crown);
  }
  expect(dragon.root.parent).toBe(rig.root);
});

test('words that name nothing dress nobody', () => {
  const kit = kitFor('low');
  const { rig, dress } = dragonIn(kit);
  // The first two are found on any plain object through its prototype, so a bare lookup by key
  // would return something for them.
  for (const word of ['constructor', '__proto__', 'top_hat', '']) {
    expect(attachItem(kit, rig, word)).toEqual([]);
    expect(attachDragonItem(kit, dress, word)).toEqual([]);
  }
});

test('a dragon takes the place of the sprite and its gear, and holds it above the ground', () => {
  const { rig, dragon, dress } = dragonIn(kitFor('low'));
  // The parts of the sprite are hidden, not removed.
  expect(rig.root.children.filter((child) => child.visible)).toEqual([dragon.root]);
  expect(rig.weaponG.parent).toBe(dress.weaponHand);
  expect(rig.shieldG.parent).toBe(dress.shieldHand);
  rig.root.updateWorldMatrix(true, true);
  // Brought into the space of the dragon's root, to be compared with its paws: the weapon belongs
  // to the second paw, the shield to the first.
  const [grip, shield] = [rig.weaponG, rig.shieldG].map((gear) =>
    dragon.root.worldToLocal(gear.getWorldPosition(new Vector3())),
  );
  expect(grip!.distanceTo(dragon.paws[1].position)).toBeLessThan(0.14);
  expect(shield!.distanceTo(dragon.paws[0].position)).toBeLessThan(0.3);
  expect(shield!.y).toBeGreaterThan(0.37);
});

test('gear hides what would be in its way', () => {
  const hidden = (gear: { weapon: string; crown: string }) => ITEM3D_IDS.filter((id) => hiddenUnderGear(id, gear));
  expect(hidden({ weapon: '', crown: 'gold' })).toEqual(['star_cap']);
  expect(hidden({ weapon: 'rare', crown: '' })).toEqual(['soft_ball', 'magic_wand']);
  expect(hidden({ weapon: '', crown: '' })).toEqual([]);
});

// The `#` may be missing, but there must be six hex digits: `#12345` and the word `pink` both end
// up at the default 0x3db8ff. Gold is a mark on certain colours and does not come from the
// fallback.
test.each<[unknown, number, boolean]>([
  ['#FFC233', 0xffc233, true],
  ['#ffc23d', 0xffc23d, true],
  ['ff7bac', 0xff7bac, false],
  ['#123456', 0x123456, false],
  ['pink', 0x3db8ff, false],
  ['#12345', 0x3db8ff, false],
  [undefined, 0x3db8ff, false],
])('an egg stored as %s', (stored, hex, gold) => {
  const color = eggColorFor(stored);
  expect(color.hex).toBe(hex);
  expect(color.gold === true).toBe(gold);
});

test('standing still depends on the time alone, and eyes blink', () => {
  const { rig, dragon } = dragonIn(kitFor('low'));
  const pose = () => [dragon.dragon.wings[0].rotation.y, dragon.dragon.tail.rotation.y, dragon.body.scale.y];
  animatePet(dragon, 1.2);
  const first = pose();
  // Going on to 1.7 and back to 1.2 must give exactly the first pose again, which fails if any
  // movement is added up from call to call.
  animatePet(dragon, 1.7);
  expect(pose()).not.toEqual(first);
  animatePet(dragon, 1.2);
  expect(pose()).toEqual(first);

  const open = (t: number) => {
    animatePet(dragon, t);
    return dragon.eyes[0].scale.y === 1;
  };
  // A lid counts as open only at full scale, so the blink lies somewhere between 1.9 and 2.2.
  expect([1.9, 2.05, 2.2, 3.9].map(open)).toEqual([true, false, true, true]);

  animateIdle(rig, 0, true);
  // Written as a subtraction because `toEqual` compares exactly, and a rounded -0.55 could differ
  // in the last digit.
  expect(rig.arms.map((arm) => arm.rotation.z)).toEqual([0.15 - 0.7, -0.15]);
  animateIdle(rig, 0, true, 0.5);
  expect(rig.bodyG.position.y).toBe(0.5);
  expect(rig.feet[0].position.y).toBeCloseTo(0.61);
});

test('the studio draws halos and outlines, and leaves nothing behind', () => {
  const renderer = new WebGLRenderer({ alpha: true });
  renderer.setSize(16, 16);
  const scene = new Scene();
  const disposables: { dispose(): void }[] = [];
  const kit = makeKit(renderer, scene, disposables);
  const { rig } = dragonIn(kit);
  animateIdle(rig, 0, true);
  expect(rig.auras.map((aura) => aura.parts.length)).toEqual([8, 8]);
  scene.add(rig.root);
  renderer.render(scene, new PerspectiveCamera(50, 1, 0.1, 20).translateZ(8));
  // Drawing is what uploads geometry and compiles programs. This also makes sure there was
  // something to release, or the limits after the disposal would prove nothing.
  expect(renderer.info.memory.geometries).toBeGreaterThan(30);
  // Weak phones need a good part of a second for each.
  expect(renderer.info.programs!.length).toBeLessThanOrEqual(5);
  // Only what the kit put on its list is disposed of, without a walk through the rig, so a
  // resource missing from the list shows up below.
  for (const one of disposables) one.dispose();
  // The one of all sprites is three's own.
  expect(renderer.info.memory.geometries).toBeLessThanOrEqual(1);
  // This one is the renderer's.
  expect(renderer.info.memory.textures).toBeLessThanOrEqual(1);
  renderer.dispose();
});
