/** Siege engines of plain colours, without the troops' common picture. */

import { Group, type Object3D } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { gable } from '../../kit/shapes.ts';
import { applyState } from '../damage.ts';
import { type LookState, WAR, type WarKit } from '../model-kit.ts';
import { type EngineKind, PUSH_POINTS } from './kinds.ts';

/**
 * Turns for shapes that stand along y: ACROSS lays them along x, ALONG along z with the upper end
 * forward. Sizes are still given before the turn, so a cylinder's length is the middle number.
 */
const ACROSS: Vec3 = [0, 0, Math.PI / 2];
const ALONG: Vec3 = [Math.PI / 2, 0, 0];

/** A group that moves by itself, with its origin where it turns. */
function part(model: Object3D, name: string, at: Vec3, pitch = 0): Group {
  const group = new Group();
  group.position.set(...at);
  group.rotation.x = pitch;
  group.userData.part = name;
  model.add(group);
  return group;
}

/** Two shafts that rise from the deck to a bar at the pushers' chests. */
function handles(kit: WarKit, model: Object3D, z: number, width = 1.1): void {
  for (const side of BOTH)
    kit.box(model, [(side * width) / 2, 0.62, z], [0.08, 0.08, 0.8], WAR.teakLight, [0.38, 0, 0]);
  kit.box(model, [0, 0.77, z - 0.36], [width + 0.08, 0.08, 0.08], WAR.teakLight);
}

/**
 * The radius is also the height of the hub, so the wheels touch the ground at y 0.
 */
function wheels(kit: WarKit, model: Object3D, x: number, radius: number, rows: readonly number[]): void {
  for (const side of BOTH) for (const z of rows) kit.wheel(model, [side * x, radius, z], radius);
}

function catapult(kit: WarKit, model: Object3D): void {
  for (const side of BOTH) kit.box(model, [0.55 * side, 0.45, 0], [0.16, 0.16, 2.4], WAR.teak);
  for (const z of [-1, 0, 1]) kit.box(model, [0, 0.45, z], [1.2, 0.12, 0.14], WAR.teak);
  wheels(kit, model, 0.72, 0.42, [-0.85, 0.85]);
  // The legs lean on each other below the axle they carry.
  for (const side of BOTH) {
    // The feet stand apart and the tops close in on the axle: leaning by 0.25 moves each top 0.16
    // inwards, to z -0.01 and -0.19, evenly around -0.1.
    kit.box(model, [0.45 * side, 1.05, 0.15], [0.12, 1.3, 0.12], WAR.teak, [-0.25, 0, 0]);
    kit.box(model, [0.45 * side, 1.05, -0.35], [0.12, 1.3, 0.12], WAR.teak, [0.25, 0, 0]);
  }
  kit.cyl(model, [0, 1.62, -0.1], [0.12, 1.05, 0.12], WAR.iron, ACROSS);

  // The same point as the axle's centre, so that the arm turns on it.
  const arm = part(model, 'arm', [0, 1.62, -0.1], -0.55);
  kit.box(arm, [0, 0, 0.5], [0.13, 0.13, 2.4], WAR.teakLight);
  kit.put(arm, kit.geo.sph, WAR.hide, [0, 0.04, 1.65], [0.42, 0.22, 0.42]);
  kit.box(arm, [0, -0.32, -0.6], [0.55, 0.55, 0.5], WAR.stoneDark);
  // The band is 0.03 wider and deeper than the weight, so it stands out by 0.015 on each side
  // instead of vanishing inside.
  kit.box(arm, [0, -0.32, -0.6], [0.58, 0.08, 0.53], WAR.iron);

  for (const side of BOTH) kit.cyl(model, [0.2 * side, 0.62, 0.9], [0.22, 0.22, 0.22], WAR.rope, ACROSS);
  for (const x of [-0.2, 0, 0.2]) kit.put(model, kit.geo.sph, WAR.stone, [x, 0.62, 0.55], [0.22, 0.22, 0.22]);
  handles(kit, model, -1.45);
  kit.flag(model, [0.55, 0.53, -1.05], 1.1);
}

