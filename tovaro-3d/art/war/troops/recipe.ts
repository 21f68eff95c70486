/** What the builders of soldiers and mounts hand to each other. */

import { type BufferGeometry, Euler, Vector3 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import type { Region } from '../atlas-cells.ts';
import { Builder } from '../builder.ts';
import type { Strip } from './shapes.ts';

export interface Recipe {
  b: Builder;
  /** Near detail: round shapes and small parts. */
  hi: boolean;
  /** The look level, 1 to 3. */
  lv: number;
  team: number;
}

/** A shape that is made in small portions. */
export type Shaping = Generator<void, BufferGeometry>;

export const recipe = (lod: number, lv: number, team: number): Recipe => ({
  b: new Builder(),
  hi: lod === 0,
  lv,
  team,
});

/** Shows a region's own colours. */
export const WHITE = 0xffffff;
export const RED = 0xd8382a;
export const CREAM = 0xf0e8d0;
export const GEM = { red: 0xe02848, green: 0x28c070, blue: 0x3a6ae8 } as const;

/** What armour and tack are made of from level 2 on. */
export const metalOf = (lv: number): Region => (lv === 3 ? 'gold' : 'bronze');

/** A strip of that metal, where it is brightest: gold below, bronze above. */
export const stripOf = (lv: number, height: number): Strip => (lv === 3 ? [0, height] : [1 - height, 1]);

const turn = new Euler();
const spot = new Vector3();

/** Where something sits on a piece at `p` that is turned by `r`: `offset` is seen from the piece. */
export function onPiece(p: Vec3, r: Vec3, offset: Vec3): Vec3 {
  const { x, y, z } = spot.set(...offset).applyEuler(turn.set(...r));
  return [p[0] + x, p[1] + y, p[2] + z];
}
