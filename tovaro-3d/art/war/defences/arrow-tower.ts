/*
 * Stacks a tower from the ground up around one height `h`, which is the middle of the deck. The
 * level chooses what carries the deck; parapet, corner posts, roof and flag are then placed
 * relative to `h`, so a taller tower moves them all along. Pieces go straight into the model that
 * the caller passes in, and the level is expected to be 1 to 3 already.
 */
import type { Object3D } from 'three';
import { BOTH } from '../../../core/series.ts';
import { WAR, type WarKit } from '../model-kit.ts';

/** A watchtower on legs, on a stone base, or of stone from the ground up. */
export function arrowTower(kit: WarKit, model: Object3D, level: number): void {
  // Gives 3.1, 3.6 and 4.1 for levels 1 to 3.
  const h = 2.6 + 0.5 * level;
  if (level === 1) legs(kit, model, h);
  else if (level === 2) {
    kit.box(model, [0, 0.7, 0], [1.5, 1.4, 1.5], WAR.stone);
    // The posts fill the space between base and deck: at level 2 they run from 1.4 to 3.6, so
    // their centre is 2.5 and their length 2.2.
    for (const x of BOTH)
      for (const z of BOTH) kit.box(model, [0.6 * x, (1.4 + h) / 2, 0.6 * z], [0.14, h - 1.4, 0.14], WAR.teak);
  } else kit.box(model, [0, h / 2, 0], [1.5, h, 1.5], WAR.stone);
  // Dark seams between the courses. They are 0.03 wider than the stone, or they would be hidden
  // inside it. Level 2 gets them at 0.3, 0.8 and 1.3, within its base.
  if (level > 1)
    for (let y = 0.3; y < (level === 2 ? 1.4 : h); y += 0.5)
      kit.box(model, [0, y, 0], [1.53, 0.04, 1.53], WAR.stoneDark);

  kit.box(model, [0, h, 0], [1.7, 0.14, 1.7], WAR.plank);
  const parapet = level === 3 ? WAR.stone : WAR.teak;
  for (const side of BOTH) {
    kit.box(model, [0, h + 0.37, 0.81 * side], [1.7, 0.6, 0.08], parapet);
    // 1.54 is just the space between the inner faces of the front and back walls, 0.77 from the
    // middle.
    kit.box(model, [0.81 * side, h + 0.37, 0], [0.08, 0.6, 1.54], parapet);
  }
  for (const x of [-0.5, 0, 0.5]) kit.box(model, [x, h + 0.42, 0.855], [0.08, 0.28, 0.02], WAR.char);
  for (const x of BOTH) for (const z of BOTH) kit.box(model, [0.74 * x, h + 0.75, 0.74 * z], [0.1, 1.5, 0.1], WAR.teak);
  roof(kit, model, level, h);
  // Below the eaves: the legion's own flag may fly over the roof.
  kit.flag(model, [0.82, h + 0.6, 0.9], 0.78);
}

function legs(kit: WarKit, model: Object3D, h: number): void {
  // The signs tilt each top towards the middle, so the feet spread.
  for (const x of BOTH)
    for (const z of BOTH)
      kit.box(model, [0.68 * x, h / 2, 0.68 * z], [0.14, h, 0.14], WAR.teak, [-0.06 * z, 0, 0.06 * x]);
  for (const y of [0.9, 1.8])
    for (const side of BOTH) {
      kit.box(model, [0, y, 0.7 * side], [1.6, 0.07, 0.06], WAR.teakLight, [0, 0, 0.5 * side]);
      kit.box(model, [0.7 * side, y, 0], [0.06, 0.07, 1.6], WAR.teakLight, [0.5 * side, 0, 0]);
    }
}

function roof(kit: WarKit, model: Object3D, level: number, h: number): void {
  if (level === 1) {
    kit.put(model, kit.geo.cone4, WAR.thatch, [0, h + 1.85, 0], [3.1, 0.9, 3.1]);
    return;
  }
  if (level === 2) {
    kit.put(model, kit.geo.cone4, WAR.tile, [0, h + 1.88, 0], [3.2, 0.85, 3.2]);
    kit.box(model, [0, h + 1.45, 0], [2.3, 0.06, 2.3], WAR.gold);
    return;
  }
  kit.thaiRoof(model, h + 1.85, 2.1, 3);
}
