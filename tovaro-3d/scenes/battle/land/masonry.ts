/** What stones do to walls: cracks and holes, blocks that tumble down, and rubble at their feet. */

import { type BufferGeometry, Euler, type Group, Matrix4, type MeshBasicMaterial, Quaternion, Vector3 } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { facetMaterial, shapeOf } from '../../../core/pieces.ts';
import { box, sharedShape, solid } from '../../../core/shapes.ts';
import { fewer } from '../context.ts';
import type { BuildingState } from '../squad.ts';
import { closeUp } from './closeups.ts';
import { chips, dust } from './clouds.ts';
import { createDecals, DECAL, type Decals } from './decals.ts';
import { anywhereOn, faceOf, onFace, walkHeight } from './faces.ts';
import { dropLadders } from './guards.ts';
import { type LandState, scatter } from './state.ts';

/**
 * `v` is in units and `spin` in radians for each second. Once `rests` is true the block is still
 * drawn but no longer moved.
 */
interface Block {
  p: Vector3;
  v: Vector3;
  turn: Euler;
  spin: Vector3;
  size: number;
  colour: number;
  rests: boolean;
}

export interface Masonry {
  readonly decals: Decals;
  readonly rubble: InstancePool;
  readonly falling: InstancePool;
  blocks: Block[];
  /** Hit points at which each wall was scarred last. */
  readonly scarred: Map<string, number>;
}

const [DECALS, STONES, BLOCKS] = [47, 79, 40];
/** The last places belong to breaches. */
const KEPT_FOR_BREACHES = 10;

const STONE = [0x9a9284, 0xb0a898] as const;
const WOOD = [0x7a5430, 0x8a6238] as const;

/** The material asks every corner for its colour. */
const white = (name: string, shape: () => BufferGeometry) => () =>
  sharedShape(name, () => shapeOf((p) => p.place(shape(), 0xffffff, [0, 0, 0])));
const stone = white('rubble', () => solid(20));
const block = white('wall block', box);

export function createMasonry(group: Group, material: MeshBasicMaterial): Masonry {
  const rubble = new InstancePool(stone(), facetMaterial, { tinted: true, limit: STONES, capacity: STONES });
  const falling = new InstancePool(block(), facetMaterial, { tinted: true, limit: BLOCKS, capacity: BLOCKS });
  group.add(rubble.mesh, falling.mesh);
  return { decals: createDecals(group, material, DECALS, 3), rubble, falling, blocks: [], scarred: new Map() };
}

export function clearMasonry({ masonry }: LandState): void {
  masonry.decals.clear();
  for (const pool of [masonry.rubble, masonry.falling]) {
    // A round in which nothing is pushed empties the pool.
    pool.begin();
    pool.end();
  }
  masonry.blocks = [];
  masonry.scarred.clear();
}

/**
 * Scratch objects, overwritten for each piece, so nothing may hold on to them. `fall` uses a
 * block's own `turn` and `spin` under the same names.
 */
const matrix = new Matrix4();
const turn = new Quaternion();
const size = new Vector3();
const spin = new Euler();

const pick = <T>({ ctx }: LandState, [one, other]: readonly [T, T]): T => (ctx.rnd() < 0.5 ? one : other);
/**
 * From 0 for a whole building to 1 for one without hit points; the 1 keeps a maximum of 0 from
 * dividing by zero.
 */
const damageOf = ({ hp, hpMax }: BuildingState): number => 1 - hp / Math.max(1, hpMax);

function addRubble(l: LandState, at: Vector3, s: number, colour: number): void {
  const { ctx, masonry } = l;
  turn.setFromEuler(spin.set(3 * ctx.rnd(), 3 * ctx.rnd(), 3 * ctx.rnd()));
  // With `s` at 1 a stone is 0.44 wide and between 0.26 and 0.48 high.
  size.set(s, s * (0.6 + 0.5 * ctx.rnd()), s).multiplyScalar(0.44);
  // Pushed without `begin`, so the stone joins those that lie there already.
  if (masonry.rubble.push(matrix.compose(at, turn, size), colour)) masonry.rubble.end();
}

interface Mark {
  yaw: number;
  /** The size of the smallest. */
  least: number;
  /** From this damage on it may be a hole, and how often it then is. */
  weak: number;
  often: number;
}

/** A new mark in the face: a hole where the wall is weak already. */
function mark(l: LandState, b: BuildingState, at: Vector3, { yaw, least, weak, often }: Mark): void {
  const { ctx, masonry } = l;
  const r = damageOf(b);
  // Both must hold: enough damage and a lucky draw. Otherwise it is one of the two cracks, with
  // even chances.
  const hole = r > weak && ctx.rnd() < often;
  const frame = hole ? DECAL.hole : pick(l, [DECAL.crack, DECAL.cracks]);
  // At half damage and `least` 0.8 the size lies between 1.1 and 1.6. The owner is what lets
  // `crumble` take the marks of one building away.
  masonry.decals.add(at, least + 0.5 * ctx.rnd() + 0.6 * r, frame, yaw, 6.28 * ctx.rnd(), { owner: b.id });
}

