/** From a point of the page to the field. */

import { Box3, Mesh, Plane, Raycaster, Vector3 } from 'three';
import { clamp, type Point } from '../../../core/motion.ts';
import { aim } from '../../../services/input/aim.ts';
import { bodyOf } from '../field/buildings.ts';
import { cellAtPos } from '../grid.ts';
import { blocks, isOurs, liftU, onField, petWorld, unitAtCell, unitWorld } from '../places.ts';
import type { Cell } from '../records.ts';
import type { BuildingState, SquadState } from '../squad.ts';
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
const part = new Mesh();

/** How far away the finger meets a building itself, within its own cells: past its roof one sees, and means, others. */
function distanceTo(s: BattleState, b: BuildingState): number {
  bodyOf(b, body).applyMatrix4(s.root.matrixWorld);
  if (!ray.ray.intersectsBox(body)) return Number.POSITIVE_INFINITY;
  const hits = b.segments.flatMap(({ batch, matrix }) =>
    (batch.group.children as Mesh[]).flatMap(({ geometry, material }) => {
      Object.assign(part, { geometry, material });
      part.matrixWorld.multiplyMatrices(s.root.matrixWorld, matrix);
      return ray.intersectObject(part, false);
    }),
  );
  return Math.min(...hits.filter(({ point }) => body.distanceToPoint(point) < 0.01).map(({ distance }) => distance));
}

/** The cell of a building whose walls or roof show there, and how far away they are. */
function wallsAt(s: BattleState): { at: Cell | null; away: number; own: boolean } {
  let at: Cell | null = null;
  let own = false;
  let least = Number.POSITIVE_INFINITY;
  for (const b of s.builds.values()) {
    if (b.look === 'broken' || !blocks(b.kind)) continue;
    const away = distanceTo(s, b);
    if (away >= least) continue;
    least = away;
    own = isOurs(s, b);
    ray.ray.at(away, hit);
    const [x] = cellAtPos(s.grid, s.root.worldToLocal(hit));
    const [left, row] = b.record.pos;
    // Its edge belongs to it.
    at = [clamp(x, left - 0.49, left + b.w - 0.51), row];
  }
  return { at, away: least, own };
}

/** How near a squad's place on the ground a finger finds it, in cells. */
const FINGER = 0.8;

/** Half the ground under a squad, less deep on a wall, and under its pet. */
const HALF = { x: 0.8, wall: 0.35, z: 0.8, pet: 0.55 };
/** How high soldiers reach. */
const HIGH = { foot: 1, horse: 1.6, elephant: 1.9 } as const;
const ENGINES: Readonly<Record<string, number>> = { tower_cart: 3, ram: 1.7 };

/** How far away the finger meets a squad or its pet. */
function distanceToSquad(s: BattleState, u: SquadState): number {
  const away = ({ x, y, z }: Vector3, deep: number, wide: number, high: number) => {
    body.min.set(x - deep, y, z - wide);
    body.max.set(x + deep, y + high, z + wide);
    const met = ray.ray.intersectBox(body.applyMatrix4(s.root.matrixWorld), hit);
    return met ? hit.distanceTo(ray.ray.origin) : Number.POSITIVE_INFINITY;
  };
  const high = u.machine ? (ENGINES[u.kind] ?? 1) : HIGH[u.on];
  const at = unitWorld(s, u, hit).setY(liftU(s, u));
  const squad = away(at, at.y > 0 ? HALF.wall : HALF.x, HALF.z, high);
  if (!u.general) return squad;
  // Pets ride what their players like.
  const pet = 1.15 * u.general.scale * u.general.batch.measure(body).max.y;
  return Math.min(squad, away(petWorld(s, u, hit), HALF.pet, HALF.pet, pet));
}

/** What a finger means: the squad or building that shows there and hides the cells behind it, else the nearest squad. */
export function metAt(s: BattleState, cx: number, cy: number): { at: Cell; squad: SquadState | null } | null {
  aim(s.renderer.domElement, s.camera, { clientX: cx, clientY: cy }, ray);
  const walls = wallsAt(s);
  let met: SquadState | null = null;
  let least = walls.away;
  for (const u of s.units.values()) {
    if (!onField(u)) continue;
    const away = distanceToSquad(s, u);
    if (away >= least) continue;
    least = away;
    met = u;
  }
  if (met) {
    const { x, y } = met.cur;
    return { at: s.naval?.shipOf(met.id) ? cellAtPos(s.grid, unitWorld(s, met, hit)) : [x, y], squad: met };
  }
  const ground = cellAt(s, cx, cy);
  const at = walls.at ?? ground;
  const near = at && unitAtCell(s, at, FINGER);
  const behind = ground && unitAtCell(s, ground, FINGER);
  const { selected, targets } = s.hands;
  // The ring of whom the selected squad can hit shows over an own gate, too. Other squads on the wall there go first.
  const other = near && isOurs(s, near) && near.id !== selected;
  if (walls.own && behind && targets.has(behind.id) && !other) return { at: ground, squad: behind };
  // Below enemies on a wall one means the wall.
  return at && { at, squad: near && walls.at && !isOurs(s, near) ? null : near };
}

/** The point of the page where a squad stands. */
export function feetOf(s: BattleState, u: SquadState): Point {
  const { left, top, width, height } = s.renderer.domElement.getBoundingClientRect();
  const { x, y } = s.root.localToWorld(unitWorld(s, u, hit).setY(liftU(s, u))).project(s.camera);
  return { x: left + ((1 + x) * width) / 2, y: top + ((1 - y) * height) / 2 };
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
