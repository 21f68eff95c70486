/** The ground where all legions of a city drill: a walled yard around a reviewing stand. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import { T } from '../../../services/text/text.ts';
import { flag } from '../../kit/flag.ts';
import { lettered } from '../../kit/lettering.ts';
import { add, box, cone, cyl, cyl12, HOUSE, lantern } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { rack, target } from '../../war/camps/props.ts';
import { attention, drill } from './drill.ts';
import { type Builder, GOLD, type Official, RED, STONE, TEAK } from './official.ts';

/** The model as it is built: the gate's roof reaches beyond the walls. */
const MIDDLE = 0.2;
const EXTENT = [24.7, 25.1] as const;
const WALL = 11.7;

const SAND = 0xd8c090;
const COPING = 0xa8926c;
const SKIN = 0xe8dcc0;

/** The colours of no legion and of all. */
const FLAGS = [
  0xc0392b, 0xe67e22, 0xf1c40f, 0x27ae60, 0x16a085, 0x2980b9, 0x8e44ad, 0x2c3e50, 0xd35400, 0x7f8c8d, 0xe84393,
  0x00b894,
] as const;

function ground(p: Pieces): void {
  box(p, [0, 0.03, 0], [24, 0.06, 24], STONE);
  box(p, [0, 0.07, -0.5], [21, 0.04, 20], SAND);
  box(p, [0, 0.1, 8.5], [2.4, 0.02, 7], 0xc8b48c);
}

function wall(pieces: Pieces, x: number, z: number, length: number, turn: number): void {
  const p = pieces.frame([x, 0, z], turn);
  box(p, [0, 0.9, 0], [length, 1.8, 0.5], 0xc86a4a);
  box(p, [0, 0.2, 0], [length, 0.4, 0.6], STONE);
  box(p, [0, 1.85, 0], [length, 0.12, 0.7], COPING);
  const n = Math.floor(length / 1.2);
  for (const i of range(n)) box(p, [(i - (n - 1) / 2) * 1.2, 2.08, 0], [0.6, 0.36, 0.42], 0xc86a4a);
}

function walls(p: Pieces): void {
  wall(p, 0, -WALL, 23, 0);
  for (const side of BOTH) {
    wall(p, WALL * side, 0, 23, Math.PI / 2);
    wall(p, 7.5 * side, WALL, 8, 0);
    for (const end of BOTH) {
      const tower = p.frame([11.64 * side, 0, 11.64 * end]);
      box(tower, [0, 1.4, 0], [1.3, 2.8, 1.3], 0xc86a4a);
      box(tower, [0, 0.3, 0], [1.4, 0.6, 1.4], STONE);
      box(tower, [0, 2.85, 0], [1.45, 0.12, 1.45], GOLD);
      add(tower, pyramid(), [0, 3.35, 0], [1.5, 0.9, 1.5], HOUSE.tile);
      cone(tower, [0, 4, 0], [0.14, 0.5, 0.14], GOLD);
    }
  }
}

function gatehouse(pieces: Pieces): void {
  const p = pieces.frame([0, 0, 11.75]);
  for (const side of BOTH) {
    box(p, [2.6 * side, 1.7, 0], [1.8, 3.4, 1.2], 0xc86a4a);
    box(p, [2.6 * side, 0.3, 0], [1.9, 0.6, 1.3], STONE);
    box(p, [2.6 * side, 3.45, 0], [1.9, 0.1, 1.3], GOLD);
    cyl(p, [1.6 * side, 1.75, 0.55], [0.34, 3.5, 0.34], RED);
    for (const y of [0.1, 3.3]) box(p, [1.6 * side, y, 0.55], [0.44, 0.2, 0.44], GOLD);
    lantern(p.frame([2.6 * side, 2.5, 0.75], 0, 2), [0, 0, 0]);
  }
  box(p, [0, 3.65, 0.1], [7, 0.36, 1.3], RED);
  // Ridges run across the gate.
  const roof = p.frame([0, 0, 0], Math.PI / 2);
  roofTier(roof, [0, 3.8, 0], [2, 0.8, 7.6], { colour: HOUSE.tileDark, trim: GOLD, hang: true });
  roofTier(roof, [0, 4.2, 0], [1.7, 1.1, 5], { colour: HOUSE.tile, trim: GOLD, hang: true });
  roofTier(roof, [0, 4.85, 0], [1.4, 1.1, 2.6], { colour: HOUSE.tileDark, trim: GOLD, hang: true, chofa: true });
  lettered(p, [0, 3.38, 0.84], 4, T('军团校场'), { high: 0.17 });
}

function drum(p: Pieces, [x, y, z]: Vec3, s: number): void {
  cyl12(p, [x, y, z], [s, 0.9 * s, s], 0x8a2a1a);
  for (const end of BOTH) cyl12(p, [x, y + 0.42 * end * s, z], [1.04 * s, 0.08 * s, 1.04 * s], GOLD);
  cyl12(p, [x, y + 0.45 * s, z], [0.94 * s, 0.04 * s, 0.94 * s], SKIN);
}

