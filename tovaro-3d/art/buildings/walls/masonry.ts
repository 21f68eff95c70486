/** Flat-faced parts in a frame that stands along the wall: u along it, y up, v towards the outside of the city. */

import { linearRgb } from '../../../core/outside.ts';
import { Triangles } from '../../../core/triangles.ts';
import { WHITE_U, WHITE_V } from './brick.ts';
import type { Axis } from './layout.ts';

/** Two bounds on an axis, in any order; or a point, as (u, v) or (u, y). */
type Pair = readonly [number, number];

/** How a box is painted: one colour, or with another on top and with bricks. */
export interface Coat {
  colour: number;
  top?: number;
  brick?: boolean;
}

interface Bar {
  v: number;
  facing: 1 | -1;
  width: number;
  colour: number;
}

/** A box's faces, named by the bound they lie on. They can be left out where nobody sees them. */
export const U0 = 1;
export const U1 = 2;
export const V0 = 4;
export const V1 = 8;
export const TOP = 16;
export const BOTTOM = 32;
export const ENDS = U0 | U1;
export const LIDS = TOP | BOTTOM;

/** Corner numbers have a bit for each bound: 1 for the second u, 2 for the second y, 4 for the second v. */
const FACES: readonly (readonly [face: number, corners: readonly number[]])[] = [
  [U0, [0, 4, 6, 2]],
  [U1, [5, 1, 3, 7]],
  [V0, [1, 0, 2, 3]],
  [V1, [4, 5, 7, 6]],
  [TOP, [6, 7, 3, 2]],
  [BOTTOM, [0, 1, 5, 4]],
];

const quad = new Float64Array(12);
const triangle = new Float64Array(9);
const uv = new Float64Array(8);
const white = Float64Array.from({ length: 8 }, (_, i) => (i % 2 === 0 ? WHITE_U : WHITE_V));

export class Masonry {
  readonly triangles: Triangles;
  /** Brightens or darkens what is placed, so that no two tiles are quite alike. */
  tint = 1;
  private ox = 0;
  private oz = 0;
  private ux = 1;
  private uz = 0;
  private vx = 0;
  private vz = 1;

  constructor(private readonly textured: boolean) {
    this.triangles = new Triangles({ uv: textured });
  }

  /** Moves to a place on a wall that runs along `axis`; `outside` is the side its front faces. */
  frame(x: number, z: number, axis: Axis, outside: 1 | -1): this {
    return axis === 'x' ? this.axes(x, z, 1, 0, 0, outside) : this.axes(x, z, 0, 1, outside, 0);
  }

  /** Moves to a corner, with u and v towards its two outsides. */
  corner(x: number, z: number, outX: 1 | -1, outZ: 1 | -1): this {
    return this.axes(x, z, outX, 0, 0, outZ);
  }

  private axes(ox: number, oz: number, ux: number, uz: number, vx: number, vz: number): this {
    this.ox = ox;
    this.oz = oz;
    this.ux = ux;
    this.uz = uz;
    this.vx = vx;
    this.vz = vz;
    return this;
  }

  x(u: number, v: number): number {
    return this.ox + u * this.ux + v * this.vx;
  }

  z(u: number, v: number): number {
    return this.oz + u * this.uz + v * this.vz;
  }

  /** The world direction of u, as x and z. */
  get along(): readonly [number, number] {
    return [this.ux, this.uz];
  }

  /** Whether faces between these bounds come out inside-out: the frame may be mirrored, and bounds swapped. */
  private mirrored(du: number, dv: number): boolean {
    return (this.ux * this.vz - this.uz * this.vx) * du * dv < 0;
  }

  private write(corners: Float64Array, colour: number, brick = false): void {
    const [r, g, b] = linearRgb(colour);
    const rgb = [r * this.tint, g * this.tint, b * this.tint] as const;
    this.triangles.polygon(corners, rgb, this.textured ? (brick ? bricks(corners) : white) : undefined);
  }

  /** A box between two bounds on each axis. */
  box([u0, u1]: Pair, [y0, y1]: Pair, [v0, v1]: Pair, coat: Coat | number, without = BOTTOM): void {
    const { colour, top = colour, brick = false } = typeof coat === 'number' ? { colour: coat } : coat;
    const mirrored = this.mirrored(u1 - u0, v1 - v0);
    for (const [face, corners] of FACES) {
      if (without & face) continue;
      for (let i = 0; i < 4; i++) {
        const corner = corners[mirrored ? 3 - i : i]!;
        const u = corner & 1 ? u1 : u0;
        const v = corner & 4 ? v1 : v0;
        quad[i * 3] = this.x(u, v);
        quad[i * 3 + 1] = corner & 2 ? y1 : y0;
        quad[i * 3 + 2] = this.z(u, v);
      }
      this.write(quad, face === TOP ? top : colour, brick);
    }
  }

