/** Those who man the walls, the ladders against them, and those who climb up. */

import {
  BackSide,
  type BufferGeometry,
  Color,
  Euler,
  type Group,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  Quaternion,
  Vector3,
} from 'three';
import { blobPet } from '../../../art/env/life/blob-pet.ts';
import { InstancePool } from '../../../core/instances.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { set } from '../../../core/set.ts';
import { box, cone, ring, sharedShape } from '../../../core/shapes.ts';
import { fewer } from '../context.ts';
import { CELL, fwdYaw } from '../grid.ts';
import type { Side } from '../records.ts';
import type { BuildingState } from '../squad.ts';
import { NEVER } from '../squad.ts';
import { dust } from './clouds.ts';
import { walkHeight } from './faces.ts';
import type { LandState } from './state.ts';

interface Guard {
  b: BuildingState;
  /** The column of its cell. */
  x: number;
  /** The city's side of the wall along x. */
  inner: number;
  p: Vector3;
  yaw: number;
  phase: number;
  /** When it shoots, and when its wall broke. */
  fireAt: number;
  /**
   * Null while the wall stands. If a squad held the place when the wall broke, it gets NEVER
   * instead of a time.
   */
  fallAt: number | null;
  colour: number;
}

interface Climber {
  foot: Vector3;
  top: Vector3;
  /** How far beside the ladder it stands on the wall. */
  aside: number;
  /**
   * May lie ahead: those waiting for their turn are already in the list but not drawn.
   */
  t0: number;
  yaw: number;
  colour: number;
  /**
   * The last sixth of a second in which it flashed; −1 before the first.
   */
  gleam: number;
}

export interface Guards {
  readonly group: Group;
  /**
   * Both pools are filled from scratch each frame, so the lists below are the only lasting state
   * of the figures.
   */
  readonly figures: InstancePool;
  readonly outlines: InstancePool;
  list: Guard[];
  climbers: Climber[];
  ladders: Mesh[];
}

/**
 * Upper limits. There are fewer climbers than outlines, so each of them can have one.
 */
const [FIGURES, OUTLINES, CLIMBERS, LADDERS] = [64, 16, 12, 4];
const OWN = 0x8adf8a;
const FOE = 0xf08a7a;
const BLUE = 0x8ab4f0;

/** A small archer under a helmet. */
const archer = () =>
  sharedShape('wall guard', () =>
    shapeOf((pieces) => {
      // White, so that the tint given with each figure comes out as its colour.
      blobPet(pieces, 0xffffff);
      pieces.place(cone(8), 0x8a8f98, [0, 0.62, -0.02], [0.42, 0.26, 0.4]);
      pieces.place(
        ring(0.04, 12, 4, Math.PI),
        0x7a4a20,
        [0.2, 0.3, 0.3],
        [0.5, 0.5, 0.5],
        [0, Math.PI / 2, -Math.PI / 2],
      );
    }),
  );

const ladderShape = (): BufferGeometry =>
  sharedShape('siege ladder', () =>
    shapeOf((pieces) => {
      // One high with its foot at zero, so that setLadder can use the length as the scale.
      for (const x of [-0.36, 0.36]) pieces.place(box(), 0x9a6a38, [x, 0.5, 0], [0.08, 1, 0.08]);
      for (let i = 1; i <= 8; i++) pieces.place(box(), 0x8a5a2e, [0, i / 9, 0], [0.72, 0.035, 0.05]);
    }),
  );

export function createGuards(group: Group): Guards {
  const figures = new InstancePool(archer(), plainMaterial, { tinted: true, limit: FIGURES });
  // Drawing only the back faces of a slightly larger copy leaves a golden rim around the figure in
  // front.
  const gold = new MeshBasicMaterial({ color: 0xffe060, side: BackSide, fog: false });
  const outlines = new InstancePool(archer(), gold, { limit: OUTLINES });
  group.add(figures.mesh, outlines.mesh);
  return { group, figures, outlines, list: [], climbers: [], ladders: [] };
}

