/**
 * The small scenes on wide pavements, seen from their middles: trees with benches, pavilions, wells, shrines, carts and
 * statues. None reaches farther than the room that it has in `gatherings.ts`.
 */

import { type GatheringScene, sceneYaw } from '../../../art/env/gatherings.ts';
import { PET_FUR } from '../../../art/env/life/blob-pet.ts';
import { glow } from '../../../art/kit/glow.ts';
import { cart } from '../../../art/props/carts.ts';
import { crate, sack } from '../../../art/props/goods.ts';
import type { Spot } from '../../../core/motion.ts';
import { hash1 } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import type { Outfit } from '../figures/outfits.ts';
import type { Props } from '../props.ts';
import { type Act, type Worker, wayBetween, worker } from '../workers.ts';

const STONE = 0xa8a090;
const PALE = 0xb8ae98;
const SOIL = 0x5e4630;
const GOLD = 0xd9a83a;
const RED = 0x8e2a1e;
const WOOD = 0x6a4a2c;
const WHITE = 0xeeeae0;
const LEAF = 0x4f7d3a;
const PETALS = [0xe8506a, 0xf2c040, 0xf4f4f4, 0xb06ad0, 0xf08a3a] as const;
/** On its side: a wheel's axle runs along x. */
const LYING = [0, 0, Math.PI / 2] as const;

interface Stage {
  props: Props;
  low: boolean;
  one(outfit: Outfit, act: Act, x: number, z: number, yaw: number, more?: Partial<Worker>): void;
  /** A place of the scene in the world. */
  at(x: number, z: number): Spot;
}

/** Opens the scene around a tile, in one of four turns. */
export function openStage(props: Props, workers: Worker[], gx: number, gz: number): Stage {
  const yaw = sceneYaw(gx, gz);
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  const first = Math.floor(PET_FUR.length * hash1(gx, gz, 13));
  const at = (x: number, z: number) => ({ x: gx + 0.5 + x * cos + z * sin, z: gz + 0.5 - x * sin + z * cos });
  return {
    props: props.seed(1 + Math.floor(1e6 * hash1(gx, gz, 11))).frame(gx + 0.5, gz + 0.5, yaw),
    low: props.low,
    at,
    one(outfit, act, x, z, own, more = {}) {
      const i = workers.length;
      const fur = PET_FUR[(first + i) % PET_FUR.length]!;
      const phase = 40 * hash1(gx + i, gz, 14);
      workers.push(worker({ outfit, act, ...at(x, z), yaw: own + yaw, size: 1.4, fur, phase, ...more }));
    },
  };
}

/** Flowers in a round bed whose soil lies at `y`. */
function flowers(props: Props, count: number, r: number, y: number, x = 0, z = 0): void {
  for (let i = 0; i < count; i++) {
    const [angle, far] = [2.4 * i, r * Math.sqrt((i + 0.5) / count)];
    const [fx, fz] = [x + far * Math.cos(angle), z + far * Math.sin(angle)];
    props.cone([fx, y + 0.06, fz], [0.42, 0.14, 0.42], LEAF).ball([fx, y + 0.14, fz], [0.2, 0.16, 0.2], PETALS[i % 5]!);
  }
}

function tree({ props, low, one }: Stage): void {
  props.cyl([0, 0.22, 0], [3.2, 0.44, 3.2], STONE).cyl([0, 0.45, 0], [2.9, 0.04, 2.9], SOIL);
  flowers(props, 14, 1.25, 0.47);
  props.cyl([0, 1.5, 0], [0.45, 2.4, 0.45], 0x6a4a32);
  props.cyl([0.35, 2.4, 0.1], [0.18, 1.2, 0.18], 0x6a4a32, [0, 0, -0.6]);
  props.cyl([-0.3, 2.4, -0.1], [0.18, 1.1, 0.18], 0x6a4a32, [0, 0, 0.6]);
  const leaves = props.soft();
  const lumps = [
    ...[[0, 3.3, 0, 3.4] as const, [1.2, 3, 0.4, 2.2] as const, [-1.1, 3.1, -0.3, 2.3] as const],
    ...[[0.2, 3.1, 1.2, 2.1] as const, [-0.2, 3, -1.2, 2] as const],
  ];
  for (const [i, [x, y, z, s]] of lumps.entries())
    leaves.ball([x, y, z], [s, 0.55 * s, s], i % 2 ? 0x3e6e34 : 0x4a7c3a, 0, 0.1);
  for (let k = 0; k < 4; k++) {
    const angle = (k * Math.PI) / 2;
    const bench = props.frame(2.25 * Math.sin(angle), 2.25 * Math.cos(angle), angle);
    bench.box([0, 0.32, 0], [1.1, 0.06, 0.36], 0x8a5a32);
    for (const side of BOTH) bench.box([0.42 * side, 0.15, 0], [0.08, 0.3, 0.3], 0x5a3a22);
  }
  one('plain', 'sit', 0, 2.25, 0, { y: 0.33, size: 1.15 });
  if (!low) one('plain', 'sit', 2.25, 0.25, Math.PI / 2, { y: 0.33, size: 1.15 });
}