function ram(kit: WarKit, model: Object3D): void {
  kit.box(model, [0, 0.42, 0], [1.3, 0.14, 2.6], WAR.teak);
  wheels(kit, model, 0.75, 0.38, [-0.95, 0, 0.95]);
  for (const side of BOTH)
    for (const z of [-1.1, 0, 1.1]) kit.box(model, [0.55 * side, 1.05, z], [0.12, 1.2, 0.12], WAR.teak);
  for (const side of BOTH) {
    // Each half is 0.88 wide and turns around its own middle. Tilted by 0.62, its inner edge lands
    // at x 0, y 2.08, where the ridge beam covers the joint; its outer edge hangs at x 0.72, y
    // 1.56. Width, tilt and position only fit together.
    const roof = part(model, 'roof', [0.36 * side, 1.82, 0]);
    roof.rotation.z = -0.62 * side;
    kit.box(roof, [0, 0, 0], [0.88, 0.08, 2.7], WAR.hide);
    for (let i = 0; i < 5; i++) kit.box(roof, [0, 0.05, 0.55 * (i - 2)], [0.88, 0.04, 0.08], WAR.teakDark);
  }
  kit.box(model, [0, 2.12, 0], [0.14, 0.12, 2.8], WAR.red);
  for (const end of BOTH) kit.put(model, gable(), WAR.red, [0, 1.58, 1.33 * end], [1.42, 0.5, 0.04]);

  // The log has its origin at its own middle, 1 above the ground, and the iron bars reach from
  // there to y 2, below the roof's ridge. Everything in this group moves with the log.
  const log = part(model, 'ram', [0, 1, 0.3]);
  kit.cyl(log, [0, 0, 0], [0.34, 2.9, 0.34], WAR.teakDark, ALONG);
  // ALONG turns the cone's tip to +z. The log ends at 1.45 and the cone starts at 1.37, so no gap
  // shows between them.
  kit.put(log, kit.geo.cone, WAR.bronze, [0, 0, 1.62], [0.46, 0.5, 0.46], ALONG);
  for (const side of BOTH) {
    kit.put(log, kit.geo.sph, WAR.bronze, [0.2 * side, 0.08, 1.42], [0.16, 0.16, 0.16]);
    kit.cyl(log, [0, 0.5, 0.6 * side], [0.04, 1, 0.04], WAR.iron);
  }
  handles(kit, model, -1.55, 1.2);
}

function ladder(kit: WarKit, model: Object3D): void {
  kit.box(model, [0, 0.42, 0], [1.1, 0.14, 2], WAR.teak);
  wheels(kit, model, 0.66, 0.36, [-0.7, 0.7]);
  kit.box(model, [0, 0.93, -0.62], [1, 0.9, 0.1], WAR.plank);

  // Pivot and pitch also decide where the two ropes below must end, for those belong to the cart
  // and do not follow the ladder.
  const steps = part(model, 'ladder', [0, 0.6, -0.5], 0.62);
  for (const side of BOTH) {
    kit.box(steps, [0.38 * side, 1.8, 0], [0.1, 3.6, 0.1], WAR.teakLight);
    kit.put(steps, kit.geo.cone, WAR.iron, [0.38 * side, 3.68, 0.1], [0.12, 0.3, 0.12], [1.2, 0, 0]);
  }
  for (let i = 0; i < 11; i++) kit.cyl(steps, [0, 0.25 + 0.32 * i, 0], [0.06, 0.76, 0.06], WAR.teak, ACROSS);
  for (const side of BOTH) kit.cyl(model, [0.45 * side, 1.13, 0.61], [0.03, 1.45, 0.03], WAR.rope, [-0.35, 0, 0]);
  handles(kit, model, -1.25);
}