  /** A post with equal sides around a point (u, v). */
  post([u, v]: Pair, half: number, height: Pair, coat: Coat | number, without = BOTTOM): void {
    this.box([u - half, u + half], height, [v - half, v + half], coat, without);
  }

  /** Three or four local corners (u, y, v), counter-clockwise as seen from outside an unmirrored frame. */
  private face(corners: readonly number[], mirrored: boolean, colour: number): void {
    const out = corners.length === 9 ? triangle : quad;
    const last = corners.length / 3 - 1;
    for (let i = 0; i <= last; i++) {
      const from = 3 * (mirrored ? last - i : i);
      const [u, y, v] = [corners[from]!, corners[from + 1]!, corners[from + 2]!];
      out[i * 3] = this.x(u, v);
      out[i * 3 + 1] = y;
      out[i * 3 + 2] = this.z(u, v);
    }
    this.write(out, colour);
  }

  /** A four-sided roof without a floor. */
  pyramid([u0, u1]: Pair, [y0, y1]: Pair, [v0, v1]: Pair, colour: number): void {
    const mirrored = this.mirrored(u1 - u0, v1 - v0);
    const tip = [(u0 + u1) / 2, y1, (v0 + v1) / 2] as const;
    this.face([u0, y0, v0, u0, y0, v1, ...tip], mirrored, colour);
    this.face([u0, y0, v1, u1, y0, v1, ...tip], mirrored, colour);
    this.face([u1, y0, v1, u1, y0, v0, ...tip], mirrored, colour);
    this.face([u1, y0, v0, u0, y0, v0, ...tip], mirrored, colour);
  }

  /** A pointed tip with equal sides around a point (u, v). */
  spike([u, v]: Pair, half: number, height: Pair, colour: number): void {
    this.pyramid([u - half, u + half], height, [v - half, v + half], colour);
  }

  /**
   * A saddle roof with its ridge along u, as far as (u, v) from the frame's origin, closed from below in the colour
   * `under`.
   */
  gable([u, v]: Pair, [eaves, ridge]: Pair, colour: number, ends: number, under: number): void {
    const mirrored = this.mirrored(1, 1);
    this.face([-u, eaves, v, u, eaves, v, u, ridge, 0, -u, ridge, 0], mirrored, colour);
    this.face([u, eaves, -v, -u, eaves, -v, -u, ridge, 0, u, ridge, 0], mirrored, colour);
    this.face([u, eaves, v, u, eaves, -v, u, ridge, 0], mirrored, ends);
    this.face([-u, eaves, -v, -u, eaves, v, -u, ridge, 0], mirrored, ends);
    this.face([-u, eaves, -v, u, eaves, -v, u, eaves, v, -u, eaves, v], mirrored, under);
  }

  /** A flat strip between two points (u, y) on the plane at `v`, seen from the side that `facing` names. */
  bar([ua, ya]: Pair, [ub, yb]: Pair, { v, facing, width, colour }: Bar): void {
    const length = Math.hypot(ub - ua, yb - ya);
    if (length === 0) return;
    const ou = (-(yb - ya) / length) * (width / 2);
    const oy = ((ub - ua) / length) * (width / 2);
    const strip = [ua - ou, ya - oy, v, ub - ou, yb - oy, v, ub + ou, yb + oy, v, ua + ou, ya + oy, v];
    this.face(strip, this.mirrored(facing, 1), colour);
  }
}

/** Bricks lie in world coordinates, so that their courses run on from tile to tile. */
function bricks(corners: Float64Array): Float64Array {
  const flat = corners[1] === corners[4] && corners[4] === corners[7];
  const sideways = corners[0] === corners[3] && corners[3] === corners[6];
  for (let i = 0; i < 4; i++) {
    uv[i * 2] = corners[i * 3 + (sideways ? 2 : 0)]!;
    uv[i * 2 + 1] = corners[i * 3 + (flat ? 2 : 1)]!;
  }
  return uv;
}
