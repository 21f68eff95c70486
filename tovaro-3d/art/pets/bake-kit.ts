/**
 * The kits that pets are built with. What a phone can show of a round part grows with the square root of its
 * size, so a pearl gets a handful of triangles and the belly hundreds, and every geometry is made once for
 * all pets.
 */

import {
  BackSide,
  type BufferGeometry,
  FrontSide,
  MeshBasicMaterial,
  MeshStandardMaterial,
  SphereGeometry,
  type Texture,
} from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { shared } from '../../core/dispose.ts';
import type { Quality } from '../../core/quality.ts';
import type { BuilderKit } from './types.ts';

/** Edges of a circle of one tile's radius, and the share taken of the steps along bends. */
export type Detail = readonly [edges: number, steps: number];

const DETAIL: Record<Quality, Detail> = {
  low: [20, 0.38],
  medium: [35, 0.65],
  high: [46, 1],
};

const even = (n: number) => 2 * Math.round(n / 2);

/** All of a kit that does not depend on its materials. `keep` takes each geometry and texture when it is made. */
export function kitShapes(
  [detail, share]: Detail,
  keep: <T extends BufferGeometry | Texture>(resource: T) => T,
): Pick<BuilderKit, 'sphere' | 'ball' | 'edges' | 'steps' | 'shape' | 'texture'> {
  const shapes = new Map<string, BufferGeometry>();
  const textures = new Map<string, Texture>();

  const shape = (key: string, make: () => BufferGeometry) => {
    let found = shapes.get(key);
    if (!found) {
      found = make();
      // Nothing on a pet is painted with a picture, and without the seams corners can be shared.
      found.deleteAttribute('uv');
      if (!found.index) found = mergeVertices(found, 1e-5);
      shapes.set(key, keep(found));
    }
    return found;
  };
  const ball = (radius: number) => {
    // The beads of a crown are dots on any screen; a body's outline is the first that shows corners.
    const least = radius < 0.01 ? 4 : 6;
    const around = Math.min(48, Math.max(least, even(detail * Math.sqrt(radius) * (radius > 0.5 ? 1.35 : 1))));
    const rings = Math.max(2, Math.floor(around * 0.68));
    return shape(`ball ${around}`, () => new SphereGeometry(1, around, rings));
  };
  return {
    sphere: ball(0.6),
    ball,
    edges: (radius) => Math.min(48, Math.max(4, Math.round(detail * Math.sqrt(radius)))),
    steps: (most) => Math.max(1, Math.round(share * most)),
    shape,
    texture(key, make) {
      let found = textures.get(key);
      if (!found) textures.set(key, (found = keep(make())));
      return found;
    },
  };
}

/** A kit for parts that are seen `scale` times as large as they are built. */
export function scaledKit(kit: BuilderKit, scale: number): BuilderKit {
  return {
    ...kit,
    ball: (radius) => kit.ball(radius * scale),
    edges: (radius) => kit.edges(radius * scale),
  };
}

const kits = new Map<Quality, BuilderKit>();

/** The kit for looks that are baked into plain colours. One per tier, for the life of the page. */
export function kitFor(tier: Quality): BuilderKit {
  let kit = kits.get(tier);
  if (!kit) {
    const paint = (color: number, metalness = 0) => new MeshStandardMaterial({ color, metalness });
    kit = {
      ...kitShapes(DETAIL[tier], shared),
      effects: false,
      outlineMat: shared(new MeshBasicMaterial({ color: 0x5b4785, side: BackSide })),
      track: (resource) => resource,
      toon: (color) => paint(color),
      flat: (color) => new MeshBasicMaterial({ color }),
      metal: (color) => paint(color, 1),
      glow: (color) => new MeshStandardMaterial({ color, emissive: color }),
      finish: ({ color = 0xffffff, metalness = 0, emissive = 0, side = FrontSide, transparent = false }) =>
        new MeshStandardMaterial({ color, metalness, emissive, side, transparent }),
    };
    kits.set(tier, kit);
  }
  return kit;
}