function dropBlocks(l: LandState, b: BuildingState, count: number, big: number): void {
  const { ctx, masonry } = l;
  const face = faceOf(b);
  const top = b.kind === 'wall' ? walkHeight(b.lv) : 2.4;
  // A gate sheds stone at any level, other buildings only from level 2 on.
  const colours = b.kind === 'gate' || b.lv >= 2 ? STONE : WOOD;
  for (let i = 0; i < count; i++) {
    // The oldest block makes room for the new one, so the list never outgrows the pool it is drawn
    // from.
    if (masonry.blocks.length >= BLOCKS) masonry.blocks.shift();
    // Cloned, because the steps that follow change the vector and `face.out` is needed again for
    // the next block.
    const v = face.out
      .clone()
      .multiplyScalar(1.2 + 1.8 * ctx.rnd())
      .addScaledVector(face.along, scatter(l, 1.5));
    masonry.blocks.push({
      p: onFace(b, face, scatter(l, 2 * face.half), 0.45, top - 0.5 * ctx.rnd()),
      v: v.setY(1 + 2 * ctx.rnd()),
      turn: new Euler(3 * ctx.rnd(), 3 * ctx.rnd(), 0),
      spin: new Vector3(scatter(l, 9), scatter(l, 6), scatter(l, 9)),
      size: (0.7 + 0.7 * ctx.rnd()) * big,
      colour: pick(l, colours),
      rests: false,
    });
  }
}

const QUARTER = Math.PI / 2;

function fall(l: LandState, block: Block, d: number): void {
  const { p, v, turn, spin } = block;
  v.y -= 14 * d;
  p.addScaledVector(v, d);
  turn.set(turn.x + spin.x * d, turn.y + spin.y * d, turn.z + spin.z * d);
  // Half the height of a block, which is drawn 0.24 * size high, so that it lies on the ground and
  // not in it.
  const ground = 0.12 * block.size;
  if (p.y > ground) return;
  p.y = ground;
  // A landing at speed 6 throws the block up again at 1.8. It comes down about as fast, which is
  // under 2.5, so it then stays.
  if (Math.abs(v.y) > 2.5) {
    v.set(0.5 * v.x, -0.3 * v.y, 0.5 * v.z);
    spin.multiplyScalar(0.4);
    dust(l, p, 1, { size: 0.3, size1: 0.9, life: 0.9, up: 0.3, speed: 0.6, alpha: 0.5 });
    return;
  }
  block.rests = true;
  // Rounds to the nearest quarter turn, so that the block lies on a face and not on an edge: 2
  // radians become 1.57. The turn about the upright axis is kept.
  const flat = (angle: number) => QUARTER * Math.round(angle / QUARTER);
  turn.set(flat(turn.x), turn.y, flat(turn.z));
}

export function frameBlocks(l: LandState, dt: number): void {
  const { blocks, falling } = l.masonry;
  const moving = blocks.some(({ rests }) => !rests);
  // Nothing to redraw when all blocks rest and the pool shows as many as there are. A block that
  // comes to rest is still drawn in that same frame, in its final pose.
  if (!moving && falling.count === blocks.length) return;
  falling.begin();
  for (const block of blocks) {
    // A long frame moves a block by 0.05 seconds at most, so it does not leap after a pause.
    if (!block.rests) fall(l, block, Math.min(0.05, dt));
    size.set(0.34, 0.24, 0.28).multiplyScalar(block.size);
    falling.push(matrix.compose(block.p, turn.setFromEuler(block.turn), size), block.colour);
  }
  falling.end();
}

/** A share of its hit points that leaves a scar. */
const SCAR = 0.12;

/** Once a step: walls that have lost much show it. */
export function scarWalls(l: LandState): void {
  const { ctx, masonry } = l;
  for (const b of ctx.builds.values()) {
    if (b.kind !== 'wall' || b.look === 'broken') continue;
    // Measured from the last scar, or from full strength if there was none. After a scar at 87 of
    // 100 the next comes at 75. However great the loss, a step leaves one scar on a wall.
    const before = masonry.scarred.get(b.id) ?? b.hpMax;
    if ((before - b.hp) / Math.max(1, b.hpMax) < SCAR) continue;
    masonry.scarred.set(b.id, b.hp);
    dropBlocks(l, b, ctx.rnd() < 0.5 ? 2 : 3, 0.9);
    const face = faceOf(b);
    // Lifted 0.02 off the face, so that mark and wall do not lie in the same plane and flicker.
    mark(l, b, anywhereOn(l, b, face).addScaledVector(face.out, 0.02), {
      yaw: face.yaw,
      least: 0.8,
      weak: 0.5,
      often: 0.5,
    });
  }
}

