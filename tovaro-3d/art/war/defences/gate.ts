/** The way through a wall: two piers, a roofed lintel, and leaves that may open. */

import { Group, type Object3D } from 'three';
import { BOTH } from '../../../core/series.ts';
import { applyState } from '../damage.ts';
import { clampLevel, type LookState, WAR, type WarKit } from '../model-kit.ts';

/**
 * Covers x from 1.1 to 2.4 on its side, which leaves a passage 2.2 wide. The lintel is 2.3 wide
 * and so reaches a little into both piers.
 */
function pier(kit: WarKit, model: Object3D, side: number): void {
  const x = 1.75 * side;
  kit.box(model, [x, 2, 0], [1.3, 4, 1.6], WAR.stone);
  for (const at of [-0.3, 0.3]) kit.box(model, [x + at, 4.25, 0.55], [0.4, 0.5, 0.35], WAR.stone);
  for (let row = 0; row < 5; row++) kit.box(model, [x, 0.4 + 0.8 * row, 0.81], [1.3, 0.04, 0.02], WAR.stoneDark);
}

/**
 * Spans 0.01 to 1.07 from the middle, so the closed leaves do not touch each other or the piers.
 */
function leaf(kit: WarKit, doors: Object3D, side: number): void {
  const x = 0.54 * side;
  kit.box(doors, [x, 1.45, 0.3], [1.06, 2.8, 0.18], WAR.teak);
  for (const at of [-0.3, 0, 0.3])
    for (let row = 0; row < 4; row++)
      kit.put(doors, kit.geo.sph, WAR.bronze, [x + at, 0.5 + 0.65 * row, 0.4], [0.09, 0.09, 0.06]);
  kit.box(doors, [x, 1.45, 0.4], [1, 0.1, 0.04], WAR.iron);
}

/** A gate that faces +z. */
export function gate(kit: WarKit, level = 1, state: LookState = 'ok'): Group {
  const built = clampLevel(level);
  const model = new Group();
  for (const side of BOTH) pier(kit, model, side);
  kit.box(model, [0, 3.45, 0], [2.3, 1.1, 1.5], WAR.stone);
  kit.box(model, [0, 2.86, 0.76], [2.3, 0.1, 0.06], WAR.gold);
  kit.thaiRoof(model, 4.34, 1.6, built === 3 ? 3 : 2);
  kit.flag(model, [1.75, 4.5, 0], 1.2);
  // Both leaves hang in one group, so that a single flag hides them or a caller can find them by
  // `part`. `doors` is not among the parts that sag.
  const doors = new Group();
  doors.userData.part = 'doors';
  for (const side of BOTH) leaf(kit, doors, side);
  model.add(doors);
  model.userData = { kind: 'gate', level: built, state };
  applyState(kit, model, state, 23 + built);
  // Has to come after `applyState`: the fallen leaves are added whole and already charred, and
  // would otherwise be squashed or burnt again. One lies 0.4 further out than the other.
  if (state === 'broken') {
    doors.visible = false;
    for (const side of BOTH)
      kit.box(model, [0.6 * side, 0.12, 1.3 + 0.2 * side], [1.06, 0.18, 2.6], WAR.char, [0, 0.3 * side, 0]);
  }
  return model;
}