/** Where the commander watches from, with the colours and the drum that give the time. */
function stand(o: Official, pieces: Pieces): void {
  const p = pieces.frame([0, 0, -3.4]);
  for (const i of range(3)) {
    const [w, d] = [6 - 1.3 * i, 5 - 1.1 * i];
    box(p, [0, 0.25 + 0.5 * i, 0], [w, 0.5, d], i % 2 ? COPING : STONE);
    box(p, [0, 0.42 + 0.5 * i, 0], [w + 0.08, 0.07, d + 0.08], i % 2 ? RED : GOLD);
  }
  for (const i of range(6)) box(p, [0, 0.125 * (i + 1), 2.95 - 0.3 * i], [1.5, 0.25 * (i + 1), 0.32], STONE);
  for (const x of BOTH) for (const z of BOTH) cyl(p, [1.1 * x, 2.6, 0.85 * z], [0.2, 2.2, 0.2], RED);
  box(p, [0, 3.7, 0], [2.6, 0.16, 2.1], RED);
  for (const side of BOTH) lantern(p.frame([1.1 * side, 3.3, 1.1], 0, 2), [0, 0, 0]);
  roofTier(p, [0, 3.78, 0], [3.6, 0.6, 3.1], { colour: HOUSE.tileDark, trim: GOLD, hang: true });
  roofTier(p, [0, 4.1, 0], [2.7, 1.3, 2.5], { colour: HOUSE.tile, trim: GOLD, hang: true, chofa: true });
  // The small drum under the roof looks at the soldiers.
  box(p, [0, 1.65, 0.2], [0.1, 0.4, 0.1], TEAK);
  drum(p.frame([0, 2.05, 0.2], [Math.PI / 2, 0, 0]), [0, 0, 0], 0.75);
  for (const side of BOTH) {
    const big = p.frame([4.2 * side, 0.06, 0.9]);
    box(big, [0, 0.3, 0], [0.9, 0.6, 0.9], TEAK);
    drum(big, [0, 1.05, 0], 1);
  }
  flag({ ...o, pieces: p }, -2.4, -1.9, 6.6, 0xc0302a, { length: 0.99 });
}

function colours(o: Official, p: Pieces): void {
  const n = o.low ? 4 : 6;
  for (const [e, side] of BOTH.entries())
    for (const i of range(n)) {
      const at = p.frame([10.3 * side, 0, -9 + (17 * i) / (n - 1)], -Math.PI / 2);
      flag({ ...o, pieces: at }, 0, 0, 3.6, FLAGS[(2 * i + e) % FLAGS.length]!, { length: 0.85, pole: TEAK });
    }
}

function benches(pieces: Pieces): void {
  const p = pieces.frame([0, 0.06, -10]);
  for (const i of range(3)) {
    box(p, [0, 0.3 + 0.35 * i, 0.6 - 0.5 * i], [16, 0.1, 0.46], HOUSE.teak);
    for (const x of range(5))
      box(p, [3.9 * (x - 2), 0.125 + 0.175 * i, 0.6 - 0.5 * i], [0.12, 0.25 + 0.35 * i, 0.4], HOUSE.teakDark);
  }
  for (const side of BOTH) {
    for (const x of [4.5, 7.5]) for (const z of [-0.95, 0.95]) cyl(p, [x * side, 1.4, z], [0.12, 2.8, 0.12], RED);
    const roof = p.frame([6 * side, 0, 0], Math.PI / 2);
    roofTier(roof, [0, 2.75, 0], [2.6, 0.6, 4], { colour: HOUSE.tile, trim: GOLD, hang: true });
  }
}

export const paradeGround: Builder = (o) => {
  const { pieces, w, d, low, anim } = o;
  const s = Math.min(w / EXTENT[0], d / EXTENT[1]);
  const p = pieces.frame([0, 0, -MIDDLE * s], 0, s);
  ground(p);
  walls(p);
  gatehouse(p);
  stand(o, p);
  colours(o, p);
  benches(p);
  for (const side of BOTH) {
    const wing = p.frame([7.6 * side, 0.09, 0.5], (-side * Math.PI) / 2);
    for (const x of BOTH) rack(wing, [0.75 * x, 0, 0], true);
  }
  for (const i of range(low ? 2 : 3)) target(p.frame([8.9, 0.09, 4.9 + 1.3 * i], -Math.PI / 2), [0, 0, 0]);

  // They look at the stand.
  const field = { pieces: p.frame([0, 0.09, 3.8], Math.PI), anim };
  if (low) attention(field, { ranks: ['infantry', 'infantry'], files: 4 });
  else drill(field, { ranks: ['infantry', 'infantry', 'archer'], files: 6 });
  return { x: 0, y: 0, z: (12 - MIDDLE) * s, w: 2.8 * s, h: 3.4 * s };
};
