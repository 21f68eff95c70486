/** The siege engines, and where the pets stand that push them: on the ground behind, facing +z. */

import type { Vec3 } from '../../../core/pieces.ts';

export type EngineKind = 'catapult' | 'ram' | 'ladder' | 'tower_cart' | 'cannon';

export const PUSH_POINTS: Readonly<Record<EngineKind, readonly Vec3[]>> = {
  catapult: [
    [-0.45, 0, -1.75],
    [0.45, 0, -1.75],
  ],
  ram: [
    [-0.5, 0, -1.85],
    [0.5, 0, -1.85],
    [0, 0, -1.85],
  ],
  ladder: [
    [-0.4, 0, -1.55],
    [0.4, 0, -1.55],
  ],
  tower_cart: [
    [-0.55, 0, -1.55],
    [0.55, 0, -1.55],
    [0, 0, -1.55],
  ],
  cannon: [
    [-0.35, 0, -1.4],
    [0.35, 0, -1.4],
  ],
};

export const ENGINE_KINDS = Object.keys(PUSH_POINTS) as readonly EngineKind[];

export const isEngine = (kind: string): kind is EngineKind => Object.hasOwn(PUSH_POINTS, kind);