export function clearGuards({ guards }: LandState): void {
  for (const ladder of guards.ladders) ladder.removeFromParent();
  set(guards, { list: [], climbers: [], ladders: [] });
  for (const pool of [guards.figures, guards.outlines]) {
    // A round with nothing pushed, so that no figure of the last battle stays on the wall.
    pool.begin();
    pool.end();
  }
}

export function buildGuards(l: LandState): void {
  const { ctx, guards } = l;
  if (ctx.wallRow() < -50) return;
  const each = fewer(l, 1, 2);
  for (const b of ctx.builds.values()) {
    if (b.kind !== 'wall' || b.look === 'broken') continue;
    // Decides on which side of the cell's middle they stand, and which way they drop when the wall
    // breaks.
    const inner = b.side === 'a' ? -1 : 1;
    const colour = ctx.isOurs(b) ? OWN : FOE;
    for (let i = 0; i < b.w; i++)
      for (let k = 0; k < each; k++) {
        const x = b.record.pos[0] + i;
        const p = ctx.cellPos(x, b.record.pos[1]).clone();
        // Two in a cell stand 0.225 cells to either side of its middle along z; one alone stands
        // in the middle.
        p.set(p.x + 0.18 * inner, walkHeight(b.lv), p.z + (each === 1 ? 0 : (k - 0.5) * 0.45 * CELL));
        // Shifts the idle swaying, so the guards don't move in step.
        const phase = 6 * ctx.rnd();
        guards.list.push({ b, x, inner, p, yaw: fwdYaw(b.side), phase, fireAt: NEVER, fallAt: null, colour });
      }
  }
}

/** The guards of a wall draw their bows at a time. */
export function drawBows({ guards }: LandState, at: (wall: string) => number | null): void {
  // Null leaves a wall's guards with the time they had, so a volley already under way is not cut
  // off.
  for (const guard of guards.list) guard.fireAt = at(guard.b.id) ?? guard.fireAt;
}

interface LadderSpot {
  wall: string | undefined;
  foot: Vector3;
  top: Vector3;
  yaw: number;
}

/** Where a ladder of a side stands at a cell of the wall. */
export function ladderAt({ ctx }: LandState, x: number, y: number, side: Side): LadderSpot {
  const yaw = fwdYaw(side);
  // The way the climbers face; the ladder leans back against it.
  const out = new Vector3(Math.sin(yaw), 0, Math.cos(yaw));
  // A building may span several columns of its row, so the cell is tested against its whole width.
  const wall = [...ctx.builds.values()].find(
    ({ record, w }) => record.pos[1] === y && x >= record.pos[0] && x < record.pos[0] + w,
  );
  // A cell without a building counts as two high.
  const high = !wall ? 2 : wall.kind === 'wall' ? walkHeight(wall.lv) : wall.kind === 'gate' ? 2.4 : 2.2;
  const top = ctx
    .cellPos(x, y)
    .clone()
    .addScaledVector(out, -0.55)
    .setY(high + 0.15);
  // The foot stands further out the higher the wall is, but at least 1: for a height of 2 it is 1,
  // for 4 it is 1.8.
  const foot = top
    .clone()
    .addScaledVector(out, -Math.max(1, 0.45 * high))
    .setY(0);
  return { wall: wall?.id, foot, top, yaw };
}

const UP = new Vector3(0, 1, 0);

export function setLadder(l: LandState, x: number, y: number, side: Side): LadderSpot {
  const { guards } = l;
  const spot = ladderAt(l, x, y, side);
  // At the limit of four the oldest ladder makes room.
  if (guards.ladders.length >= LADDERS) guards.ladders.shift()!.removeFromParent();
  const way = spot.top.clone().sub(spot.foot);
  const ladder = new Mesh(ladderShape(), plainMaterial);
  ladder.position.copy(spot.foot);
  // The length must be read before the line that sets the quaternion, where normalize shortens the
  // same vector to one.
  ladder.scale.y = way.length();
  // Its rungs face the climbers.
  const facing = new Quaternion().setFromAxisAngle(UP, spot.yaw);
  // Read from the right: the ladder turns about its upright axis first and is then tilted from
  // foot to top.
  ladder.quaternion.setFromUnitVectors(UP, way.normalize()).multiply(facing);
  // dropLadders finds the ladders of a wall by this id.
  ladder.userData.wall = spot.wall;
  guards.ladders.push(ladder);
  guards.group.add(ladder);
  return spot;
}