function towerCart(kit: WarKit, model: Object3D): void {
  kit.box(model, [0, 0.42, 0], [1.6, 0.16, 1.8], WAR.teak);
  wheels(kit, model, 0.9, 0.42, [-0.65, 0.65]);
  // The posts reach from y 0.45, inside the deck, to 3.25, just above the top floor at 3.15.
  for (const x of BOTH) for (const z of BOTH) kit.box(model, [0.68 * x, 1.85, 0.7 * z], [0.12, 2.8, 0.12], WAR.teak);
  for (const y of [1.3, 2.2, 3.15]) kit.box(model, [0, y, 0], [1.5, 0.1, 1.55], WAR.plank);
  // The origin is that of the model, so the pieces of the shield keep the coordinates they would
  // have on the cart.
  const shield = part(model, 'shield', [0, 0, 0]);
  kit.box(shield, [0, 1.75, 0.82], [1.5, 2.2, 0.08], WAR.hide);
  for (let i = 0; i < 6; i++) kit.box(shield, [0.24 * i - 0.6, 1.75, 0.87], [0.04, 2.2, 0.03], WAR.teakDark);
  for (const y of [1.6, 2.5]) for (const x of BOTH) kit.box(shield, [0.35 * x, y, 0.875], [0.08, 0.3, 0.02], WAR.char);
  for (const side of BOTH) kit.box(model, [0.76 * side, 1.75, 0], [0.06, 2.2, 1.5], WAR.hide);
  for (const side of BOTH) {
    for (const x of [-0.6, -0.2, 0.2, 0.6]) kit.box(model, [x, 3.4, 0.72 * side], [0.18, 0.4, 0.08], WAR.teak);
    // The long rows already fill the corners at x 0.6, so the sides get only two blocks each.
    for (const z of [-0.35, 0.35]) kit.box(model, [0.72 * side, 3.4, z], [0.08, 0.4, 0.18], WAR.teak);
  }
  kit.put(model, kit.geo.cone4, WAR.thatch, [0, 3.95, 0], [2.7, 0.6, 2.7]);
  kit.flag(model, [0, 4.2, 0], 0.9);
  handles(kit, model, -1.25, 1.4);
}

function cannon(kit: WarKit, model: Object3D): void {
  for (const side of BOTH) {
    kit.box(model, [0.28 * side, 0.35, 0], [0.1, 0.4, 1.1], WAR.teak);
    kit.wheel(model, [0.42 * side, 0.4, -0.1], 0.4);
  }
  const gun = part(model, 'gun', [0, 0.62, 0]);
  // A quarter turn would lay the barrel flat along z; 0.2 less lifts the muzzle. Half its length
  // of 1.5 then leads from its middle to about y 0.18, z 0.98, where the dark disc closes the
  // mouth. A change of angle or length must move that disc too.
  const raised: Vec3 = [Math.PI / 2 - 0.2, 0, 0];
  kit.cyl(gun, [0, 0.03, 0.25], [0.3, 1.5, 0.3], WAR.bronze, raised);
  kit.put(gun, kit.geo.sph, WAR.bronze, [0, -0.07, -0.45], [0.36, 0.36, 0.36]);
  kit.cyl(gun, [0, 0.18, 0.98], [0.2, 0.02, 0.2], WAR.char, raised);
  kit.box(model, [0, 0.2, -0.9], [0.2, 0.12, 0.8], WAR.teak);
  for (let i = 0; i < 3; i++) {
    // Two balls side by side at z -0.6, x 0.45 and 0.65, and the third behind the first at z -0.8.
    const at: Vec3 = [0.45 + 0.2 * (i % 2), 0.12, -0.6 - 0.2 * Math.floor(i / 2)];
    kit.put(model, kit.geo.sph, WAR.char, at, [0.2, 0.2, 0.2]);
  }
}

/**
 * The record type demands a builder for every kind, so a new kind does not compile until it has
 * one here.
 */
const BUILDERS: Readonly<Record<EngineKind, (kit: WarKit, model: Object3D) => void>> = {
  catapult,
  ram,
  ladder,
  tower_cart: towerCart,
  cannon,
};

/** An engine that advances towards +z. */
export function siege(kit: WarKit, kind: EngineKind, state: LookState = 'ok'): Group {
  const model = new Group();
  BUILDERS[kind](kit, model);
  // `pushPoints` is the shared table's own list, not a copy, so callers must not change it.
  model.userData = { kind, state, pushPoints: PUSH_POINTS[kind], pushFacing: 0 };
  // Runs last, once all pieces are in the model. The last argument differs from kind to kind: 19
  // for the catapult, 14 for the ram, 17 for the ladder, 21 for the tower cart. "cannon" is as
  // long as "ladder" and would also get 17, hence its own 31.
  return applyState(kit, model, state, kind === 'cannon' ? 31 : 11 + kind.length);
}
