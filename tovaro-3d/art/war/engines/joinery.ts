/** What carpenters and smiths make for every engine. */

import { Group, type Material, Mesh } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, cylinder, ring, solid, sphere } from '../../../core/shapes.ts';
import type { LookState } from '../model-kit.ts';
import { GEM, onPiece } from '../troops/recipe.ts';
import { capeGeo } from '../troops/shapes.ts';
import { BLACK, EngineBuilder } from './engine-builder.ts';
import { type Axis, longest, lying, rim } from './shapes.ts';

export interface EngineContext {
  b: EngineBuilder;
  /** Near detail. */
  hi: boolean;
  /** Wood and rope at level 1, iron at 2, gold and carvings at 3. */
  lv: number;
  /** The banner's colour. */
  team: number;
  /** Takes the wheels that turn by themselves. */
  wheelsOut?: { p: Vec3; wheel: EngineBuilder }[];
}

/** What holds wood together at each level. */
export const trim = ({ lv }: EngineContext) => (lv === 3 ? 'gold' : 'metal');
export const iron = ({ lv }: EngineContext) => (lv > 1 ? 'metal' : 'wood');

const LOST_WOOD = 0x7a6048;
const SPLINTERED = 0x6a4a30;

const scaled = (s: Vec3, axis: Axis, across: number, along: number): Vec3 =>
  s.map((size, i) => (i === axis ? along : across * size)) as unknown as Vec3;

const shift = (axis: Axis, by: number): Vec3 => [0, 1, 2].map((i) => (i === axis ? by : 0)) as unknown as Vec3;

/** A timber with its fittings. The second one of an engine breaks when it is damaged. */
export function beam(c: EngineContext, p: Vec3, s: Vec3, r: Vec3 = [0, 0, 0], big = true): void {
  const { b, hi, lv } = c;
  const axis = longest(s);
  const length = s[axis];
  if (b.beams++ === 1 && b.state !== 'ok' && length > 0.8) {
    brokenBeam(b, p, s, r, axis);
    return;
  }
  b.put(box(), 'wood', p, s, { r, big });
  if (!hi || lv < 2) return;
  const along = (at: number) => onPiece(p, r, shift(axis, at * length));
  for (const at of length > 1.6 ? [-0.3, 0, 0.3] : [-0.25, 0.25])
    b.put(box(), 'metal', along(at), scaled(s, axis, 1.12, 0.06), { r });
  if (lv === 3) for (const at of [-0.47, 0.47]) b.put(box(), 'gold', along(at), scaled(s, axis, 1.16, 0.08), { r });
}

function brokenBeam(b: EngineBuilder, p: Vec3, s: Vec3, r: Vec3, axis: Axis): void {
  const tilt = b.state === 'broken' ? 0.45 : 0.22;
  for (const side of BOTH) {
    const [x, y, z] = onPiece(p, r, shift(axis, 0.27 * side * s[axis]));
    const bent: Vec3 = axis === 2 ? [r[0] + side * tilt, r[1], r[2]] : [r[0], r[1], r[2] + side * tilt];
    const half = scaled(s, axis, 1, 0.48 * s[axis]);
    b.put(box(), 'wood', [x, side > 0 ? y - 0.12 : y, z], half, { color: SPLINTERED, r: bent, big: true });
  }
  b.add(box(), 'eye', BLACK, p, scaled(s, axis, 1.1, 0.06), r);
}

const LOST: Readonly<Record<LookState, number>> = { ok: 0, damaged: 1, broken: 2 };

/** A wheel of radius `r` that rolls along z; the first ones of a damaged engine lie beside it. */
export function wheel(c: EngineContext, p: Vec3, r: number): void {
  const { b, wheelsOut } = c;
  if (b.wheels++ < LOST[b.state]) lostWheel(c, p, r);
  else if (wheelsOut) {
    const own = new EngineBuilder('ok', 1);
    standingWheel({ ...c, b: own }, [0, 0, 0], r, p[0]);
    wheelsOut.push({ p, wheel: own });
  } else standingWheel(c, p, r, p[0]);
}

function standingWheel(c: EngineContext, [x, y, z]: Vec3, r: number, outwards: number): void {
  const { b, hi, lv } = c;
  const sides = hi ? 18 : 10;
  const out = outwards < 0 ? -1 : 1;
  b.put(rim(sides), 'wood', [x, y, z], [0.12, 1.96 * r, 1.96 * r], { big: true });
  if (lv > 1) b.put(rim(sides, 0.48), 'metal', [x, y, z], [0.14, 2 * r, 2 * r], { big: true });
  const spokes = hi ? 4 : 3;
  for (let i = 0; i < spokes; i++)
    b.put(box(), 'wood', [x, y, z], [0.05, 1.7 * r, 0.06], { r: [(i * Math.PI) / spokes, 0, 0], big: true });
  const hub = lv === 3 ? 'gold' : lv === 2 ? 'bronze' : 'wood';
  b.put(lying(0, hi ? 10 : 6), hub, [x, y, z], [0.22, 0.38 * r, 0.38 * r], { big: true });
  if (!hi || lv === 1) return;
  for (let i = 0; i < 6; i++) {
    const a = (i * Math.PI) / 3;
    const at: Vec3 = [x + 0.06 * out, y + 0.88 * r * Math.cos(a), z + 0.88 * r * Math.sin(a)];
    b.put(sphere(4, 3), 'metal', at, [0.045, 0.045, 0.045], { color: 0x3a3c42 });
  }
}

