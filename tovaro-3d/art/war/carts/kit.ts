/** What carts and the animals before them have in common. They stand on the ground and look towards +z. */

import { type BufferGeometry, CylinderGeometry } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, ring, sharedShape, sphere } from '../../../core/shapes.ts';
import type { Region } from '../atlas-cells.ts';
import { Builder } from '../builder.ts';
import { lying } from '../engines/shapes.ts';
import { SENT_TEAM } from '../skins/looks.ts';
import { WHITE } from '../troops/recipe.ts';
import { rod } from '../troops/shapes.ts';

const QUARTER = Math.PI / 2;

type Segments = readonly [around: number, down: number];

export class CartBuilder extends Builder {
  /** `hi` shows every detail; the low tier does without. */
  constructor(readonly hi: boolean) {
    super();
  }

  /** A ball with the segments of its tier. */
  ball(near: Segments, far: Segments): BufferGeometry {
    return sphere(...(this.hi ? near : far));
  }

  /** Two of a kind: the second one is on −x, and turned the other way. In the middle there is only one. */
  pair(geo: BufferGeometry, region: Region, color: number, [x, y, z]: Vec3, s: Vec3, r: Vec3 = [0, 0, 0], rep = 1) {
    for (const side of x === 0 ? [1] : BOTH)
      this.add(geo, region, color, [x * side, y, z], s, [r[0], r[1] * side, r[2] * side], 0, rep);
  }

  /** A bar along x. */
  bar(region: Region, color: number, p: Vec3, length: number, thick: number): void {
    this.add(lying(0, 6), region, color, p, [length, thick, thick]);
  }

  /** A wheel on either side, or one in the middle. */
  wheels([x, y, z]: Vec3, r: number, spokes: number): void {
    if (!this.hi) {
      this.pair(lying(0, 6), 'wood', 0xc8a070, [x, y, z], [0.08, 2 * r, 2 * r]);
      return;
    }
    const size: Vec3 = [2 * r, 2 * r, 2 * r];
    this.pair(ring(0.05, 16, 4), 'wood', WHITE, [x, y, z], size, [0, QUARTER, 0]);
    this.pair(ring(0.03, 16, 3), 'metal', 0x9a9a9a, [x + 0.02, y, z], size, [0, QUARTER, 0]);
    for (let i = 0; i < spokes / 2; i++)
      this.pair(box(), 'wood', WHITE, [x, y, z], [0.04, 1.9 * r, 0.05], [(2 * i * Math.PI) / spokes, 0, 0]);
    this.pair(lying(0, 8), 'wood', 0xd8b080, [x, y, z], [0.16, 0.34 * r, 0.34 * r]);
  }

  /** The low tier's legs. */
  posts(color: number, w: number, d: number, h: number, thick: number): void {
    for (const z of BOTH) this.pair(rod(3, 0.5, 0.42), 'fur', color, [w, h / 2, d * z], [thick, h, thick]);
  }

  /** Two tied sacks and a crate, in the colour of each instance. */
  load(y: number, z: number, size: number): void {
    const from = this.mark();
    const sacks = [
      [-0.14, 0.15, 0.3],
      [0.16, -0.1, -0.2],
    ] as const;
    for (const [x, at, turn] of this.hi ? sacks : ([[0, 0.05, 0.1]] as const)) {
      this.add(this.ball([10, 7], [5, 3]), 'fur', SENT_TEAM, [x, 0.2, at], [0.36, 0.34, 0.42], [0, turn, 0.1]);
      if (!this.hi) continue;
      this.add(rod(6), 'rope', WHITE, [x, 0.38, at], [0.08, 0.06, 0.08]);
      this.add(rod(5, 0.5, 0.1), 'fur', SENT_TEAM, [x, 0.44, at], [0.12, 0.1, 0.12]);
    }
    this.add(box(), 'wood', 0xf0dcc0, [0.02, 0.48, 0], [0.36, 0.26, 0.3], [0, 0.3, 0]);
    if (this.hi) this.add(box(), 'rope', WHITE, [0.02, 0.48, 0], [0.38, 0.04, 0.32], [0, 0.3, 0]);
    this.xform(from, [0, y, z], size);
  }
}

/** Half a tube that lies along z, open towards −x. */
export const halfTube = () =>
  sharedShape('half tube', () => new CylinderGeometry(0.5, 0.5, 1, 8, 1, true, 0, Math.PI).rotateX(QUARTER));
