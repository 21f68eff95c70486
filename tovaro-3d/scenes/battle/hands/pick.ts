/** From a point of the page to the field. */

import { Plane, Raycaster, Vector3 } from 'three';
import { aim } from '../../../services/input/aim.ts';
import { cellAtPos } from '../grid.ts';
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

/** What towers over the cells behind it. */
const TALL: Readonly<Record<string, number>> = { arrow_tower: 4, gate: 2.4 };

/** The cell of a tall building whose walls or roof show there. */
export function tallAt(s: BattleState, cx: number, cy: number): Cell | null {
  for (const { kind, look, record, w } of s.builds.values()) {
    const [left, row] = record.pos;
    for (let high = look === 'broken' ? 0 : (TALL[kind] ?? 0); high > 0; high -= 0.8) {
      const at = cellAtHeight(s, cx, cy, high);
      if (at && Math.abs(at[1] - row) < 0.5 && at[0] > left - 0.5 && at[0] < left + w - 0.5) return [at[0], row];
    }
  }
  return null;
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