function pavilion({ props, low, one }: Stage): void {
  props.box([0, 0.15, 0], [3.6, 0.3, 3.2], PALE).box([0, 0.31, 0], [3.4, 0.03, 3], 0x9a7048);
  for (const side of BOTH) props.box([0, 0.08, 1.8 * side], [1.2, 0.16, 0.5], STONE);
  for (const z of [-1.35, 1.35])
    for (const x of [-1.55, 0, 1.55])
      props.cyl([x, 1.4, z], [0.16, 2.2, 0.16], RED).cyl([x, 0.4, z], [0.22, 0.12, 0.22], GOLD);
  props.box([0, 2.5, 0], [3.6, 0.1, 3.2], GOLD);
  // The gables are closed under both roofs.
  const gable = (length: number, width: number, eaves: number, ridge: number, colour: number) => {
    props.gable([length, width], [eaves, ridge], colour);
    for (let k = 0; k < 3; k++) {
      const [from, high] = [k / 3, (ridge - eaves) / 3];
      props.box([0, eaves + high * (k + 0.42), 0], [length - 0.5, high, (width - 0.35) * (1 - from - 0.28)], RED);
    }
  };
  gable(4.2, 4, 2.5, 3.5, 0xa8432f);
  gable(2.8, 2.7, 3.05, 4.05, 0xc4572e);
  if (!low)
    for (const x of [-0.78, 0.78]) {
      props.cyl([x, 2.3, 1.5], [0.02, 0.3, 0.02], 0x3a2a1a);
      props.ball([x, 2, 1.5], [0.26, 0.32, 0.26], glow(0xd83a2a, 0.9));
    }
  props.cyl([-0.8, 0.38, 0.3], [0.6, 0.12, 0.6], 0xd83a2a).cyl([0.8, 0.38, -0.2], [0.6, 0.12, 0.6], 0x2a7ac8);
  one('plain', 'sit', -0.8, 0.3, 0.4, { y: 0.41, size: 1.2 });
  one('plain', 'sit', 0.8, -0.2, -2.6, { y: 0.41, size: 1.2 });
}

function well({ props, one }: Stage): void {
  props.cyl([0, 0.35, 0], [1.5, 0.7, 1.5], 0x9a9284).cyl([0, 0.72, 0], [1.6, 0.06, 1.6], PALE);
  props.cyl([0, 0.755, 0], [1.2, 0.02, 1.2], 0x2c4a58);
  for (const side of BOTH) props.box([0.85 * side, 1, 0], [0.12, 2, 0.12], WOOD);
  props.cyl([0, 1.8, 0], [0.14, 1.9, 0.14], 0x8a6a42, LYING);
  props.gable([2.3, 1.5], [2, 2.5], 0x8a4a2a, 0xb08a3a);
  props.cyl([0.2, 1.2, 0], [0.32, 0.3, 0.32], 0x7a5a3a).cyl([0.2, 1.55, 0], [0.02, 0.5, 0.02], 0xc8b48a);
  for (const x of [-1.8, -1.05, -0.3])
    props.ball([x, 0.38, 1.6], [0.7, 0.8, 0.7], 0x6a3a22).cyl([x, 0.78, 1.6], [0.42, 0.08, 0.42], 0x5e2e1a);
  const corners = [[1.9, 1.4] as const, [1.9, -1.4] as const, [-1.9, -1.4] as const];
  for (const [x, z] of corners)
    props.cyl([x, 0.25, z], [0.7, 0.5, 0.7], 0xb0643a).ball([x, 0.7, z], [0.8, 0.6, 0.8], LEAF);
  one('farmer', 'stir', 0.55, 1.2, Math.PI + 0.4);
}