/** They fall with the wall they lean on. */
export function dropLadders({ guards }: LandState, wall: string): void {
  for (const ladder of guards.ladders) if (ladder.userData.wall === wall) ladder.removeFromParent();
  // Those just taken out of the group have no parent any more, which is how they are told apart.
  guards.ladders = guards.ladders.filter(({ parent }) => parent !== null);
}

/** Seconds between two on a ladder: with less they would stand in each other. */
const APART = 1.1;

/** One after the other; a full ladder takes nobody else. */
export function climbUp(l: LandState, x: number, y: number, side: Side, count: number, t: number): void {
  const { ctx, guards } = l;
  const own = side === ctx.mySide() && !ctx.spectator();
  // Spectators have no side of their own, so they see side a in blue and the other in red.
  const colour = own ? OWN : side === 'a' ? BLUE : FOE;
  const spot = ladderAt(l, x, y, side);
  // Exact comparison works because ladderAt gives the same foot for the same cell and side.
  const ahead = guards.climbers.filter(({ foot }) => foot.equals(spot.foot)).map(({ t0 }) => t0 + APART);
  // Three on a free ladder at second 10 start at 10, 11.1 and 12.2. If the last one ahead starts
  // at 12.8, the next turn would be 13.9, past the limit of 13.3, and nobody is added.
  for (let t0 = Math.max(t, ...ahead), i = 0; i < count && t0 < t + APART * count; i++, t0 += APART)
    guards.climbers.push({ ...spot, aside: (i - (count - 1) / 2) * 0.55, t0, colour, gleam: -1 });
  // Beyond twelve the oldest are dropped. With fewer the count is negative, which splice takes as
  // zero.
  guards.climbers.splice(0, guards.climbers.length - CLIMBERS);
}

/**
 * Scratch objects shared by every figure and overwritten for the next one, so nothing may keep a
 * reference to them.
 */
const matrix = new Matrix4();
const turn = new Quaternion();
const angles = new Euler();
const at = new Vector3();
const size = new Vector3();
const white = new Color(0xffffff);
const tint = new Color();

/** Small pets on tall walls: larger than life, so that they are seen. */
const SIZE = 1.1;

/**
 * Takes the position from the shared vector, which the caller must set first. The result tells
 * whether the pool had room.
 */
const put = (pool: InstancePool, pitch: number, yaw: number, roll: number, scale: number, colour?: Color | number) =>
  pool.push(
    matrix.compose(at, turn.setFromEuler(angles.set(pitch, yaw, roll, 'YXZ')), size.setScalar(scale)),
    colour ?? 0xffffff,
  );

/** Squads take the guards' places on the wall, also for those of them who have fallen. */
function isTaken({ ctx }: LandState, { b, x }: Guard): boolean {
  for (const { placed, gone, cur } of ctx.units.values())
    if (placed && !gone && Math.abs(cur.x - x) < 0.6 && Math.abs(cur.y - b.record.pos[1]) < 0.6) return true;
  return false;
}

