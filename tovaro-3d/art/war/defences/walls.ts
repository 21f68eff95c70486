/** What stops an army: stakes, and a wall to stand on. */

import { Group, type Object3D } from 'three';
import { MinStd } from '../../../core/random.ts';
import { WAR, type WarKit } from '../model-kit.ts';

/**
 * Lays an upright cylinder along x.
 */
const ACROSS = [0, 0, Math.PI / 2] as const;

export function palisade(kit: WarKit, model: Object3D, level: number): void {
  if (level === 1) {
    // Logs with sharpened stakes through them, crossing over the log.
    for (const x of [-1, 0, 1]) {
      kit.cyl(model, [x, 0.45, 0], [0.16, 1, 0.16], WAR.teak, ACROSS);
      for (let i = 0; i < 4; i++) {
        // Neighbours lean opposite ways, which makes the stakes cross over the log.
        const lean = i % 2 === 0 ? 0.8 : -0.8;
        const at = x - 0.36 + 0.24 * i;
        kit.cyl(model, [at, 0.47, 0], [0.09, 1.2, 0.09], WAR.teakLight, [lean, 0, 0]);
        // Half the stake plus half the point, 0.6 + 0.09, so that the point sits right on the end.
        // The turn about x carries the stake's top to (cos, sin) in y and z, hence the place
        // below.
        const tip = 0.69;
        kit.put(
          model,
          kit.geo.cone,
          WAR.teakLight,
          [at, 0.47 + tip * Math.cos(lean), tip * Math.sin(lean)],
          [0.09, 0.18, 0.09],
          [lean, 0, 0],
        );
      }
    }
    return;
  }
  const foot = level === 3 ? 0.45 : 0;
  const height = 1.5 + 0.2 * level;
  if (level === 3) kit.box(model, [0, 0.225, 0], [3.1, 0.45, 0.6], WAR.stone);
  for (let i = 0; i < 9; i++) {
    const x = 0.32 * (i - 4);
    // Every second post is 0.15 taller, for an uneven top.
    const h = height + 0.15 * (i % 2);
    kit.cyl(model, [x, foot + h / 2, 0], [0.28, h, 0.28], WAR.teak);
    kit.put(model, kit.geo.cone, WAR.teakLight, [x, foot + h + 0.14, 0], [0.28, 0.28, 0.28]);
  }
  for (const y of [0.5, 1.3]) kit.box(model, [0, foot + y, -0.17], [3, 0.12, 0.1], WAR.teakDark);
  if (level === 3)
    for (let i = 0; i < 5; i++)
      kit.put(model, kit.geo.cone, WAR.iron, [0.6 * (i - 2), foot + 1.1, 0.3], [0.1, 0.55, 0.1], [1.1, 0, 0]);
}

/**
 * The height, 1.6 + 0.3 per level, is repeated in `breachedWall`; keep them equal, or a breach no
 * longer fits the wall it replaces.
 */
export function battlement(kit: WarKit, model: Object3D, level: number): void {
  const h = 1.6 + 0.3 * level;
  kit.box(model, [0, h / 2, 0], [3, h, 1.2], level === 1 ? WAR.hide : WAR.stone);
  if (level === 1) for (let i = 0; i < 9; i++) kit.cyl(model, [0.33 * (i - 4), h / 2, 0.6], [0.3, h, 0.3], WAR.teak);
  else for (let i = 0; i < 4; i++) kit.box(model, [0, 0.35 + 0.45 * i, 0], [3.02, 0.04, 1.23], WAR.stoneDark);
  kit.box(model, [0, h + 0.04, 0], [3.1, 0.08, 1.3], level === 3 ? WAR.gold : WAR.stoneDark);
  // Covers all but a rim of the gold slab below, leaving 0.04 of it to see on each side.
  if (level === 3) kit.box(model, [0, h + 0.085, 0], [3.02, 0.03, 1.22], WAR.stoneDark);
  for (let i = 0; i < 5; i++) {
    const x = 0.6 * (i - 2);
    if (level < 3) {
      kit.box(model, [x, h + 0.33, 0.45], [0.36, 0.5, 0.3], level === 1 ? WAR.teak : WAR.stone);
      continue;
    }
    kit.box(model, [x, h + 0.3, 0.45], [0.36, 0.44, 0.3], WAR.stone);
    kit.put(model, kit.geo.cone4, WAR.stone, [x, h + 0.64, 0.45], [0.5, 0.24, 0.42]);
    kit.put(model, kit.geo.sph, WAR.gold, [x, h + 0.78, 0.45], [0.1, 0.1, 0.1]);
  }
  kit.flag(model, [1.35, h + 0.08, -0.3], 1.2);
}

/** What stands beside a gap: along the wall, how wide, and how much of its height is left. */
const STUMP = [
  [1.34, 0.36, 0.82],
  [1.05, 0.26, 0.5],
  [0.82, 0.22, 0.26],
] as const;
const RUBBLE = 11;

/** A wall with a gap that an army walks through. */
export function breachedWall(kit: WarKit, level: number): Group {
  // Expects a level that is already clamped; `building` sees to that. It does not pass through
  // `applyState`, so the ruin is modelled here outright and its state is written by hand.
  const model = new Group();
  const h = 1.6 + 0.3 * level;
  const [face, dark] = level === 1 ? [WAR.teak, WAR.teakDark] : [WAR.stone, WAR.stoneDark];
  for (const side of [-1, 1])
    for (const [i, [x, wide, left]] of STUMP.entries()) {
      // The left side is lower, so that the breach is not symmetrical. At level 1 the outer stumps
      // are about 1.56 high on the right and 1.31 on the left. The innermost ones end 0.71 from
      // the middle, which leaves a gap of 1.42.
      const high = h * left * (side > 0 ? 1 : 0.84);
      kit.box(model, [side * x, high / 2, 0], [wide, high, 1.2 - 0.12 * i], face);
      kit.box(model, [side * x, high + 0.03, 0.04 * side], [0.8 * wide, 0.1, 0.8 - 0.12 * i], dark, [0, 0.3 * side, 0]);
    }
  // Seeded by level alone, so every breach of a level has the same rubble. The order of the draws
  // below is part of the look: one more or one fewer shifts all later stones.
  const dice = new MinStd(31 + level);
  const spread = (by: number) => by * (dice.unit() - 0.5);
  for (let i = 0; i < RUBBLE; i++) {
    const size = 0.16 + 0.24 * dice.unit();
    // Centred at 0.3 of its size while 0.7 high, an unturned stone sinks slightly into the ground.
    const at = [spread(2), 0.3 * size, spread(2.2)] as const;
    kit.box(model, at, [size, 0.7 * size, 0.8 * size], i % 3 ? face : dark, [spread(1), spread(6), spread(1)]);
  }
  model.userData = { kind: 'wall', level, state: 'broken' };
  return model;
}