function shrine({ props, one }: Stage): void {
  props.cyl([0, 0.12, 0], [3.4, 0.24, 3.4], 0x8a8274).cyl([0, 0.25, 0], [3.1, 0.03, 3.1], SOIL);
  flowers(props, 22, 1.45, 0.265);
  props.box([0, 0.6, 0], [0.5, 1, 0.5], 0xf2ede2).box([0, 1.15, 0], [1, 0.1, 1], GOLD);
  props.box([0, 1.5, 0], [0.8, 0.6, 0.65], GOLD).box([0, 1.45, 0.33], [0.3, 0.4, 0.02], RED);
  props.gable([1.05, 1], [1.8, 2.25], 0xc0392b);
  props.cone([0, 2.47, 0], [0.12, 0.4, 0.12], GOLD);
  for (let i = 0; i < 8; i++) {
    const angle = (i * Math.PI) / 4;
    const at = [0.47 * Math.cos(angle), 1.24, 0.47 * Math.sin(angle)] as const;
    props.ball(at, [0.12, 0.12, 0.12], i % 2 ? PETALS[4] : PETALS[1], 0, 0.05);
  }
  props.box([0, 0.4, 0.75], [0.7, 0.05, 0.35], 0xc0392b).box([0, 0.32, 0.75], [0.5, 0.12, 0.2], RED);
  for (const side of BOTH) {
    props.cyl([0.15 * side, 0.5, 0.75], [0.05, 0.16, 0.05], 0xf8f0d8);
    props.ball([0.15 * side, 0.61, 0.75], [0.05, 0.08, 0.05], glow(0xffb040, 1.2));
    props.box([0.5 * side, 0.25, 1.1], [0.06, 0.5, 0.06], GOLD);
  }
  one('plain', 'bow', 0.15, 2.1, Math.PI, { size: 1.2 });
}

function ladenCart({ props, one, at }: Stage): void {
  const { pieces } = props;
  cart(pieces.frame([0, 0, -0.2], 0, 1.25), 1.2, 1.85);
  for (const i of range(4)) sack(pieces, [0.56 * (i % 2) - 0.42, 0.82, 0.5 * (i >> 1) - 0.9], 1.15);
  sack(pieces, [-0.14, 1.2, -0.66], 1.15);
  for (const i of range(4)) crate(pieces, [1.9 + 0.66 * (i % 2), 0.6 * (i >> 1), -1.2], 0.6);
  for (const x of [-1.2, 2.9])
    for (const [z, high] of [[-1.9, 2.29] as const, [1.2, 2.1] as const])
      props.cyl([x, high / 2, z], [0.08, high, 0.08], WOOD);
  props.box([0.85, 2.2, -0.35], [4.3, 0.05, 3.3], 0xd8c8a0, [0.06, 0, 0]);
  for (const x of [-0.85, 0.85, 2.55]) props.box([x, 2.205, -0.35], [0.5, 0.05, 3.32], 0xc0503a, [0.06, 0, 0]);
  one('porter', 'walk', -1.8, 2.55, 0, { way: wayBetween(at(-1.8, 2.55), at(2.2, 2.55)) });
}

/** The white elephant looks to the front. */
function statue({ props, one }: Stage): void {
  props.box([0, 0.3, 0], [2.6, 0.6, 1.8], PALE).box([0, 0.62, 0], [2.7, 0.05, 1.9], GOLD);
  props.ball([0, 1.55, 0], [1, 0.9, 1.5], WHITE);
  for (const x of [-0.3, 0.3]) for (const z of [-0.45, 0.45]) props.cyl([x, 0.98, z], [0.3, 0.7, 0.3], WHITE);
  props.ball([0, 1.9, 0.75], [0.75, 0.75, 0.7], WHITE);
  for (const side of BOTH) {
    props.ball([0.42 * side, 1.95, 0.6], [0.12, 0.6, 0.5], WHITE);
    props.cone([0.18 * side, 1.66, 1.12], [0.07, 0.34, 0.07], 0xf8f4e0, [1.9, 0, 0]);
    props.ball([0.22 * side, 2, 1.04], [0.06, 0.08, 0.06], 0x2a2420);
  }
  // It raises its trunk for luck.
  props.cyl([0, 1.68, 1.2], [0.18, 0.5, 0.18], WHITE, [-0.5, 0, 0]);
  props.cyl([0, 1.6, 1.46], [0.14, 0.42, 0.14], WHITE, [0.86, 0, 0]);
  props.box([0, 2, 0], [0.9, 0.08, 1], 0xc0392b).box([0, 2.05, 0], [0.6, 0.04, 0.7], GOLD);
  for (const side of BOTH) {
    props.cyl([1.95 * side, 0.06, 0], [1.8, 0.12, 1.8], STONE).cyl([1.95 * side, 0.125, 0], [1.6, 0.03, 1.6], SOIL);
    flowers(props, 9, 0.65, 0.14, 1.95 * side);
  }
  one('plain', 'idle', 0, -1.8, 0, { size: 1.2 });
}

export const SCENES: Readonly<Record<GatheringScene, (stage: Stage) => void>> = {
  tree,
  sala: pavilion,
  well,
  shrine,
  cart: ladenCart,
  statue,
};
