/** Door leaves that swing open when the own pet walks up, and shut behind it. */

import { Matrix4, MeshLambertMaterial, Quaternion, Vector3 } from 'three';
import { opening } from '../../../art/kit/opening.ts';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { approach } from '../../../core/motion.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { CityContext } from '../context.ts';
import type { Chunk, DoorSpot } from './chunk.ts';

const NEAR = 3.2;
const SWING = 1.75;
const doorMaterial = opening(shared(new MeshLambertMaterial({ color: 0xa83a26 })));

const UP = new Vector3(0, 1, 0);
const at = new Vector3();
const size = new Vector3();
const turn = new Quaternion();
const matrix = new Matrix4();

/** The leaves of the whole city are drawn at once. */
const pools = new WeakMap<CityContext, InstancePool>();

/** The low tier shows shut doors that the buildings bring along; only the sound remains. */
function poolOf(ctx: CityContext): InstancePool | null {
  let pool = pools.get(ctx);
  if (!pool && !ctx.low) {
    pool = new InstancePool(box(), doorMaterial, { capacity: 64, culled: true });
    tag(pool.mesh, { dyn: true, noPick: true });
    ctx.scene.add(pool.mesh);
    pools.set(ctx, pool);
  }
  return pool ?? null;
}

const keyOf = ({ group }: Chunk, index: number, side: number) => `${group.id} ${index} ${side}`;

function pose(pool: InstancePool, chunk: Chunk, index: number, door: DoorSpot): void {
  const angle = SWING * door.open;
  const [sin, cos] = [Math.sin(door.yaw), Math.cos(door.yaw)];
  for (const side of [-1, 1]) {
    // From the hinge at the doorway's outer edge towards the leaf's free edge.
    const dx = -side * cos * Math.cos(angle) + sin * Math.sin(angle);
    const dz = side * sin * Math.cos(angle) + cos * Math.sin(angle);
    at.set(
      door.x + (side * door.w * cos) / 2 + (dx * door.w) / 4,
      door.y + door.h / 2,
      door.z - (side * door.w * sin) / 2 + (dz * door.w) / 4,
    );
    size.set(door.w / 2 - 0.02, door.h, 0.06);
    matrix.compose(at, turn.setFromAxisAngle(UP, Math.atan2(-dz, dx)), size);
    pool.set(keyOf(chunk, index, side), matrix);
  }
}

function isNear(door: DoorSpot, own: Vector3 | undefined): boolean {
  return own !== undefined && Math.hypot(own.x - door.x, own.z - door.z) < NEAR;
}

const ownPlace = (ctx: CityContext) => ctx.pets.get('__me')?.group.position;

/**
 * The doors of a chunk that is shown for the first time stand as they did before it was built again; others are open
 * if the own pet stands before them already. Only who walks up to a door hears it.
 */
export function settleDoors(ctx: CityContext, chunk: Chunk, before: Chunk | undefined): void {
  const own = ownPlace(ctx);
  const pool = poolOf(ctx);
  for (const [i, door] of chunk.doors.entries()) {
    const same = before?.doors.find(({ x, z }) => x === door.x && z === door.z);
    door.want = same?.want ?? (isNear(door, own) ? 1 : 0);
    door.open = same?.open ?? door.want;
    if (pool) pose(pool, chunk, i, door);
  }
  pool?.end();
}

/** Takes the leaves of a chunk that goes. */
export function removeDoors(ctx: CityContext, chunk: Chunk): void {
  const pool = pools.get(ctx);
  if (!pool) return;
  for (const i of chunk.doors.keys()) for (const side of [-1, 1]) pool.remove(keyOf(chunk, i, side));
  pool.end();
}

function move(ctx: CityContext, chunk: Chunk, own: Vector3 | undefined, dt: number): void {
  const pool = poolOf(ctx);
  for (let i = 0; i < chunk.doors.length; i++) {
    const door = chunk.doors[i]!;
    const want = isNear(door, own) ? 1 : 0;
    if (want && !door.want) ctx.opts.onSound?.('door', 0.8);
    door.want = want;
    if (!pool || Math.abs(door.open - want) <= 0.002) continue;
    door.open += (want - door.open) * approach(5, dt);
    pose(pool, chunk, i, door);
    pool.end();
  }
}

export function updateDoors(ctx: CityContext, dt: number): void {
  const pool = pools.get(ctx);
  if (pool) pool.mesh.visible = !ctx.overview && pool.count > 0;
  if (ctx.overview) return;
  const own = ownPlace(ctx);
  for (const chunk of ctx.chunks.values()) if (chunk.doors.length > 0) move(ctx, chunk, own, dt);
}
