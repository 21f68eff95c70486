/*
 * Builds a gun position: first the ground works, which depend on the level, then guns, shot and
 * flag on top of them at the height `deck`. Each gun is a group of its own, marked with a `part`
 * that `applyState` knows, so a damaged battery tilts a gun as one piece instead of scattering it.
 */
import { Group, type Object3D } from 'three';
import { BOTH } from '../../../core/series.ts';
import { ring } from '../../../core/shapes.ts';
import { WAR, type WarKit } from '../model-kit.ts';

/** How far from straight ahead the rim stays open for the guns. */
const GAP = 0.5;

/** Cannons behind sandbags, or on a round bastion. */
export function battery(kit: WarKit, model: Object3D, level: number): void {
  const r = 0.9 + 0.15 * level;
  // Must match the top of what is built below: the platform's planks end at 0.4 + 0.1 = 0.5, and
  // the bastion is as high as `deck`.
  const deck = level === 1 ? 0.5 : 1.1;
  if (level === 1) platform(kit, model);
  else bastion(kit, model, r, deck, level);
  for (const x of level === 3 ? [-0.45, 0.45] : [0]) gun(kit, model, x, deck, level);
  // Two on the ground, one on each gap between them.
  for (const [x, y, z] of [
    [0, 0.1, 0],
    [0, 0.1, 0.21],
    [0.18, 0.1, 0.1],
    [0.06, 0.26, 0.1],
  ] as const)
    kit.put(model, kit.geo.sph, WAR.char, [x - 0.62, deck + y, z - 0.65], [0.2, 0.2, 0.2]);
  kit.flag(model, [0.68, deck, -0.68], 1.3);
}

function platform(kit: WarKit, model: Object3D): void {
  kit.box(model, [0, 0.4, 0], [2, 0.2, 2], WAR.plank);
  for (const x of BOTH) for (const z of BOTH) kit.box(model, [0.85 * x, 0.2, 0.85 * z], [0.2, 0.4, 0.2], WAR.teakDark);
  for (let i = 0; i < 5; i++) kit.put(model, kit.geo.sph, WAR.cloth, [0.38 * (i - 2), 0.6, -0.88], [0.42, 0.24, 0.28]);
  // One bag fewer and half a step aside, so that each lies over a joint of the row below.
  for (let i = 0; i < 4; i++)
    kit.put(model, kit.geo.sph, WAR.cloth, [0.38 * (i - 1.5), 0.78, -0.88], [0.42, 0.24, 0.28]);
}

function bastion(kit: WarKit, model: Object3D, r: number, deck: number, level: number): void {
  kit.cyl(model, [0, deck / 2, 0], [2.2 * r, deck, 2.2 * r], WAR.stone);
  const merlon = level === 3 ? WAR.stone : WAR.stoneDark;
  for (let i = 0; i < 10; i++) {
    // Ten places, 36° apart. Sine goes to x and cosine to z, so angle 0 is +z, where the guns
    // point.
    const a = (i * Math.PI) / 5;
    // Sine and cosine bring the angle into −π to π, so that both sides of straight ahead are
    // measured alike. The neighbours at ±0.63 lie outside the gap of 0.5, so only the place at 0
    // stays empty.
    if (Math.abs(Math.atan2(Math.sin(a), Math.cos(a))) < GAP) continue;
    kit.box(model, [1.0 * r * Math.sin(a), deck + 0.16, 1.0 * r * Math.cos(a)], [0.34, 0.32, 0.3], merlon, [0, a, 0]);
  }
  if (level === 3)
    kit.put(model, ring(0.02, 20, 4), WAR.gold, [0, deck - 0.06, 0], [2.2 * r, 2.2 * r, 3], [Math.PI / 2, 0, 0]);
}

function gun(kit: WarKit, model: Object3D, x: number, deck: number, level: number): void {
  const carriage = new Group();
  carriage.position.set(x, deck, 0.1);
  carriage.userData.part = 'gun';
  model.add(carriage);
  for (const side of BOTH) {
    kit.box(carriage, [0.2 * side, 0.3, -0.05], [0.08, 0.3, 0.8], WAR.teak);
    // Radius and axle height are both 0.22, which sets the wheels on the deck.
    kit.wheel(carriage, [0.3 * side, 0.22, 0.1], 0.22);
  }
  const barrel = new Group();
  barrel.position.set(0, 0.5, 0.15);
  // A quarter turn would lay the barrel level along +z; 0.18 less keeps the muzzle raised by about
  // 10°. Within this group +y is therefore towards the muzzle.
  barrel.rotation.x = Math.PI / 2 - 0.18;
  carriage.add(barrel);
  const metal = level === 3 ? WAR.gold : WAR.bronze;
  kit.cyl(barrel, [0, 0, 0], [0.26, 1.3, 0.26], metal);
  for (const y of [-0.5, 0, 0.6]) kit.cyl(barrel, [0, y, 0], [0.31, 0.08, 0.31], metal);
  kit.cyl(barrel, [0, 0.645, 0], [0.18, 0.02, 0.18], WAR.char);
  kit.put(barrel, kit.geo.sph, metal, [0, -0.7, 0], [0.18, 0.2, 0.18]);
}
