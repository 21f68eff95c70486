/** Draws the ships, all of a look at once: how they rock, heel, burn white at a hit and go down. */

import { type BufferGeometry, type Group, Matrix4, Object3D } from 'three';
import { RIGGING, riggedMaterial } from '../../../art/war/ships/rigged.ts';
import { borrowGeometry } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { clamp, shortAngle } from '../../../core/motion.ts';
import type { BattleContext } from '../context.ts';
import { tallestMast } from './masts.ts';
import { afloat, heave, type ShipState, sunken } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Fleet extends NavalPart {
  begin(): void;
  draw(shape: BufferGeometry, matrix: Matrix4, rigging: readonly number[]): void;
  end(): void;
}

export function createFleet(group: Group, _ctx: BattleContext): Fleet {
  const pools = new Map<BufferGeometry, InstancePool>();
  const free = () => {
    for (const pool of pools.values()) {
      pool.mesh.geometry.dispose();
      pool.dispose();
    }
    pools.clear();
  };
  return {
    begin() {
      for (const pool of pools.values()) pool.begin();
    },
    draw(shape, matrix, rigging) {
      let pool = pools.get(shape);
      if (!pool) {
        pool = new InstancePool(borrowGeometry(shape), riggedMaterial, { capacity: 4, extra: RIGGING });
        pools.set(shape, pool);
        group.add(pool.mesh);
      }
      pool.push(matrix, undefined, rigging);
    },
    end() {
      for (const pool of pools.values()) pool.end();
    },
    clear: free,
    renew: free,
    dispose: free,
  };
}

/** The share of its hit points that a ship still has. */
const health = ({ hp, hpMax }: ShipState): number => clamp(hp / Math.max(1, hpMax), 0, 1);

/** Below these shares it lists, and shows its wounds. */
const [LISTS, WOUNDED] = [0.6, 0.5];
export const isWounded = (ship: ShipState): boolean => afloat(ship) && health(ship) < WOUNDED;
/** How far it lists by its wounds alone. */
const listOf = (ship: ShipState): number => (afloat(ship) ? 0.22 * Math.max(0, LISTS - health(ship)) : 0);

const hull = new Object3D();
hull.rotation.order = 'YXZ';

/** A positive roll tilts the deck to starboard, a negative pitch lifts the bow. */
function pose(ship: ShipState, t: number): void {
  const { pos, yaw, phase, lean, matrix, leak, rudder } = ship;
  const down = sunken(ship, t);
  let roll = 0.045 * Math.sin(0.8 * t + phase) + 0.55 * down + listOf(ship) + clamp(lean, -0.12, 0.12);
  if (leak && afloat(ship)) roll += 0.07;
  if (rudder) roll += 0.03 * Math.sin(1.7 * t + phase);
  const pitch = 0.025 * Math.sin(0.63 * t + 1.7 * phase) - 0.3 * down;
  hull.position.set(pos.x, heave(ship, t), pos.z);
  hull.rotation.set(pitch, yaw, roll);
  hull.updateMatrix();
  matrix.copy(hull.matrix);
  ship.visible = down < 1;
}

/** Seconds that a hull is white after a hit, and in which a mast falls. */
const [FLASH, FALLING] = [0.09, 1.4];

/** The wind pushes sails aside and fills them; from ahead it fills them less. As `RIGGING` wants it. */
function rigging({ wind }: NavalState, { yaw, torn, hitAt, fallenAt, look }: ShipState, t: number): readonly number[] {
  const from = shortAngle(wind.yaw - yaw);
  const full = 1 + 0.1 * wind.force - (Math.abs(from) > 2.3 ? 0.1 : 0);
  const falls = fallenAt === null ? [0, 0] : [tallestMast(look) + 1, Math.min(1, (t - fallenAt) / FALLING)];
  return [clamp(0.5 * from, -0.6, 0.6), full, torn ? 1 : 0, t - hitAt < FLASH ? 1 : 0, ...falls];
}

const scaled = new Matrix4();

export function drawFleet(n: NavalState, t: number): void {
  const { fleet, ships } = n;
  fleet.begin();
  for (const ship of ships.values()) {
    pose(ship, t);
    if (!ship.visible) continue;
    const { scale, whole, damaged } = ship.look;
    scaled.makeScale(scale, scale, scale).premultiply(ship.matrix);
    fleet.draw(isWounded(ship) ? damaged : whole, scaled, rigging(n, ship, t));
  }
  fleet.end();
}