/** A stone lands on a wall, gate or tower; one that missed still throws up dust. */
export function stoneOnWall(l: LandState, b: BuildingState, hit: boolean): void {
  const { ctx, masonry } = l;
  const face = faceOf(b);
  const at = anywhereOn(l, b, face);
  const marked = hit && b.look !== 'broken';
  // Only walls shed blocks here; gates get just a mark, and arrow towers neither.
  if (marked && b.kind === 'wall') dropBlocks(l, b, fewer(l, 1, 3), 0.8);
  if (marked && b.kind !== 'arrow_tower')
    mark(l, b, at.clone().addScaledVector(face.out, 0.02), { yaw: face.yaw, least: 0.7, weak: 0.45, often: 0.6 });
  chips(l, at, 16, 0x8a7e70, 4.5, 0.12);
  const struck = { col: 0xb8a888, size1: 1.9, life: 1.8, up: 0.4, speed: 2.2 };
  dust(l, at.clone().addScaledVector(face.out, 0.15), 10, struck);
  // A second cloud at the foot of the wall, a quarter of a second after the one at the point of
  // impact.
  const falls = { size: 0.6, size1: 2, life: 2.2, up: 0.3, speed: 1.4, alpha: 0.6, delay: 0.25 };
  dust(l, at.clone().addScaledVector(face.out, 0.75).setY(0.3), 6, falls);
  // Half of the stones leave rubble, and only while fewer than 79 - 10 = 69 pieces lie about.
  // `breach` does not ask for this limit, so it finds room.
  if (ctx.rnd() >= 0.5 || masonry.rubble.count >= STONES - KEPT_FOR_BREACHES) return;
  const foot = onFace(b, face, scatter(l, 2 * face.half), 0.7 + 0.6 * ctx.rnd(), 0.08);
  addRubble(l, foot, 0.6 + 0.5 * ctx.rnd(), 0xa89a88);
}

/** Lighter than the ground, so that it is seen before it. */
const PALE = 0xdccfb0;

export function breach(l: LandState, b: BuildingState): void {
  const { ctx } = l;
  const face = faceOf(b);
  dropBlocks(l, b, fewer(l, 8, 16), 1.3);
  for (let i = fewer(l, 8, 16); i > 0; i--) {
    // From 0.54 behind the face to 1.26 before it, so most of the heap lies in front.
    const ahead = 1.8 * (ctx.rnd() - 0.3);
    const at = onFace(b, face, scatter(l, 2 * face.half), ahead, 0.05 + 0.15 * ctx.rnd());
    // The heap is coarsest at the wall: the random part of the size counts in full at the face,
    // but only 0.37 of it at 1.26 ahead.
    addRubble(l, at, 0.8 + 0.9 * ctx.rnd() * (1 - Math.abs(ahead) / 2), 0x9a8a78);
  }
  const at = b.pos.clone().setY(1.2);
  ctx.vfx().flash(at, 3, { col: 0xfff0d0, life: 0.18 });
  chips(l, at, 36, 0x7a6e60, 6, 0.16);
  const low = { col: PALE, size: 1.2, size1: 4, life: 3.2, up: 1.2, speed: 2.6, alpha: 0.9, spread: 2.4 };
  dust(l, at.clone().addScaledVector(face.out, 0.9).setY(0.8), 30, low);
  const high = { col: PALE, size: 0.8, size1: 2.6, life: 2.6, up: 1.6, speed: 1.2, alpha: 0.55, delay: 0.2 };
  dust(l, at.clone().setY(2), 10, high);
  ctx.shake(0.2, true);
  ctx.hitStop(0.08);
  ctx.sfx('war_collapse', at, 1);
  closeUp(l, at, 4, { b });
}

/**
 * This decides only the colour of the chips. The blocks that fall from a gate are stone all the
 * same.
 */
const WOODEN = ['gate', 'palisade'];

/** A building looks worse than before. Marks and ladders fall with their wall. */
export function crumble(l: LandState, b: BuildingState): void {
  const at = b.pos.clone().setY(1.2);
  const colour = WOODEN.includes(b.kind) ? 0x8a5a2a : 0x8a7e70;
  if (b.look !== 'broken') {
    chips(l, at, 12, colour, 4);
    return;
  }
  l.masonry.decals.drop(b.id);
  dropLadders(l, b.id);
  chips(l, at, 24, colour, 5, 0.14);
  dust(l, at.setY(0.4), 14, { size: 0.8, size1: 2.6, life: 2.4, up: 0.9, speed: 2.4, spread: 1.6 });
}
