/** Builds a soldier, mount or engine as one geometry on the troops' common picture. */

import { type BufferGeometry, Euler, Matrix4, Quaternion, Vector3 } from 'three';
import { finish } from '../../core/frame.ts';
import type { Vec3 } from '../../core/pieces.ts';
import { type Tint, Triangles } from '../../core/triangles.ts';
import { inCell, type Region } from './atlas-cells.ts';

/** What a corner belongs to, and so how it moves. */
export const PART = {
  rigid: 0,
  weapon: 1,
  /** The shield, or the bow with its string. */
  shield: 2,
  trunk: 3,
  /** A soldier's foot on −x; a mount's legs step in diagonal pairs. */
  legA: 4,
  legB: 5,
  ears: 6,
  /** Capes, banners, manes, tails and plumes. */
  cloth: 7,
} as const;

interface AtlasPiece {
  shape: BufferGeometry;
  region: Region;
  /** How often the region's picture runs around it. */
  rep: number;
  color: Tint;
  matrix: Matrix4;
  part: number;
}

const at = new Vector3();
const size = new Vector3();
const spin = new Quaternion();
const turn = new Euler();

/** Writers that have done their work: growing the buffers of a new one takes longer than filling them. */
const spare: Triangles[] = [];

export class Builder {
  protected readonly pieces: AtlasPiece[] = [];

  /**
   * Adds a shape: `s` scales it, `r` turns it about x, y and z, `p` moves it. The region's picture runs `uvRep`
   * times around it.
   */
  add(geo: BufferGeometry, region: Region, color: Tint, p: Vec3, s: Vec3, r?: Vec3, part = 0, uvRep = 1): this {
    spin.setFromEuler(turn.set(...(r ?? [0, 0, 0])));
    const matrix = new Matrix4().compose(at.set(...p), spin, size.set(...s));
    this.pieces.push({ shape: geo, region, rep: uvRep, color, matrix, part });
    return this;
  }

  /** The number of pieces so far, for `xform`. */
  mark(): number {
    return this.pieces.length;
  }

  /** Scales the pieces from `from` on about the origin, then moves them: a rider is seated on its mount. */
  xform(from: number, p: Vec3, s: number): void {
    const move = new Matrix4().makeScale(s, s, s).setPosition(...p);
    for (const { matrix } of this.pieces.slice(from)) matrix.premultiply(move);
  }

  done(): BufferGeometry {
    return finish(this.assemble());
  }

  /** Gives the finished geometry, as a job in small portions. */
  *assemble(): Generator<void, BufferGeometry> {
    const triangles = spare.pop() ?? new Triangles({ uv: true, extra: { aPart: 1 } });
    for (const { shape, region, rep, matrix, color, part } of this.pieces) {
      triangles.add(inCell(shape, region, rep), matrix, color, [part]);
      yield;
    }
    const geometry = yield* triangles.assemble();
    triangles.clear();
    spare.push(triangles);
    return geometry;
  }

  /** Writes the model at a place among others, with `aPart` and further values that all its corners share. */
  into(triangles: Triangles, place: Matrix4, ...more: number[]): void {
    const matrix = new Matrix4();
    for (const { shape, region, rep, matrix: own, color, part } of this.pieces)
      triangles.add(inCell(shape, region, rep), matrix.multiplyMatrices(place, own), color, [part, ...more]);
  }
}