function frameGuard(l: LandState, guard: Guard, t: number): void {
  const { p, yaw, phase, inner, b, colour } = guard;
  const taken = isTaken(l, guard);
  // Comes before the early return, so the break is also settled for a guard whose place is taken,
  // and he doesn't tumble down later.
  if (b.look === 'broken' && guard.fallAt === null) {
    guard.fallAt = taken ? NEVER : t;
    if (!taken) dust(l, p, 2);
  }
  if (taken) return;
  at.copy(p);
  if (guard.fallAt !== null) {
    const a = t - guard.fallAt;
    if (a > 1.6) return;
    // Half a second after the break he is 1.5 lower and 0.3 towards the city. He stops just above
    // the ground and is no longer drawn after 1.6 seconds.
    at.set(p.x + 0.6 * a * inner, Math.max(0.1, p.y - 6 * a * a), p.z);
    put(l.guards.figures, Math.min(1.5, 3 * a), yaw, 0, SIZE, colour);
    return;
  }
  const f = t - guard.fireAt;
  // The bow is drawn over 0.35 seconds and let go over 0.2: at 0.45 the value is 1 − 0.1 / 0.2 =
  // 0.5, and from 0.55 it is zero again.
  const drawn = f < 0 || f >= 0.9 ? 0 : f < 0.35 ? f / 0.35 : Math.max(0, 1 - (f - 0.35) / 0.2);
  const pitch = drawn > 0 ? -0.25 * drawn : 0.04 * Math.sin(1.3 * t + phase);
  put(l.guards.figures, pitch, yaw, 0.03 * Math.sin(0.8 * t + phase), SIZE, colour);
}

const CLIMB_S = 1.5;

function frameClimber(l: LandState, climber: Climber, t: number): void {
  const { foot, top, aside, t0, yaw, colour } = climber;
  const { figures, outlines } = l.guards;
  // Zero at the foot, one at the top; the values beyond one time the steps on the wall.
  const k = (t - t0) / CLIMB_S;
  if (k < 0) return;
  const climbs = k < 1;
  at.lerpVectors(foot, top, Math.min(1, k));
  const step = Math.sin(30 * k);
  if (climbs) at.y += 0.05 * Math.abs(step);
  else {
    // From the top he walks on by up to 0.6, reached at 1.75, and moves aside in the same
    // proportion, so that a group spreads out instead of standing in one spot.
    const ahead = Math.min(0.6, 0.8 * (k - 1));
    const along = (ahead / 0.6) * aside;
    at.x += ahead * Math.sin(yaw) + along * Math.cos(yaw);
    at.z += ahead * Math.cos(yaw) - along * Math.sin(yaw);
    // Takes off the 0.15 by which ladderAt sets the ladder's top above the walkway.
    at.y = top.y - 0.15;
  }
  const scale = SIZE * 1.05;
  const [pitch, roll] = climbs ? [-0.35, 0.15 * step] : [0, 0];
  tint.setHex(colour);
  if (climbs) tint.lerp(white, 0.35 + 0.25 * Math.abs(Math.sin(8 * t)));
  // With the pool full the figure is not shown, so it gets no flash or outline either.
  if (!put(figures, pitch, yaw, roll, scale, tint)) return;
  const gleam = Math.floor(6 * t);
  // At most six flashes a second, whatever the frame rate, and none once he is well onto the wall.
  if (k < 1.2 && gleam !== climber.gleam) {
    climber.gleam = gleam;
    const glow = { col: 0xffe08a, life: 0.22, alpha: 0.7 };
    l.ctx.vfx().flash({ x: at.x, y: at.y + 0.9, z: at.z }, 0.9, glow);
  }
  if (k >= 2.2) return;
  // The outline is larger and grows from the feet, so it is lowered a little to show below them
  // too.
  at.y -= 0.04;
  put(outlines, pitch, yaw, roll, 1.14 * scale);
}

export function frameGuards(l: LandState, t: number): void {
  const { guards } = l;
  // A climber is dropped 5.25 seconds after his start.
  guards.climbers = guards.climbers.filter(({ t0 }) => t - t0 <= 3.5 * CLIMB_S);
  const { figures, outlines } = guards;
  // With nobody left, one more round still runs while the pool holds figures, to empty it.
  if (guards.list.length + guards.climbers.length === 0 && figures.count === 0) return;
  figures.begin();
  outlines.begin();
  // Guards go first, so when the pool is full it is climbers who are left out.
  for (const guard of guards.list) frameGuard(l, guard, t);
  for (const climber of guards.climbers) frameClimber(l, climber, t);
  figures.end();
  outlines.end();
}