function lostWheel({ b, hi }: EngineContext, [x, , z]: Vec3, r: number): void {
  const at = x + (x < 0 ? -1 : 1) * (r + 0.25);
  const wood = { color: LOST_WOOD, big: true };
  b.put(rim(hi ? 18 : 10), 'wood', [at, 0.07, z + 0.2], [0.12, 2 * r, 2 * r], {
    ...wood,
    r: [0, 0, Math.PI / 2 + 0.12],
  });
  for (let i = 0; i < (hi ? 5 : 3); i++)
    b.put(box(), 'wood', [at, 0.07, z + 0.2], [0.05, 0.06, 1.8 * r], { ...wood, r: [0, 0.7 * i, 0] });
}

/** Turns of rope around a bar along x. */
export function ropeWrap({ b, hi }: EngineContext, [x, y, z]: Vec3, rad: number, n = 3): void {
  for (let i = 0; i < n; i++) {
    const at: Vec3 = [x + 0.35 * rad * (i - (n - 1) / 2), y, z];
    b.put(ring(0.11, hi ? 12 : 6, 3), 'rope', at, [2 * rad, 2 * rad, 2 * rad], { r: [0, Math.PI / 2, 0] });
  }
}

const FLAG = 0.55;

/** The team's colour on a pole that stands on `p`. */
export function banner({ b, hi, lv, team }: EngineContext, [x, y, z]: Vec3, h: number): void {
  const sides = hi ? 6 : 4;
  // Pole and cloth stay together, whatever becomes of the engine.
  b.put(cylinder(sides), lv === 3 ? 'gold' : 'wood', [x, y + h / 2, z], [0.04, h, 0.04], { big: true });
  // It streams backwards a little, so that it is seen from all sides.
  const turn = 0.4;
  const cloth = hi ? capeGeo(0.36, FLAG, 3, 5, 2) : capeGeo(0.36, FLAG, 3, 2, 1);
  const at: Vec3 = [x + (FLAG / 2) * Math.cos(turn), y + h - 0.24, z - (FLAG / 2) * Math.sin(turn)];
  b.put(cloth, 'cloth', at, [1, 1, 1], { color: team, r: [0, turn, Math.PI / 2], big: true });
  b.put(cone(6), 'gold', [x, y + h + 0.08, z], [0.07, 0.18, 0.07], { big: true });
}

/** A gilded point for the corners of roofs and frames. */
export function finial({ b, hi }: EngineContext, [x, y, z]: Vec3, s = 1): void {
  b.put(sphere(6, 4), 'gold', [x, y, z], [0.12 * s, 0.1 * s, 0.12 * s]);
  b.put(cone(hi ? 6 : 4), 'gold', [x, y + 0.14 * s, z], [0.08 * s, 0.26 * s, 0.08 * s]);
  if (hi) b.put(solid(8), 'gem', [x, y + 0.02 * s, z + 0.06 * s], [0.05 * s, 0.06 * s, 0.03 * s], { color: GEM.red });
}

/** What the crew pushes at, behind the deck. */
export function handles({ b }: EngineContext, z: number, w = 0.9): void {
  for (const side of BOTH) b.put(box(), 'wood', [(side * w) / 2, 0.55, z + 0.25], [0.08, 0.08, 0.6]);
  b.put(lying(0, 6), 'leather', [0, 0.55, z], [w + 0.1, 0.07, 0.07]);
}

/** A part that moves by itself: its name, where it turns, and how it rests. */
interface PartPlan {
  name: string;
  pivot: Vec3;
  pitch?: number;
  build: (c: EngineContext) => void;
}

/** Builds an engine in small portions, and tells what moves on it. */
export type Planning = Generator<void, PartPlan | null>;

export function* partGroup(
  c: EngineContext,
  { name, pivot, pitch = 0, build }: PartPlan,
  material: Material,
): Generator<void, Group> {
  const own = { ...c, b: c.b.forPart() };
  build(own);
  yield;
  const group = new Group();
  group.position.set(...pivot);
  group.rotation.x = pitch;
  group.userData.part = name;
  return group.add(new Mesh(yield* own.b.assemble(), material));
}
