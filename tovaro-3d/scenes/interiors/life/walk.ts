/** The pet wanders about its home and yard: it looks at the furniture, and steps aside when some is put onto it. */

import type { Object3D } from 'three';
import { type Spot, shortAngle, turnTowards } from '../../../core/motion.ts';
import type { Footprint } from '../furnish/context.ts';

const CELL = 0.2;
const RADIUS = 0.26;
const EDGE = 0.32;
const SPEED = 0.75;
/** Straight steps first; a diagonal one never cuts a corner. */
const STEPS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
] as const;

export interface PetWalkOptions {
  /** The floor's width, and its back and front edges. */
  W: number;
  z0: number;
  z1: number;
  pet: Object3D;
  low: boolean;
  fixed: readonly Footprint[];
  /** What the player can move. */
  moving(): Footprint[];
  random?: () => number;
}

export interface PetWalk {
  readonly walking: boolean;
  setPaused(paused: boolean): void;
  /** True while the pet moves or turns. */
  update(dt: number): boolean;
}

function covers({ x, z, w, d, rot }: Footprint, at: Spot, margin: number): boolean {
  const [dx, dz] = [at.x - x, at.z - z];
  const a = (rot * Math.PI) / 180;
  const u = dx * Math.cos(a) - dz * Math.sin(a);
  const v = dx * Math.sin(a) + dz * Math.cos(a);
  return Math.abs(u) <= w / 2 + margin && Math.abs(v) <= d / 2 + margin;
}

