/** From a point of the page to the field. */

import { Box3, Plane, Raycaster, Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import { aim } from '../../../services/input/aim.ts';
import { bodyOf } from '../field/buildings.ts';
import { cellAtPos } from '../grid.ts';
import { blocks } from '../places.ts';
import type { Cell } from '../records.ts';
import type { BattleState } from '../state.ts';

const ray = new Raycaster();
const floor = new Plane(new Vector3(0, 1, 0));
const hit = new Vector3();

/** The world's point on the ground, or `high` over it, under a point of the page; null above the horizon. */
function groundAt(s: BattleState, cx: number, cy: number, to = new Vector3(), high = 0): Vector3 | null {
  aim(s.renderer.domElement, s.camera, { clientX: cx, clientY: cy }, ray);
  floor.constant = -high;
  return ray.ray.intersectPlane(floor, to);
}

function cellAtHeight(s: BattleState, cx: number, cy: number, high: number): Cell | null {
  return groundAt(s, cx, cy, hit, high) && cellAtPos(s.grid, s.root.worldToLocal(hit));
}

/** The cell there, with fractions; it may lie outside the field. On a wall's top a finger means who stands there. */
export function cellAt(s: BattleState, cx: number, cy: number): Cell | null {
  const { wallRow, wallTop } = s.grid;
  for (const high of new Set(wallTop.values())) {
    const at = cellAtHeight(s, cx, cy, high);
    if (at && Math.abs(at[1] - wallRow) < 0.5 && wallTop.get(Math.round(at[0])) === high) return at;
  }
  return cellAtHeight(s, cx, cy, 0);
}

const body = new Box3();

/** The cell of a building whose walls or roof show there: it hides the cells behind it. */
export function wallsAt(s: BattleState, cx: number, cy: number): Cell | null {
  const { origin } = aim(s.renderer.domElement, s.camera, { clientX: cx, clientY: cy }, ray).ray;
  let cell: Cell | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const b of s.builds.values()) {
    if (b.look === 'broken' || !blocks(b.kind)) continue;
    if (!ray.ray.intersectBox(bodyOf(b, body).applyMatrix4(s.root.matrixWorld), hit)) continue;
    const away = hit.distanceTo(origin);
    if (away >= least) continue;
    least = away;
    const [x] = cellAtPos(s.grid, s.root.worldToLocal(hit));
    const [left, row] = b.record.pos;
    // Its edge belongs to it.
    cell = [clamp(x, left - 0.49, left + b.w - 0.51), row];
  }
  return cell;
}

/** The ship whose name is under a finger, and its cell. */
export function shipNamedAt(s: BattleState, cx: number, cy: number): { id: string; mine: boolean; at: Cell } | null {
  if (!s.naval) return null;
  const { origin, direction } = aim(s.renderer.domElement, s.camera, { clientX: cx, clientY: cy }, ray).ray;
  const { x, y } = hit.copy(origin).add(direction).project(s.camera);
  const ship = s.naval.shipNamedAt({ x: (x * s.camera.aspect) / 2, y: y / 2 });
  return ship && { ...ship, at: cellAtPos(s.grid, s.naval.shipLocal(ship.id)!) };
}

/** The heights of a ship that a finger may mean: its hull, its deck and its sails. */
const SHIP = [0, 1, 2.4];

export function shipUnder(s: BattleState, cx: number, cy: number): { id: string; mine: boolean } | null {
  for (const high of SHIP) {
    const ship = groundAt(s, cx, cy, hit, high) && s.naval?.shipAt(s.root.worldToLocal(hit));
    if (ship) return ship;
  }
  return null;
}
