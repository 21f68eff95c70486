/** What is on its way all the time: ore carts on their tracks, stones that fall, gulls. One pool each, for all chunks. */

import { Euler, Matrix4, Quaternion, type Scene, Vector3 } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { type Pieces, plainMaterial, shapeOf, type Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { tag } from '../../../model/chunk-site.ts';
import { box, cone, cyl, sph } from '../../kit/prims.ts';
import { ALONG_X, rock } from './tools.ts';

export const WHEEL = 0.12;
/** Where its wheels are, seen from the middle of a cart that rolls along z. */
export const WHEELS = [-0.28, 0.28].flatMap((x) => [-0.25, 0.25].map((z) => [x, WHEEL, z] as const));

export function oreCart(p: Pieces): void {
  box(p, [0, 0.38, 0], [0.5, 0.34, 0.7], 0x5a4636);
  box(p, [0, 0.56, 0], [0.54, 0.05, 0.74], 0x3a2a1e);
  for (const [i, x] of [-0.12, 0.12].entries())
    for (const [j, z] of [-0.18, 0.18].entries())
      rock(p, [x, 0.61, z], [0.24, 0.2, 0.24], (i + j) % 2 ? 0x8a6a5a : 0x5a5248, i + 2 * j);
}

/** One sees by its spoke that it turns. */
export function cartWheel(p: Pieces): void {
  cyl(p, [0, 0, 0], [2 * WHEEL, 0.06, 2 * WHEEL], 0x2a2a2a, ALONG_X);
  box(p, [0, 0, 0], [0.08, 1.7 * WHEEL, 0.03], 0x8a8a8a);
}

export function gull(p: Pieces): void {
  sph(p, [0, 0, 0], [0.13, 0.13, 0.36], 0xf6f6f2);
  sph(p, [0, 0.04, 0.2], [0.1, 0.1, 0.12], 0xf6f6f2);
  cone(p, [0, 0.03, 0.29], [0.04, 0.1, 0.04], 0xe8a040, [Math.PI / 2, 0, 0]);
  box(p, [0, 0.01, -0.2], [0.12, 0.015, 0.12], 0xe0e0dc);
  for (const side of BOTH) {
    box(p, [0.17 * side, 0.07, 0.02], [0.26, 0.02, 0.14], 0xd4d8da, [0, 0, 0.3 * side]);
    box(p, [0.39 * side, 0.09, -0.03], [0.24, 0.018, 0.09], 0xbcc2c6, [0, 0.3 * side, -0.15 * side]);
    box(p, [0.51 * side, 0.07, -0.08], [0.08, 0.016, 0.06], 0x4a4a4a, [0, 0.4 * side, -0.15 * side]);
  }
}

const MODELS = {
  cart: oreCart,
  wheel: cartWheel,
  stone: (p: Pieces) => rock(p, [0, 0, 0], [0.14, 0.14, 0.14], 0x6a6a70),
  gull,
};

type MoverKind = keyof typeof MODELS;

export interface Movers {
  /** Shows one in this frame, if it is near enough. */
  show(kind: MoverKind, where: Vec3, turn: Vec3): void;
  /** Ends a frame; `at` is the point that the camera looks at. */
  draw(at: { x: number; z: number }): void;
  dispose(): void;
}

const FAR = 45;

export function createMovers(scene: Scene): Movers {
  const pools = {} as Record<MoverKind, InstancePool>;
  for (const kind of Object.keys(MODELS) as MoverKind[]) {
    const { mesh } = (pools[kind] = new InstancePool(shapeOf(MODELS[kind]), plainMaterial, { culled: true }));
    mesh.name = kind;
    scene.add(tag(mesh, { noPick: true, dyn: true }));
  }
  const [matrix, place, spin, euler, size] = [
    new Matrix4(),
    new Vector3(),
    new Quaternion(),
    new Euler(),
    new Vector3(1, 1, 1),
  ];
  let eye = { x: 0, z: 0 };
  return {
    show(kind, where, turn) {
      if (Math.abs(where[0] - eye.x) > FAR || Math.abs(where[2] - eye.z) > FAR) return;
      pools[kind].push(matrix.compose(place.set(...where), spin.setFromEuler(euler.set(...turn)), size));
    },
    draw({ x, z }) {
      eye = { x, z };
      for (const pool of Object.values(pools)) {
        pool.end();
        pool.begin();
      }
    },
    dispose() {
      for (const pool of Object.values(pools)) {
        pool.dispose();
        pool.mesh.geometry.dispose();
      }
    },
  };
}
