/** Grass and stones on the field, the camp of those who hold it, and what the battle leaves on the ground. */

import { type Group, InstancedMesh, type MeshBasicMaterial, Object3D, Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { fieldExtent, groundHeight } from '../../../art/war/field/relief.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { facetMaterial, Pieces, plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { box, cylinder, sharedShape, solid } from '../../../core/shapes.ts';
import { fewer } from '../context.ts';
import type { WarOpen } from '../records.ts';
import type { BuildingState } from '../squad.ts';
import { buildCamp } from './camp.ts';
import { chips, dust } from './clouds.ts';
import { createDecals, DECAL, type Decals } from './decals.ts';
import { tuft } from './grass.ts';
import { type LandState, scatter } from './state.ts';

export interface Dressing {
  readonly group: Group;
  readonly craters: Decals;
  /** Half the length and width of what is dressed. */
  extent: readonly [number, number];
  /** What stands on the field, and the arrows that stay in the ground. */
  statics: Group | null;
  arrows: InstancedMesh | null;
  /** Where campfires smoke, and when next. */
  smokes: Vector3[];
  smokeAt: number;
}

const CRATERS = 39;

export const createDressing = (group: Group, material: MeshBasicMaterial): Dressing => ({
  group,
  craters: createDecals(group, material, CRATERS, 2),
  extent: fieldExtent(8, 14),
  statics: null,
  arrows: null,
  smokes: [],
  smokeAt: 0,
});

export function clearDressing({ dressing: d }: LandState): void {
  for (const piece of [d.statics, d.arrows]) if (piece) disposeTree(piece);
  d.statics = null;
  d.arrows = null;
  d.smokes = [];
  d.smokeAt = 0;
  d.craters.clear();
}

const heightAt = ({ dressing: { extent } }: LandState, x: number, z: number): number => groundHeight(x, z, ...extent);

const TUFTS = { low: 100, medium: 220, high: 520 } as const;

/** Grass stands thick around the field and thin where armies tread; nothing grows behind a wall. */
function grow(l: LandState, p: Pieces, end: number): void {
  const { ctx, dressing } = l;
  const { rnd } = ctx;
  const [fx, fz] = dressing.extent;
  const somewhere = () => [-fx + rnd() * (end + fx), (2 * rnd() - 1) * fz] as const;
  const count = TUFTS[ctx.tier()];
  for (let tries = 3 * count, grown = 0; tries > 0 && grown < count; tries--) {
    const [x, z] = somewhere();
    if (rnd() > 0.15 + 1.1 * Math.max(Math.abs(x) / fx, Math.abs(z) / fz) ** 2) continue;
    const size = 0.7 + 0.9 * rnd();
    p.place(tuft(), 0xffffff, [x, heightAt(l, x, z), z], [size, size * (0.8 + 0.5 * rnd()), size], 6.28 * rnd());
    grown++;
  }
  for (let i = fewer(l, 14, 30); i > 0; i--) {
    const [x, z] = somewhere();
    const size = 0.12 + 0.5 * rnd() * rnd();
    const at = [x, heightAt(l, x, z) + 0.15 * size, z] as const;
    p.place(
      solid(12),
      rnd() < 0.5 ? 0x8e887c : 0x9e9078,
      at,
      [size, 0.6 * size, 0.9 * size],
      [3 * rnd(), 3 * rnd(), 0],
    );
  }
}

export function buildDressing(l: LandState, record: WarOpen): void {
  const { ctx, dressing } = l;
  clearDressing(l);
  const { terrain, cols, rows } = record.field;
  if (terrain === 'sea' || terrain === 'island') return;
  dressing.extent = fieldExtent(cols, rows);
  const pieces = new Pieces().in(facetMaterial);
  const wall = ctx.wallRow();
  const [fx] = dressing.extent;
  grow(l, pieces, wall > -50 ? Math.min(fx, ctx.cellPos(0, wall).x - 1) : fx);
  const site = { pieces, anim: [], low: l.ctx.low() };
  if (terrain === 'field') buildCamp(l, site, record, (x, z) => heightAt(l, x, z));
  dressing.statics = pieces.build();
  dressing.group.add(dressing.statics);
}

const CAMPFIRE = {
  col: 0x8a8278,
  size: 0.25,
  size1: 1,
  life: 2.6,
  up: 0.9,
  speed: 0.12,
  grav: -0.15,
  drag: 0.4,
  alpha: 0.4,
};

/** Campfires smoke. */
export function frameDressing(l: LandState, t: number): void {
  const { ctx, dressing: d } = l;
  if (d.smokes.length === 0 || t < d.smokeAt) return;
  d.smokeAt = t + fewer(l, 0.9, 0.45);
  for (const at of d.smokes) {
    dust(l, at, 1, CAMPFIRE);
    const spark = {
      col: ctx.rnd() < 0.5 ? 0xff7a1a : 0xffc040,
      speed: 0.25,
      up: 1.1,
      life: 0.5,
      size: 0.1,
      size1: 0.04,
    };
    ctx.vfx().burst(at, 2, { ...spark, grav: -0.5, frame: FR.soft });
  }
}

function crater(l: LandState, x: number, z: number, size: number): void {
  const at = new Vector3(x, heightAt(l, x, z) + 0.045, z);
  l.dressing.craters.add(at, size, DECAL.crater, 6.28 * l.ctx.rnd(), 0, { flat: true });
}

const MASONRY = ['wall', 'gate', 'arrow_tower'];

/** A catapult's stone comes down, on open ground or on a building. */
export function stoneLands(l: LandState, p: Vector3, b: BuildingState | null, hit: boolean): void {
  const { ctx } = l;
  if (hit && b) {
    if (MASONRY.includes(b.kind)) return;
    const at = b.pos.clone().setY(1.2);
    dust(l, at, 8, { col: 0xb8a078, size1: 1.8, life: 1.8, speed: 2 });
    chips(l, at, 10, 0x8a5a2a, 4);
    return;
  }
  const at = p.clone().setY(heightAt(l, p.x, p.z) + 0.08);
  ctx.vfx().ring(at, 3.6, { col: 0xfff0c8, life: 0.45, r0: 0.4, alpha: 0.9 });
  ctx.vfx().ring(at, 2.4, { col: 0xc8a878, life: 0.7, r0: 0.3, alpha: 0.7, delay: 0.06 });
  dust(l, at, 12, { size1: 1.7, life: 1.6, up: 0.4, speed: 2.6, spread: 1 });
  dust(l, at.clone().setY(at.y + 0.6), 6, { col: 0xb0a080, size: 0.7, size1: 2.2, life: 2.2, up: 1.4, speed: 0.6 });
  chips(l, at, 12, 0x7a5a38, 4, 0.12);
  if (hit || ctx.rnd() < 0.7) crater(l, p.x, p.z, 1.5 + 0.7 * ctx.rnd());
}

const arrow = () =>
  sharedShape('arrow in the ground', () =>
    shapeOf((p) => {
      p.place(cylinder(3), 0xd8c8a0, [0, 0.35, 0], [0.03, 0.7, 0.03]);
      p.place(box(), 0xe8e0d0, [0, 0.6, 0], [0.1, 0.12, 0.01]);
    }),
  );

/** Arrows stand in the ground where men fell. */
export function plantArrows(l: LandState, spots: readonly Vector3[]): void {
  const { ctx, dressing } = l;
  if (dressing.arrows) disposeTree(dressing.arrows);
  dressing.arrows = null;
  if (spots.length === 0) return;
  const count = fewer(l, 25, 60);
  const arrows = new InstancedMesh(arrow(), plainMaterial, count);
  const one = new Object3D();
  for (let i = 0; i < count; i++) {
    const spot = spots[i % spots.length]!;
    const [x, z] = [spot.x + scatter(l, 3.5), spot.z + scatter(l, 3.5)];
    one.position.set(x, heightAt(l, x, z) - 0.12, z);
    one.rotation.set(scatter(l, 0.9), 6 * ctx.rnd(), scatter(l, 0.9));
    one.updateMatrix();
    arrows.setMatrixAt(i, one.matrix);
  }
  arrows.frustumCulled = false;
  dressing.arrows = arrows;
  dressing.group.add(arrows);
  for (const spot of spots.slice(0, 6)) crater(l, spot.x + scatter(l, 2), spot.z + scatter(l, 2), 1 + 0.6 * ctx.rnd());
}