export function createPetWalk(options: PetWalkOptions): PetWalk {
  const { W, z0, z1, pet, low, fixed, moving, random = Math.random } = options;
  const columns = Math.max(2, Math.floor(W / CELL));
  const rows = Math.max(2, Math.floor((z1 - z0) / CELL));
  const free = new Uint8Array(columns * rows);
  const from = new Int32Array(columns * rows);
  const queue = new Int32Array(columns * rows);
  let boxes: Footprint[] = [];
  let key: string | null = null;
  let path: Spot[] = [];
  let face: number | null = null;
  let wait = 1.5 + 2 * random();
  let walking = false;
  let paused = false;

  const middleOf = (cell: number): Spot => ({
    x: -W / 2 + ((cell % columns) + 0.5) * CELL,
    z: z0 + (Math.floor(cell / columns) + 0.5) * CELL,
  });
  const within = (value: number, count: number) => Math.max(0, Math.min(count - 1, Math.floor(value)));
  const cellOf = ({ x, z }: Spot) => within((z - z0) / CELL, rows) * columns + within((x + W / 2) / CELL, columns);
  const here = () => cellOf(pet.position);

  /** Marks the free cells anew when furniture has moved; true when it has. */
  function look(): boolean {
    boxes = moving();
    const next = boxes
      .map(({ x, z, w, d, rot }) => [x, z, w, d].map((v) => v.toFixed(2)).join() + Math.round(rot))
      .join('|');
    if (next === key) return false;
    key = next;
    const all = [...fixed, ...boxes];
    for (let cell = 0; cell < free.length; cell++) {
      const at = middleOf(cell);
      const inside = Math.abs(at.x) < W / 2 - EDGE && at.z > z0 + EDGE && at.z < z1 - EDGE;
      free[cell] = Number(inside && !all.some((box) => covers(box, at, RADIUS)));
    }
    return true;
  }

  /** Out from under a piece that was put onto the pet. */
  function stepAside(): void {
    if (free[here()]) return;
    let best = -1;
    let least = Number.POSITIVE_INFINITY;
    for (let cell = 0; cell < free.length; cell++) {
      if (!free[cell]) continue;
      const { x, z } = middleOf(cell);
      const far = (x - pet.position.x) ** 2 + (z - pet.position.z) ** 2;
      if (far < least) [best, least] = [cell, far];
    }
    if (best < 0) return;
    const { x, z } = middleOf(best);
    pet.position.x = x;
    pet.position.z = z;
    path = [];
  }

  /** The cells that can be reached, each with the one before it. */
  function reach(): number[] {
    from.fill(-1);
    const start = here();
    from[start] = start;
    queue[0] = start;
    let count = 1;
    for (let i = 0; i < count; i++) {
      const cell = queue[i]!;
      const [x, z] = [cell % columns, Math.floor(cell / columns)];
      const open = (dx: number, dz: number) =>
        x + dx >= 0 && x + dx < columns && z + dz >= 0 && z + dz < rows && free[cell + dx + dz * columns] === 1;
      for (const [dx, dz] of STEPS) {
        const next = cell + dx + dz * columns;
        if (!open(dx, dz) || from[next] !== -1) continue;
        if (dx && dz && !(open(dx, 0) && open(0, dz))) continue;
        from[next] = cell;
        queue[count++] = next;
      }
    }
    return [...queue.subarray(0, count)].sort((a, b) => a - b);
  }

  function sees(a: Spot, b: Spot): boolean {
    const parts = Math.ceil(Math.hypot(b.x - a.x, b.z - a.z) / 0.1);
    for (let j = 1; j < parts; j++)
      if (!free[cellOf({ x: a.x + ((b.x - a.x) * j) / parts, z: a.z + ((b.z - a.z) * j) / parts })]) return false;
    return true;
  }

  /** A place before a piece of furniture, to look at it. */
  function before(cells: readonly number[]): number | undefined {
    const all = [...boxes, ...fixed];
    if (all.length === 0 || random() >= 0.35) return undefined;
    const box = all[Math.floor(random() * all.length)]!;
    let best: number | undefined;
    let least = 0.75;
    for (const cell of cells) {
      const { x, z } = middleOf(cell);
      const gap = Math.hypot(x - box.x, z - box.z) - Math.max(box.w, box.d) / 2;
      if (gap > 0.15 && gap < least) [best, least] = [cell, gap];
    }
    if (best !== undefined) {
      const { x, z } = middleOf(best);
      face = Math.atan2(box.x - x, box.z - z);
    }
    return best;
  }

  function anywhere(cells: readonly number[]): number | undefined {
    for (let i = 0; i < 12; i++) {
      const cell = cells[Math.floor(random() * cells.length)]!;
      const { x, z } = middleOf(cell);
      const far = Math.hypot(x - pet.position.x, z - pet.position.z);
      if (far > 1 && far < 4.5) return cell;
    }
    return undefined;
  }

  function plan(): void {
    if (!free[here()]) {
      stepAside();
      return;
    }
    const cells = reach();
    if (cells.length < 4) return;
    face = null;
    const goal = before(cells) ?? anywhere(cells);
    if (goal === undefined) return;
    const steps: number[] = [];
    for (let cell = goal; from[cell] !== cell; cell = from[cell]!) steps.unshift(cell);
    // Straight on to the farthest step in sight.
    let at: Spot = { x: pet.position.x, z: pet.position.z };
    for (let i = 0; i < steps.length; ) {
      let j = steps.length - 1;
      while (j > i && !sees(at, middleOf(steps[j]!))) j--;
      at = middleOf(steps[j]!);
      path.push(at);
      i = j + 1;
    }
  }

  function stand(dt: number): boolean {
    if (face !== null) {
      const left = Math.abs(shortAngle(face - pet.rotation.y));
      pet.rotation.y = turnTowards(pet.rotation.y, face, Math.min(1, 5 * dt));
      if (left >= 0.01) return true;
      face = null;
    }
    wait -= dt;
    if (wait <= 0) {
      plan();
      wait = low ? 5 + 6 * random() : 2.5 + 4 * random();
    }
    return false;
  }

  return {
    get walking() {
      return walking;
    },
    setPaused(next) {
      if (next === paused) return;
      paused = next;
      if (next) path = [];
      else wait = 1 + 2 * random();
    },
    update(dt) {
      if (dt <= 0) return false;
      const changed = look();
      if (changed) stepAside();
      walking = false;
      if (paused) return false;
      const goal = path[0];
      if (!goal) return stand(dt);
      if (changed && !free[cellOf(path.at(-1)!)]) {
        path = [];
        return false;
      }
      const [dx, dz] = [goal.x - pet.position.x, goal.z - pet.position.z];
      const far = Math.hypot(dx, dz);
      const way = Math.atan2(dx, dz);
      const turned = Math.abs(shortAngle(way - pet.rotation.y)) > 1.2;
      pet.rotation.y = turnTowards(pet.rotation.y, way, Math.min(1, 8 * dt));
      walking = true;
      if (far <= SPEED * dt) {
        pet.position.x = goal.x;
        pet.position.z = goal.z;
        path.shift();
        return true;
      }
      const step = (SPEED * dt * (turned ? 0.25 : 1)) / far;
      pet.position.x += dx * step;
      pet.position.z += dz * step;
      return true;
    },
  };
}
